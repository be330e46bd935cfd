/** What is wrong with how widgets stand together. Each check prints every fault, and gives their number. */

import { app } from '../../core/app';
import { A11yValidatorException } from './A11yValidatorException';
import {
	getDialogTitle,
	getElementPath,
	groupCaptionIsVisible,
	hasOwnAccessibleName,
	hasVisibleAssociatedLabel,
	isVisible,
} from './lookups';
import { reportOn } from './WidgetChecks';

/** Gives 1, as the number of faults. */
export function print(text: string | A11yValidatorException): number {
	// Wraps plain text so that all reports show under the same name.
	app.console.error(typeof text === 'string' ? new A11yValidatorException(text) : text);
	return 1;
}

const sum = (faults: number[]) => faults.reduce((all, each) => all + each, 0);

export function checkInitialFocusNotCloseButton(dialogElement: Element): number {
	// Asks the dialog's own document, which for a framed page is the frame's. The answer depends
	// on where the focus is at the moment of the call.
	const focused = dialogElement.ownerDocument.activeElement;
	if (!focused?.matches('.ui-dialog-titlebar-close') || !dialogElement.contains(focused)) return 0;
	return print(
		`In '${getDialogTitle(focused)}': initial keyboard focus is on the close (X) button in the titlebar. Focus should be on a control inside the dialog body.`,
	);
}

export function checkSpinButtonsHaveVisibleLabel(container: Element): number {
	// Either a label that can be seen, or a name of the field's own together with a visible group
	// caption. An input with only `aria-label="A"` fails alone, but passes in a fieldset with a
	// visible legend.
	const isNamed = (field: Element) =>
		hasVisibleAssociatedLabel(field) ||
		(hasOwnAccessibleName(field) && groupCaptionIsVisible(field, container));
	// Printing happens in `map`; the length of its result is the number of faults.
	return [...container.querySelectorAll('input[role="spinbutton"]')]
		.filter((field) => isVisible(field) && !isNamed(field))
		.map((field) =>
			print(
				reportOn(
					field,
					`spinbutton '${field.id}' is missing a visible label. A spinbutton needs a visible on-screen <label>, a visible element named by aria-labelledby, or a name of its own inside a group whose caption is visible; an aria-label or tooltip alone is not enough for a sighted user.`,
				),
			),
		).length;
}

/** Of the sidebar: there is room for a label beside each field. */
export function checkVisibleLabelsForFormControls(container: Element): number {
	// These types are left out. A select has a type of its own that isn't among them, so it stays
	// in.
	const others = ['hidden', 'button', 'submit', 'reset', 'image'];
	return [...container.querySelectorAll<HTMLInputElement | HTMLSelectElement>('input, select')]
		.filter((field) => !others.includes(field.type) && isVisible(field) && !hasVisibleAssociatedLabel(field))
		.map((field) =>
			print(
				`In sidebar at '${getElementPath(field)}': ${field.tagName.toLowerCase()} element '${field.id}' is missing a visible label. Sidebar form controls should have a <label> or aria-labelledby association, not just aria-label.`,
			),
		).length;
}

/**
 * Groups the visible buttons by the text of the attribute and prints one fault per group: three
 * buttons that share "n" count as one.
 */
export function checkDuplicateButtonLabels(container: Element): number {
	const buttons = new Map<string, Element[]>();
	for (const button of container.querySelectorAll('button[aria-labelledby]')) {
		const labels = button.getAttribute('aria-labelledby')!.trim();
		// Only the ends are trimmed, so "a b" and "b a" are different groups.
		if (labels && isVisible(button)) buttons.set(labels, [...(buttons.get(labels) ?? []), button]);
	}
	return sum(
		Array.from(buttons, ([labels, group]) => {
			const ids = group.map(({ id }) => id || '(no id)').join(', ');
			return group.length < 2
				? 0
				: print(
						`In '${getDialogTitle(container)}': buttons [${ids}] share the same aria-labelledby="${labels}". Each button must have a distinct accessible name to clearly convey its function.`,
					);
		}),
	);
}
