/**
 * A widget is disabled by the attribute "disabled" of its outer element, which is all that the server's orders and
 * other widgets know of it. The controls inside follow.
 */

import { app } from '../../../core/app';
import { moveFocusFromDisabledElement } from '../focus/focusables';

/** True when the element is enabled again, false when it is disabled. */
export function OnStateChange(element: HTMLElement, callback: (enabled: boolean) => void): void {
	const observer = new MutationObserver(() => callback(!element.hasAttribute('disabled')));
	// It lasts as long as the element.
	observer.observe(element, { attributeFilter: ['disabled'] });
}

export function SynchronizeDisabledState(source: HTMLElement, targets: HTMLElement[]): void {
	OnStateChange(source, (enabled) =>
		app.layoutingService.appendLayoutingTask(() => {
			for (const target of targets) {
				const hadFocus = !enabled && target.contains(document.activeElement);
				setDisabled(target, !enabled);
				if (hadFocus) moveFocusFromDisabledElement(source);
			}
		}),
	);
}

/** As a description says it, while the widget is built. */
export function setDisabled(element: HTMLElement, disabled: boolean): void {
	for (const name of ['disabled', 'aria-disabled']) {
		if (disabled) element.setAttribute(name, 'true');
		else element.removeAttribute(name);
	}
}
