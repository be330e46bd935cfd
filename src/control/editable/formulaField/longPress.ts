/** On phones, a long press on the formula field selects its text, and offers what can be done with it. */

import { loadPart } from '../../../app/loadPart';
import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';

/** Browsers have a menu of their own for it, which comes as an event or not at all. */
export function onLongPress(element: HTMLElement, act: () => void): void {
	let timer: ReturnType<typeof setTimeout> | undefined;
	/** Once for each press. */
	let isDone = false;
	const press = () => {
		clearTimeout(timer);
		if (!isDone && element.isConnected) act();
		isDone = true;
	};
	element.addEventListener('touchstart', () => {
		isDone = false;
		clearTimeout(timer);
		timer = setTimeout(press, QFUtil.longPressTime);
	});
	// A finger that moves scrolls, or selects.
	element.addEventListener('touchmove', () => clearTimeout(timer));
	for (const type of ['touchend', 'touchcancel']) {
		element.addEventListener(type, (event) => {
			clearTimeout(timer);
			// It would be a click as well.
			if (isDone) event.preventDefault();
		});
	}
	element.addEventListener('contextmenu', (event) => {
		event.preventDefault();
		press();
	});
}

export async function showClipboardMenu(): Promise<void> {
	const { getMenuStructureForMobileWizard } = await loadPart(() => import('../../wizard/menus'));
	const menu = getMenuStructureForMobileWizard({
		cut: { name: _('Cut'), command: '.vyx:Cut' },
		copy: { name: _('Copy'), command: '.vyx:Copy' },
		paste: { name: _('Paste'), command: '.vyx:Paste' },
	});
	app.map.fire('mobilewizard', { data: { ...menu, keepFormulabarVisible: true } });
}
