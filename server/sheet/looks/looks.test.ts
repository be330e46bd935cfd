/*
 * Makes thousands of random changes to two sets of formats and borders on one sheet, and expects
 * both to look the same in the end. Only the first set is told now and then to forget what is
 * final. Edits are undone and redone and rows go and come back in between, as joining must not
 * change what any of this leads to.
 */
import { expect, test } from 'vitest';
import type { Edit } from '../../undo/edits';
import type { CellRange } from '../cells/addresses';
import { COLUMNS, ROWS, WrittenCells } from '../cells/WrittenCells';
import { Borders, type Place, plainLine } from './Borders';
import { Formats, lookOf } from './Formats';

const places: Place[] = ['left', 'right', 'top', 'bottom', 'horizontal', 'vertical'];

test('looks that nobody can undo any more are joined, also in rows that come back later', () => {
	let state = 5;
	const upTo = (count: number) => {
		// The numbers follow from a fixed start, so a failure comes again in each run.
		state = (state * 48271) % 2147483647;
		return state % count;
	};
	const sheet = new WrittenCells([]);
	/** The others never forget anything. */
	const all = [0, 1].map(() => ({ formats: new Formats(sheet), borders: new Borders(sheet) }));
	sheet.rows.setGone(sheet.rows.reserve(3, 2), false);
	const edits: Edit[] = [];
	const gone: number[] = [];
	const rangeFrom = (column: number, row: number): CellRange => {
		const last = { column: column + upTo(3), row: row + upTo(3) };
		// One range in twenty covers whole rows and one in twenty whole columns; the others are
		// one to three cells wide and high.
		const [isRow, isColumn] = [upTo(20) === 0, upTo(20) === 0];
		return {
			first: { column: isRow ? 0 : column, row: isColumn ? 0 : row },
			last: { column: isRow ? COLUMNS - 1 : last.column, row: isColumn ? ROWS - 1 : last.row },
		};
	};
	for (let step = 0; step < 22_000; step++) {
		const kind = upTo(40);
		if (kind < 18) {
			const edit = {};
			edits.push(edit);
			const range = rangeFrom(upTo(7), upTo(7));
			// Chance is asked before the loop, so that both sets get the same change.
			const [fill, places1] = [upTo(4), new Set(places.filter(() => upTo(2)))];
			for (const { formats, borders } of all) {
				if (kind < 8) formats.change(edit, range, (format) => ({ ...format, fill: fill || undefined }));
				else if (kind < 10) formats.change(edit, range, (format) => ({ ...format, marks: format.marks ^ 1 }));
				else if (kind < 16) borders.draw(edit, range, places1, { ...plainLine, colour: fill });
				else borders.restyle(edit, range, { outer: 15 + fill });
			}
		} else if (kind < 34) {
			// Only the last 30 edits are switched, and the last 50 never become final below.
			const edit = edits.at(-1 - upTo(30));
			if (edit && !edit.isFinal) edit.undone = !edit.undone;
		} else if (kind < 37) {
			gone.push(sheet.rows.idAt(upTo(7)));
			sheet.rows.setGone(gone.slice(-1), true);
		} else if (gone.length) sheet.rows.setGone([gone.pop()!], false);
		if (step % 1000) continue;
		for (const edit of edits.slice(0, -50)) edit.isFinal = true;
		all[0].formats.forgetFinal();
		all[0].borders.forgetFinal();
	}
	// Rows that were gone while looks were joined are compared too.
	sheet.rows.setGone(gone, false);
	const looksOf = ({ formats, borders }: (typeof all)[0]) => {
		const lineAt = borders.find()!;
		return Array.from({ length: 400 }, (_, i) => {
			const at = { column: i % 10, row: Math.floor(i / 10) };
			return [lookOf(formats.at(at)), lineAt('left', at), lineAt('top', at)];
		});
	};
	expect(looksOf(all[0])).toEqual(looksOf(all[1]));
	const count = (looks: Formats | Borders) => (looks as unknown as { changes: unknown[] }).changes.length;
	const [forgotten, kept] = all.map(({ formats, borders }) => [count(formats), count(borders)]);
	for (const i of [0, 1]) expect(forgotten[i]).toBeLessThan(kept[i] / 3);
});
