/** The properties of the selected cells. On phones the client puts buttons in the place of the menu of borders. */

import { WindowId } from '../../src/protocol/dialogs/windows';
import { lineColour } from './CellBordersDialog';
import { type DialogContent, DialogWindow } from './DialogWindow';

export class SheetSidebar extends DialogWindow {
	override readonly id = WindowId.Sidebar;
	protected override readonly jsontype = 'sidebar';

	protected override describe(): DialogContent {
		const appearance = {
			type: 'panel',
			id: 'CellAppearancePropertyPanel',
			name: 'CellAppearancePropertyPanel',
			text: 'Cell Appearance',
			expanded: true,
			children: [
				{
					type: 'toolbox',
					id: 'cellbordertype',
					aria: { label: 'Borders', role: 'toolbar' },
					children: [{ type: 'menubutton', id: 'SetBorderStyle:BorderStyleMenu', text: 'Borders' }],
				},
				{ ...lineColour },
			],
		};
		return {
			type: 'container',
			text: 'Properties',
			children: [{ type: 'deck', id: 'PropertyDeck', children: [appearance] }],
		};
	}
}
