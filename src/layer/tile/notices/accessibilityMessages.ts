/** Reports for screen readers on their way to the text input, which holds the paragraph with the caret. */

import { type MessageRow, on } from '../../../app/connection/messageTable';
import { app } from '../../../core/app';
import {
	a11yCaretChanged,
	a11yCaretPosition,
	a11yEditingInSelectionState,
	a11yFocusChanged,
	a11yFocusedCellChanged,
	a11yFocusedParagraph,
	a11ySelectionChanged,
	a11yTextSelectionChanged,
	type ParagraphReport,
} from '../../../protocol/accessibility';
import type { MessageForm } from '../../../protocol/forms';
import type { AccessibleInput } from '../../marker/AccessibleInput';
import { inlineElements } from './inlineElements';

/**
 * Each row ties one message form to one call on the text input. Positions, counts and flags go
 * through `whole` or `isSet` on the way; texts, lists and rectangles pass as they came.
 */
export const accessibilityMessages = [
	onReadOut(a11yFocusChanged, (input, report) => {
		const [content, position, start, end] = textOf(report);
		// A report without a prefix length counts as 0 instead of becoming NaN. `force` needs no
		// default, since `isSet` turns undefined into false.
		const { listPrefixLength = 0, force } = report;
		input.onAccessibilityFocusChanged?.(
			content,
			position,
			start,
			end,
			whole(listPrefixLength),
			isSet(force),
			...surroundingsOf(report),
		);
	}),
	onReadOut(a11yFocusedParagraph, (input, report) =>
		input.setA11yFocusedParagraph(...textOf(report), ...surroundingsOf(report)),
	),
	onReadOut(a11yCaretChanged, (input, { position, inputSequence }) =>
		input.onAccessibilityCaretChanged?.(whole(position), whole(inputSequence)),
	),
	onReadOut(a11yCaretPosition, (input, position) => input.setA11yCaretPosition(whole(position))),
	onReadOut(a11yTextSelectionChanged, (input, { start, end, inputSequence }) =>
		input.onAccessibilityTextSelectionChanged(whole(start), whole(end), whole(inputSequence)),
	),
	onReadOut(
		a11yFocusedCellChanged,
		(input, { outCount = 0, inList = [], row, col, rowSpan = 1, colSpan = 1, paragraph }) =>
			input.onAccessibilityFocusedCellChanged(
				whole(outCount),
				inList,
				whole(row),
				whole(col),
				whole(rowSpan),
				whole(colSpan),
				paragraph,
			),
	),
	onReadOut(a11yEditingInSelectionState, (input, { cell, enabled, selection, paragraph }) =>
		input.onAccessibilityEditingInSelectionState(isSet(cell), isSet(enabled), selection, paragraph),
	),
	onReadOut(a11ySelectionChanged, (input, { cell, action, name, text, contentControl }) =>
		input.onAccessibilitySelectionChanged(isSet(cell), action, name, text, contentControl),
	),
];

/** Reports that were under way when the user switched screen reading off go nowhere. */
function onReadOut<Report>(
	form: MessageForm<Report>,
	handle: (input: AccessibleInput, report: Report) => void,
): MessageRow {
	return on(form, ({ _map: { _textInput: input } }, report, textMsg) => {
		// Asked anew for each message, so a changed preference counts from the next report on. The
		// second test is the only one at run time before the cast below.
		if (window.prefs.getBoolean('accessibilityState') && input.hasAccessibilitySupport()) {
			handle(input as unknown as AccessibleInput, report);
		} else {
			app.console.warn(`dropping a11y event received with accessibility disabled: ${textMsg}`);
		}
	});
}

/**
 * Takes numbers and numeric strings alike: 7 and "7" both give 7, "3.9" gives 3. A missing value
 * gives NaN, which goes on to the input unless the caller has set a default.
 */
const whole = (value: unknown) => Number.parseInt(String(value), 10);
/**
 * "1" is set; "0" is not, and neither is a missing flag, because NaN > 0 is false.
 */
const isSet = (flag: unknown) => whole(flag) > 0;

/**
 * Callers spread this tuple into positional arguments, so its order must stay that of the input's
 * parameters.
 */
function textOf({ content, position, start, end }: ParagraphReport) {
	return [content, whole(position), whole(start), whole(end)] as const;
}

/**
 * The tail of the arguments for both a newly focused and an updated paragraph: reordering or
 * adding an entry here shifts the parameters of both methods.
 */
function surroundingsOf(report: ParagraphReport) {
	const { before, after, beforeRects, afterRects, headingLevel, beforeLevels, afterLevels } = report;
	const { list, table, area } = report;
	const inline = inlineElements(report);
	return [
		before,
		after,
		beforeRects,
		afterRects,
		whole(headingLevel),
		beforeLevels,
		afterLevels,
		inline,
		list,
		table,
		area,
	] as const;
}
