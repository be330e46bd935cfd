/*
 * Runs 400 pseudo-random steps on WrittenCells and on a plain model, and compares their texts
 * after each step. The model keeps every text of a cell with its edit, so the expected text is the
 * last whose edit isn't undone. Both hold the same edit objects, so a changed flag reaches both.
 */
import { expect, test } from 'vitest';
import type { Edit } from '../../undo/edits';
import { WrittenCells } from './WrittenCells';

/** The same each time. */
function* numbers(seed: number): Generator<number, never> {
	// The first number is the seed itself, then 7 * 48271 = 337897. Products stay below 2 ** 53,
	// so they are exact; a seed of 0 would only give zeros.
	for (let state = seed; ; state = (state * 48271) % 2147483647) yield state;
}

test('a cell has the last text that nobody has undone, whatever lines it was written with', () => {
	const random = numbers(7);
	const upTo = (count: number) => random.next().value % count;
	const cells = new WrittenCells([['stored', '', 'too']]);
	/** By rows and columns, what each edit has written. */
	const model = [['stored', '', 'too']].map((row) => row.map((text) => [{ edit: {} as Edit, text }]));
	const columns = Array.from({ length: 5 }, (_, i) => i);
	const edits: Edit[] = [];
	for (let step = 0; step < 400; step++) {
		const kind = upTo(8);
		if (kind < 4) {
			// Kind 0 writes with the latest edit again, even if that is undone.
			const edit = kind ? {} : (edits.at(-1) ?? {});
			if (!edits.includes(edit)) edits.push(edit);
			const at = { column: upTo(5), row: upTo(6) };
			// The slice ends at the fifth column: from column 4 on there is one text, whatever was
			// drawn.
			const texts = columns.slice(at.column, at.column + 1 + upTo(3)).map((i) => `${step} ${i}`);
			cells.write(edit, [{ at, texts }]);
			for (const [i, text] of texts.entries()) {
				while (model.length <= at.row) model.push([]);
				const row = model[at.row];
				row[at.column + i] = [...(row[at.column + i] ?? []), { edit, text }];
			}
		} else if (kind < 6 && edits.length) {
			const edit = edits[upTo(edits.length)];
			// Final edits must keep their state, since forgetFinal drops texts on the strength of
			// it.
			if (!edit.isFinal) edit.undone = !edit.undone;
			cells.noteUndone();
		} else if (kind === 6) {
			const index = upTo(model.length);
			cells.rows.setGone(cells.rows.reserve(index, 1), false);
			cells.renameCells();
			model.splice(index, 0, []);
		} else {
			// The last ten edits can still be undone, and `latest` below is never final.
			for (const edit of edits.slice(0, -10)) edit.isFinal = true;
			cells.forgetFinal();
		}
		const textAt = (row: number, column: number) =>
			model[row]?.[column]?.findLast(({ edit }) => !edit.undone)?.text ?? '';
		const rows = cells.toRows();
		for (const row of model.keys()) {
			const expected = columns.map((column) => textAt(row, column));
			expect(columns.map((column) => cells.textAt({ column, row }))).toEqual(expected);
			expect(columns.map((column) => rows[row]?.[column] ?? '')).toEqual(expected);
		}
	}
	const latest = edits.at(-1)!;
	const isIn = (row: number, column: number) =>
		cells
			.rangesOf(latest)
			.some(
				({ first, last }) =>
					row >= first.row && row <= last.row && column >= first.column && column <= last.column,
			);
	for (const [row, written] of model.entries()) {
		for (const column of columns) {
			// Undone and overwritten texts count here too.
			expect(isIn(row, column)).toBe(Boolean(written[column]?.some(({ edit }) => edit === latest)));
		}
	}
});
