/**
 * The text of the cell in the bar above the sheet, where people write it too. The client has the bar; what is typed
 * there comes like all other typed text.
 */

import { type ReferenceMark, referenceMarks, withinCells } from '../../../src/protocol/cells';
import {
	FORMULA_FIELD,
	type FormulaSelection,
	formulaSelection,
} from '../../../src/protocol/dialogs/formulaField';
import { jsDialog, type WidgetEvent, WindowId } from '../../../src/protocol/dialogs/windows';
import { writeRectangle } from '../../../src/protocol/rectangles';
import { referencesIn } from '../formulas/formulas';
import type { SheetView } from '../SheetView';
import { hintBetween, noHint } from './functionHints';
import { currentPick } from './picking';

export class FormulaBar {
	/**
	 * The hint message last sent to this client, kept so that an unchanged one isn't sent again.
	 */
	private hint = noHint;

	constructor(private readonly view: SheetView) {}

	take({ id, cmd, data }: WidgetEvent): void {
		if (id !== FORMULA_FIELD) return;
		const { writing } = this.view;
		if (cmd === 'grab_focus') writing.start();
		else if (cmd === 'textselection') {
			const { startX, startY, endX, endY } = formulaSelection.read(data);
			writing.start();
			// The end of the selection becomes the caret and its start the anchor. This has to
			// follow start(), which puts the caret behind the text when it opens the cell.
			writing.setCaret(offsetOf(writing.text, endX, endY), offsetOf(writing.text, startX, startY));
		}
	}

	onDocumentChange(): void {
		const { text, caret, anchor } = this.view.writing;
		const isWriting = caret !== undefined;
		const data = {
			control_id: FORMULA_FIELD,
			action_type: 'setText',
			text,
			selection: formulaSelection.write(selectionIn(text, isWriting ? anchor : 0, caret ?? 0)),
		};
		const id = WindowId.Formulabar;
		this.view.sendNews(jsDialog.write({ id, jsontype: 'formulabar', action: 'action', data }));
		this.view.sendNews(referenceMarks.write({ marks: isWriting ? this.marks() : [] }));
		// A function hint needs a caret without a selection, and not one right behind the name of
		// cells just picked.
		const isHelped = caret !== undefined && caret === anchor && !currentPick(this.view);
		const hint = isHelped ? hintBetween(text.slice(0, caret), text.slice(caret), this.view.language) : noHint;
		if (hint !== this.hint) this.view.client.send(hint);
		this.hint = hint;
	}

	private marks(): ReferenceMark[] {
		const { document, writing } = this.view;
		const { text, cell } = writing;
		const picked = currentPick(this.view);
		return referencesIn(text).flatMap(({ sheet: name, range, colour, from, to }) => {
			// A reference without a sheet name belongs to the sheet of the written cell, which
			// needn't be the one in view while cells are picked. One that names an unknown sheet
			// gets no mark.
			const sheet = name === undefined ? cell.sheet : document.sheetNamed(name);
			if (!sheet) return [];
			return {
				rectangle: writeRectangle(withinCells(sheet.areaBetween(range))),
				color: colour,
				part: document.sheets.indexOf(sheet),
				selection: formulaSelection.write(selectionIn(text, from, to)),
				picked: String(picked?.from === from),
			};
		});
	}
}

function selectionIn(text: string, from: number, to: number): FormulaSelection {
	const [start, end] = [from, to].map((offset) => text.slice(0, offset).split('\n'));
	return {
		startX: start.at(-1)!.length,
		endX: end.at(-1)!.length,
		startY: start.length - 1,
		endY: end.length - 1,
	};
}

/** A place behind the end of its line is the end. */
function offsetOf(text: string, column: number, line: number): number {
	const lines = text.split('\n');
	const before = lines.slice(0, line).reduce((length, { length: more }) => length + more + 1, 0);
	return before + Math.min(column, lines[line]?.length ?? 0);
}
