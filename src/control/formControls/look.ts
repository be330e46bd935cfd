/** What the engine says of a control's look goes over the look of the page's own widgets. */

import type { FormControl } from '../../protocol/vectors/formControls';
import { textColorOf } from '../../vector/text/formControls';

/** Pictures have no font of the system. */
const FALLBACK_FONT = 'sans-serif';
const alignments = ['left', 'center', 'right'];

/**
 * Writes inline styles, which win over the ordinary rules of the page's style sheets. The font is
 * set on the outer element first, then everything inside is made to inherit it.
 */
export function applyLook(element: HTMLElement, model: FormControl): void {
	const { background, font = {}, disabled, border } = model;
	const textColor = textColorOf(model);
	const isPushButton = element.matches('.ui-pushbutton');
	element.style.boxSizing = 'border-box';
	if (textColor) element.style.color = textColor;
	if (background) element.style.backgroundColor = background;
	// Without an alignment a push button is centred and anything else starts at the left. A number
	// outside the list gives an empty string, which sets nothing.
	const textAlign = alignments[model.align ?? (isPushButton ? 1 : 0)] ?? '';
	if (isPushButton) element.style.textAlign = textAlign;
	else element.style.justifyContent = 'flex-start';
	for (const label of element.querySelectorAll('label')) {
		// A long one is cut at the control's edge.
		Object.assign(label.style, {
			flexGrow: '1',
			minWidth: '0',
			paddingLeft: '4px',
			overflow: 'hidden',
			textAlign,
		});
	}

	// Quotes, backslashes and line breaks would end or change the quoted name in CSS, so they are
	// dropped: My "Font" becomes "My Font", followed by the fallback.
	element.style.fontFamily = font.name
		? `"${font.name.replace(/["\\\n]/g, '')}", ${FALLBACK_FONT}`
		: FALLBACK_FONT;
	if (font.height) element.style.fontSize = `${font.height}pt`;
	if (font.bold) element.style.fontWeight = 'bold';
	if (font.italic) element.style.fontStyle = 'italic';
	// Buttons and inputs don't take over the font of their parent by themselves.
	for (const inner of element.querySelectorAll<HTMLElement>('*')) {
		for (const name of ['fontFamily', 'fontSize', 'fontStyle', 'lineHeight'] as const) {
			inner.style[name] = 'inherit';
		}
		inner.style.fontWeight = 'inherit';
		// Labels follow the outer colour in any case, other elements just when the model names a
		// text colour.
		if (model.textColor || inner.matches('label')) inner.style.color = 'inherit';
		// A long label would otherwise squeeze the box or circle beside it.
		if (inner.matches('input')) inner.style.flexShrink = '0';
	}

	// The element may itself be the button or input, and querySelectorAll finds descendants alone.
	const widgets = [element, ...element.querySelectorAll<HTMLElement>('button, input')];
	if (disabled)
		for (const widget of widgets)
			if (widget.matches('button, input')) widget.toggleAttribute('disabled', true);
	// Just 0 takes the frame away; a missing border leaves the widget's own.
	if (border === 0) {
		for (const framed of [element, ...element.querySelectorAll<HTMLElement>('.ui-edit')]) {
			framed.style.border = 'none';
		}
	}
}
