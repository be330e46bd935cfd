/** Texts of several lines: to write in, to write in with formats, or only to read. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { isTyping, settleText, showText } from '../builder/typedText';
import { updateInPlace } from '../builder/updateInPlace';
import { widget } from '../builder/widgetTable';
import {
	AddAriaDescription,
	SetupA11yLabelForLabelableElement,
	SetupA11yLabelForNonLabelableElement,
} from '../focus/names';
import './multilineEdit.css';

/**
 * Two members choose the element. `contenteditable` gives a div, whatever `cursor` says; otherwise
 * a `cursor` of false gives a paragraph, and anything else, also a missing one, a textarea.
 */
interface MultilineEditJSON extends WidgetJSON {
	/** Written in with formats. */
	contenteditable?: boolean;
	/** What it shows then, in place of `text`. */
	html?: string;
	/** Without one, it is only read. */
	cursor?: boolean | string;
	placeholder?: string;
	/**
	 * Unlike with `cursor: false` it stays a textarea, so its selection is still reported.
	 */
	readonly?: boolean;
	/** The lines that show. */
	rows?: number;
}

/** Keys that change no text. What they select is told with the next letter. */
const movingKeys = new Set(['Tab', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight']);

/**
 * All three forms get the same listeners, but only a textarea reports anything: `report` and
 * `sendSimpleSelection` both check for it.
 */
function multilineEdit(parent: HTMLElement, data: MultilineEditJSON, builder: JSDialogBuilder): boolean {
	const element = createElement(parent, data, builder);
	if (data.enabled === false) setDisabled(element, true);
	if (data.hidden) element.classList.add('hidden');

	// Sends the whole text after every key, also after one that changed nothing, such as an arrow.
	const report = () => {
		if (element instanceof HTMLTextAreaElement) {
			builder.callback('edit', 'change', data, element.value, builder);
		}
	};
	// The selection is read when the timer runs, not when the key is released.
	const reportSelectionLater = () =>
		app.timerRegistry.setTimeout('selection of a field', () => sendSimpleSelection(element, data, builder));
	element.addEventListener('keyup', ({ code }) => {
		report();
		if (!movingKeys.has(code)) reportSelectionLater();
	});
	element.addEventListener('change', () => {
		// Only form controls fire this event by themselves, hence the cast. The typing ends here,
		// before the report, so that texts from the engine may show again.
		settleText(element as HTMLTextAreaElement);
		report();
		reportSelectionLater();
	});
	element.addEventListener('mouseup', (event) => {
		if (element.hasAttribute('disabled')) event.preventDefault();
		else sendSimpleSelection(element, data, builder);
	});
	return false;
}

function createElement(parent: HTMLElement, data: MultilineEditJSON, builder: JSDialogBuilder): HTMLElement {
	const classes = `${builder.options.cssClass} ui-textarea`;
	const text = builder._cleanText(data.text);
	// The engine may send the word instead of the boolean, and the string "false" would count as
	// true.
	const isOnlyRead = data.cursor === false || data.cursor === 'false';
	if (!data.contenteditable && !isOnlyRead) {
		const area = builder._createIdentifiable('textarea', classes, parent, data);
		showText(area, text);
		// Only a new `text` is put into the standing element, and not while somebody types in it.
		// The other two forms have no such update in place.
		updateInPlace(area, data, ['text'], (next) => {
			if (!isTyping(area)) showText(area, builder._cleanText(next.text));
		});
		area.placeholder = data.placeholder ?? '';
		area.readOnly = data.readonly === true;
		if (data.rows) area.rows = data.rows;
		SetupA11yLabelForLabelableElement(parent, area, data, builder);
		AddAriaDescription(area, data);
		return area;
	}
	const element = builder._createIdentifiable(data.contenteditable ? 'div' : 'p', classes, parent, data);
	// Set as text, so "<b>" shows as these three letters. Line ends are made one kind: "a\r\nb"
	// becomes "a\nb".
	element.textContent = text.replace(/\r\n?/g, '\n');
	if (data.contenteditable) {
		element.contentEditable = 'true';
		element.role = 'textbox';
		element.ariaMultiLine = 'true';
		// Takes the place of the text set above; when `html` is empty, that text stays. It is
		// parsed as markup and therefore sanitized first.
		if (data.html) element.innerHTML = QFUtil.sanitize(data.html);
		element.addEventListener('paste', QFUtil.onPastePlainText);
	}
	// A `label` element can't name a div or a paragraph, so they are named in another way than the
	// textarea.
	SetupA11yLabelForNonLabelableElement(element, data, builder);
	return element;
}

/** As columns and lines, counted from 0: "startColumn;endColumn;startLine;endLine". */
function sendSimpleSelection(element: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): void {
	if (!(element instanceof HTMLTextAreaElement)) return;
	const { value, selectionStart, selectionEnd } = element;
	// Cuts the text before each end into lines: their number less one is the line, the length of
	// the last one the column. With "one\ntwo" selected from 1 to 6 these are ["o"] and ["one",
	// "tw"], which gives "1;2;0;1".
	const [from, to] = [selectionStart, selectionEnd].map((end) => value.slice(0, end).split('\n'));
	// Even an empty text splits into one empty line, so there is always a last one; a caret at the
	// start gives column 0.
	const columns = [from, to].map((lines) => lines.at(-1)!.length);
	const selection = [...columns, from.length - 1, to.length - 1].join(';');
	builder.callback('edit', 'textselection', data, selection, builder);
}

export const multilineEditWidgets = [widget('multilineedit', multilineEdit)];
