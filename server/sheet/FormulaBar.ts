/**
 * The text of the cell in the bar above the sheet, where people write it too. The client has the bar; what is typed
 * there comes like all other typed text.
 */

import { referenceMarks } from '../../src/protocol/cells';
import {
	FORMULA_FIELD,
	type FormulaSelection,
	formulaSelection,
} from '../../src/protocol/dialogs/formulaField';
import type { WidgetAction } from '../../src/protocol/dialogs/widgets';
import { jsDialog, type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { writeRectangle } from '../../src/protocol/rectangles';
import { nameOfRange } from './addresses';
import { referencesIn } from './formulas';
import type { SheetView } from './SheetView';

/** Of the cells that a formula refers to, in turn. */
const colours = ['1f6feb', 'c0392b', '8e44ad', '1e8449', 'ca6f1e', '148f77', 'b03a7a'];

export class FormulaBar {
	constructor(private readonly view: SheetView) {}

	take({ id, cmd, data }: WidgetEvent): void {
		if (id !== FORMULA_FIELD) return;
		const { view } = this;
		if (cmd === 'grab_focus') {
			view.startWriting();
			view.client.send(this.order({ control_id: FORMULA_FIELD, action_type: 'grab_focus' }));
		} else if (cmd === 'textselection') {
			const { startX, startY, endX, endY } = formulaSelection.read(data);
			view.startWriting();
			view.setCaret(offsetOf(view.text, endX, endY), offsetOf(view.text, startX, startY));
		}
	}

	onDocumentChange(): void {
		const { view } = this;
		const { text, caret = 0, anchor } = view;
		const selection = formulaSelection.write(selectionIn(text, view.caret === undefined ? 0 : anchor, caret));
		const shown = { control_id: FORMULA_FIELD, action_type: 'setText', text, selection };
		view.sendNews(this.order(shown));
		view.sendNews(referenceMarks.write({ marks: view.caret === undefined ? [] : this.marks() }));
	}

	private order(data: WidgetAction): string {
		return jsDialog.write({ id: WindowId.Formulabar, jsontype: 'formulabar', action: 'action', data });
	}

	/** The same cells have the same colour wherever the formula names them. */
	private marks() {
		const { text, sheet, part } = this.view;
		const known: string[] = [];
		return referencesIn(text).map(({ range, from, to }) => {
			const name = nameOfRange(range);
			if (!known.includes(name)) known.push(name);
			return {
				rectangle: writeRectangle(sheet.areaBetween(range)),
				color: colours[known.indexOf(name) % colours.length],
				part,
				selection: formulaSelection.write(selectionIn(text, from, to)),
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
