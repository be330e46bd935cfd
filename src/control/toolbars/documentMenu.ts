/** The button that stands for the classic menus while their row is hidden. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';

export function documentMenuButton(map: DocumentView): WidgetJSON[] {
	if (!map.menubar || !map.uiManager.isMenubarHidden()) return [];
	return [
		{
			id: 'documentmenu',
			type: 'menubutton',
			text: _('Menu'),
			noLabel: true,
			accessibility: { combination: 'D', focusBack: false },
			menu: map.menubar.getMenuEntries(),
		},
		{ id: 'documentmenubreak', type: 'separator', orientation: 'vertical' },
	];
}
