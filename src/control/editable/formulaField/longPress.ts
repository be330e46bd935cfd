/** On phones, a long press on the formula field selects its text, and offers what can be done with it. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { MenuJSON } from '../../phone/wizard/menus';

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

export function showClipboardMenu(): void {
	const children = [
		menuEntry(_('Cut'), '.vyx:Cut'),
		menuEntry(_('Copy'), '.vyx:Copy'),
		menuEntry(_('Paste'), '.vyx:Paste'),
	];
	const menu = { type: 'mainmenu', enabled: true, text: '', children, keepFormulabarVisible: true };
	app.map.fire('mobilewizard', { data: menu });
}

function menuEntry(text: string, command: string): MenuJSON {
	return { type: 'menuitem', enabled: true, text, executionType: 'command', command, children: [] };
}
