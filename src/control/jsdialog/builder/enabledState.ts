/**
 * A widget is disabled by the attribute "disabled" of its outer element, which is all that the server's orders and
 * other widgets know of it. The controls inside follow.
 */

import { app } from '../../../core/app';
import { moveFocusFromDisabledElement } from '../focus/focusables';

type Listener = (enabled: boolean) => void;

const listeners = new WeakMap<Node, Listener[]>();

/** One for all widgets: a ribbon would make hundreds. It forgets elements that are gone. */
const changes = new MutationObserver((records) => {
	for (const target of new Set(records.map((record) => record.target))) {
		const enabled = !(target as Element).hasAttribute('disabled');
		for (const listener of listeners.get(target) ?? []) listener(enabled);
	}
});

/** True when the element is enabled again, false when it is disabled. */
export function OnStateChange(element: HTMLElement, listener: Listener): void {
	const known = listeners.get(element);
	if (known) known.push(listener);
	else {
		listeners.set(element, [listener]);
		changes.observe(element, { attributeFilter: ['disabled'] });
	}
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
