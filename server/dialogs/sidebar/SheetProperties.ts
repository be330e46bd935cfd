/** The properties of the selected cells. On phones the client puts buttons in the place of the menu of borders. */

import type { SheetView } from '../../sheet/SheetView';
import { lineColour } from '../CellBordersDialog';
import { panel, SidebarDeck } from './SidebarDeck';

export class SheetProperties extends SidebarDeck<SheetView> {
	protected override readonly name = 'PropertyDeck';
	protected override readonly title = 'Properties';

	protected override panels() {
		return [
			panel('CellAppearancePropertyPanel', 'Cell Appearance', [
				{
					type: 'toolbox',
					id: 'cellbordertype',
					aria: { label: 'Borders', role: 'toolbar' },
					children: [{ type: 'menubutton', id: 'SetBorderStyle:BorderStyleMenu', text: 'Borders' }],
				},
				{ ...lineColour },
			]),
		];
	}
}
