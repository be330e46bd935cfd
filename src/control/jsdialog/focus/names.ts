/** What assistive technology calls a widget. */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { whenAllIsBuilt } from '../builder/whenAllIsBuilt';

/** For controls that a label element can name. It may be built after the control, so this waits for the rest. */
export function SetupA11yLabelForLabelableElement(
	parent: HTMLElement,
	control: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): void {
	if (data.labelledBy) whenAllIsBuilt(() => nameControl(parent, control, data, builder));
	else AddAriaLabel(control, data, builder);
}

function nameControl(
	parent: HTMLElement,
	control: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): void {
	const labels = findLabelElements(parent, control, data, builder);
	const ids = labels.map(({ id }) => id).join(' ');
	if (!labels.length) AddAriaLabel(control, data, builder);
	else if (![control, ...labels].every(isFoundById)) {
		control.ariaLabel = GetA11yLabelText(parent, control, data, builder);
	} else if (labels.length > 1) control.setAttribute('aria-labelledby', ids);
	else if (labels[0] instanceof HTMLLabelElement && labels[0].htmlFor === control.id) return;
	else if (isNameTaken(control, ids)) AddAriaLabel(control, data, builder);
	else control.setAttribute('aria-labelledby', ids);
}

/** Another window may have a widget of the same id, and then a reference leads there. */
function isFoundById(element: HTMLElement): boolean {
	return element.ownerDocument.getElementById(element.id) === element;
}

/** Two buttons with one name can't be told apart. */
function isNameTaken(control: HTMLElement, labelId: string): boolean {
	if (!(control instanceof HTMLButtonElement)) return false;
	const around = control.closest('.ui-dialog[role="dialog"]') ?? document;
	const named = around.querySelector(`button[aria-labelledby="${CSS.escape(labelId)}"]`);
	return named !== null && named !== control;
}

/** For elements that no label element can name. */
export function SetupA11yLabelForNonLabelableElement(
	element: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): void {
	if (data.labelledBy) {
		element.setAttribute('aria-labelledby', labelIds(data).join(' '));
		whenAllIsBuilt(() => {
			const labels = findLabelElements(element, element, data, builder);
			if (labels.every(isFoundById)) return;
			element.removeAttribute('aria-labelledby');
			element.ariaLabel = GetA11yLabelText(element, element, data, builder);
		});
	} else AddAriaLabel(element, data, builder);
	AddAriaDescription(element, data);
}

export function AddAriaLabel(
	element: HTMLElement,
	data: Pick<WidgetJSON, 'text' | 'aria'>,
	builder: JSDialogBuilder,
): void {
	const name = data.aria?.label?.trim() ? data.aria.label : builder._cleanText(data.text);
	if (name) element.ariaLabel = name;
}

export function AddAriaDescription(element: HTMLElement, { aria }: WidgetJSON): void {
	if (aria?.description?.trim()) element.setAttribute('aria-description', aria.description);
}

/** Tab stops at the image, so it must say something. */
export function AddAltAttrOnFocusableImg(
	image: HTMLImageElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): void {
	if (image.tabIndex !== 0) return;
	const texts = [builder._cleanText(data.text), data.aria?.label, data.aria?.description];
	const alt = texts.find((text) => text?.trim());
	if (alt) image.alt = alt;
	else {
		const { id: imageId, className: imageClass } = image;
		app.console.warn('[A11y] Missing alt attribue on focusable img.', { imageId, imageClass });
	}
}

/** What the labels of the control say, without their colons. */
export function GetA11yLabelText(
	parent: HTMLElement,
	control: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): string {
	const labels = findLabelElements(parent, control, data, builder);
	return labels
		.map(({ textContent }) => textContent.trim().replace(/:$/, '').trim())
		.filter(Boolean)
		.join(' ');
}

function labelIds({ labelledBy = [] }: WidgetJSON): string[] {
	return Array.isArray(labelledBy) ? labelledBy : [labelledBy];
}

/** The fixed texts that name the control, as far as there are any. In a bar their ids may end in its suffix. */
function findLabelElements(
	parent: HTMLElement,
	control: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): HTMLElement[] {
	const { suffix } = builder.options;
	// Some windows have a document of their own.
	const places = [parent, control.closest('.jsdialog-window') ?? parent, control.ownerDocument];
	return labelIds(data).flatMap((id) => {
		for (const place of places) {
			for (const name of suffix ? [`${id}-${suffix}`, id] : [id]) {
				const found = builder._findElement(place, name);
				if (found && found !== control) return [found];
			}
		}
		return [];
	});
}

/** Widgets in which people enter something, as descriptions call them. */
export function GetFormControlTypesInEngine(): Set<string> {
	return new Set([
		'spinfield',
		'edit',
		'formattedfield',
		'metricfield',
		'combobox',
		'radiobutton',
		'checkbox',
		'time',
		'listbox',
	]);
}

/** Widgets in which people enter something, by their elements on the page. */
export function GetFormControlTypesInBrowser(): Set<string> {
	return new Set(['INPUT', 'SELECT', 'TEXTAREA', 'METER', 'OUTPUT', 'PROGRESS']);
}
