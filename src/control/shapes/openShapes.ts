/** The gallery of shapes for who comes from the classic menus: in the middle of the page, and on phones in the wizard. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { GetDropdown } from '../jsdialog/dropdown/openDropdowns';
import type { HtmlContentJSON } from '../menus/htmlContent';
import { MenuDefinitions } from '../menus/MenuDefinitions';
import './galleries';

/**
 * Names the dropdown, by which the layouting task finds it again, and the wizard's data.
 */
const ID = 'insertshape';

export function openShapes(): void {
	if (window.mode.isSmallScreenDevice()) {
		openInWizard();
		return;
	}
	OpenDropdown(ID, undefined, MenuDefinitions.get('InsertShapesMenu')!, () => false);
	// Its size is measured in a layouting task, and by then there may be no menu.
	app.layoutingService.appendLayoutingTask(() => {
		const menu = GetDropdown(ID);
		if (!menu) return;
		const { offsetWidth, offsetHeight, style } = menu;
		// In a window of 1000 pixels a menu of 600 gets 200 before it; a wider one than the window
		// gets 0, not a negative margin.
		style.marginInlineStart = `${Math.max(0, (window.innerWidth - offsetWidth) / 2)}px`;
		style.marginTop = `${Math.max(0, (window.innerHeight - offsetHeight) / 2)}px`;
	});
}

function openInWizard(): void {
	const gallery: HtmlContentJSON = {
		type: 'htmlcontent',
		htmlId: 'insertshapespopup',
		// The gallery calls this when something is chosen, before it sends the command.
		closeCallback: () => app.map.fire('closemobilewizard'),
	};
	const data = { id: ID, type: '', text: _('Insert Shape'), enabled: true, children: [gallery] };
	app.map.fire('mobilewizard', { data });
}
