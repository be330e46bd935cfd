/*
 * Checks formulas from two sides. Some tests open a whole document from lines of text, write cells
 * and compare what shows, so that calculation, the following of changes and the moving of rows are
 * tried together. Others call the functions that read and rewrite formulas with bare strings.
 * Those share a short list of recently read forms that outlives a call, so the order of the reads
 * in a test can decide which path is taken.
 */
import { expect, test } from 'vitest';
import { getTextSelection } from '../../../src/protocol/input';
import { readName } from '../cells/addresses';
import { SheetDocument } from '../SheetDocument';
import { run, send } from '../sentMessages';
import {
	completed,
	movedFormula,
	readReference,
	referencesIn,
	withNextAnchors,
	writeReference,
} from './formulas';

/**
 * A line "# Name" begins a sheet, and the lines after it are its rows, with commas between the
 * cells. Sheets are counted from 0 in both helpers, and the names of cells have to be valid, since
 * nothing checks them here.
 */
function open(...lines: string[]) {
	const document = new SheetDocument('test', lines.join('\n'), () => 1);
	const shown = (name: string, sheet = 0) => document.sheets[sheet].shownAt(readName(name)!);
	const write = (name: string, text: string, part = 0) =>
		document.writeCells({}, part, [[readName(name)!, text]]);
	return { document, shown, write };
}

/**
 * One date is dotted, so that MAX has to read both ways of writing: 20.5.2024 is the latest and
 * comes out as 2024-05-20.
 */
const DATES = '2024-05-17,20.5.2024,2024-01-01';

test.each([
	['=SUM(A1:B1,C1)', '6'],
	['=SUM(A1:C1;10)*2', '32'],
	['=AVERAGE(1:1)', '#REF!'],
	['=MAX(A:A)-MIN(B1,C1)', '-1'],
	['=IF(A1>1;"more; or less";"one")', 'one'],
	['="a"&D1&"&<b>"', 'atext&<b>'],
	['=1/0', '#DIV/0!'],
	['=NOSUCH(1)', '#NAME?'],
	['=summe(A1:C1)+SOMME(A1)+WENN(A1=1;10;20)&"SUMME("', '17SUMME('],
	['=1+', '#ERROR!'],
	["='My café'.A1+Plain!A1+plain.$A$1", '30'],
	['=Gone.A1', '#REF!'],
	['=0.1+0.2', '0.3'],
	['=E9', '0'],
	['=G1*2+SUM(H1:I1)', '1246'],
	['=Days.A1+7', '2024-05-24'],
	['=MAX(Days.A1:C1)', '2024-05-20'],
	['=IF(Days.A1="","",MIN(Days.B1,Days.A1)+1)', '2024-05-18'],
	['=INDEX(Plain.A1:A1,1)+INDEX(A1:C1,2)', '7'],
	['=0.3-0.2-0.1', '0'],
	['=1234.56-1234.5', '0.06'],
	['=4006381333931', '4006381333931'],
	// These would keep the server busy, or end it.
	['=REPT("x",1000000000)', '#VALUE!'],
	['=WORKDAY(1,1000000000)', '#NUM!'],
])('%s gives %s', (formula, result) => {
	// Signs and separators must not keep a cell from counting: G1*2+SUM(H1:I1) is 0.5*2 + 1240 + 5
	// = 1246.
	const { shown, write } = open(
		'# One',
		'1,2,3,text,,,50%,"1,240",5 €,0',
		'# Days',
		DATES,
		'# Plain',
		'5',
		'# My café',
		'20',
	);
	// F1 lies in row 1 itself, which is why AVERAGE(1:1) takes in its own cell and gives #REF!.
	write('F1', formula);
	expect(shown('F1')).toBe(result);
});

test('results follow the cells that they are made of, over any number of formulas and sheets', () => {
	// Each formula adds Two.A1 to the cell above it, so A3001 is A1 + 3000 * Two.A1: 1 + 3000 at
	// first, 11 + 3000 next, and 11 + 6000 in the end.
	const chain = Array.from({ length: 3000 }, (_, row) => `=A${row + 1}+Two.A1`);
	const { document, shown, write } = open('# One', '1', ...chain, '# Two', '1', '=One.A3001');
	expect(shown('A2', 1)).toBe('3001');
	// Emptied so that the areas found below stem from the next write alone.
	document.changedAreas.length = 0;
	write('A1', '11');
	expect(shown('A2', 1)).toBe('3011');
	// What shows on the other sheet is drawn anew too.
	expect(new Set(document.changedAreas.map(({ part }) => part))).toEqual(new Set(['0', '1']));
	write('A1', '2', 1);
	expect(shown('A3001')).toBe('6011');
});

test('sums over a long column follow its cells, and rows that are put in or taken out', () => {
	const rows = Array.from({ length: 2000 }, (_, row) => `${row + 1},=A${row + 1}*2`);
	const { document, shown, write } = open(
		'# One',
		...rows,
		'# Two',
		'=SUM(One.B1:B2000),=SUM(One.B:B),=ROW(One.A1500)',
	);
	const results = () => ['A1', 'B1', 'C1'].map((name) => shown(name, 1));
	expect(results()).toEqual(['4002000', '4002000', '1500']);
	// A date first, then 0: the sums must let go of the date again. Row 1000 gave 2000 to the sum
	// of 4002000, so 4000000 is left.
	write('A1000', '2024-05-17');
	write('A1000', '0');
	expect(results()).toEqual(['4000000', '4000000', '1500']);
	const { rows: axis } = document.sheets[0];
	// A row comes in at index 999, and what was row 1001 is now 1002, with 2002 in column B. The
	// reference to A1500 moves on to A1501.
	const ids = axis.reserve(999, 1);
	document.moveCells(() => axis.setGone(ids, false));
	expect([...results(), shown('B1002')]).toEqual(['4000000', '4000000', '1501', '2002']);
	// The new row counts within both ranges: 4000000 + 5 - 2002 = 3998003.
	write('B1000', '5');
	write('A1002', '0');
	expect(results()).toEqual(['3998003', '3998003', '1501']);
	// Index 2000 is the former row 2000, whose 4000 goes from the sums. It lies below A1501, so
	// ROW stays the same.
	const last = [axis.idAt(2000)];
	document.moveCells(() => axis.setGone(last, true));
	expect(results()).toEqual(['3994003', '3994003', '1501']);
});

test('formulas that go round in a circle give an error until it is broken', () => {
	const { shown, write } = open('=B1,=C1,=A1+1,=SUM(A1:D1)');
	expect(['A1', 'B1', 'C1', 'D1'].map((name) => shown(name))).toEqual(Array(4).fill('#REF!'));
	write('B1', '5');
	expect(['A1', 'B1', 'C1'].map((name) => shown(name))).toEqual(['5', '5', '6']);
	write('D1', '');
	write('E1', '=SUM(A1:D1)');
	expect(shown('E1')).toBe('16');

	// The circle runs through a whole column: A1 sums B, and B2 names A1. Without row 2 nothing is
	// left to add, hence 0.
	const { document, ...column } = open('=SUM(B:B)', '5,=A1');
	expect(column.shown('A1')).toBe('#REF!');
	const { rows } = document.sheets[0];
	const second = [rows.idAt(1)];
	document.moveCells(() => rows.setGone(second, true));
	expect(column.shown('A1')).toBe('0');

	const long = open('=SUM(A1:B2000),4');
	expect(long.shown('A1')).toBe('#REF!');
	long.write('A1', '=SUM(B1:B2000)');
	expect(long.shown('A1')).toBe('4');
});

test.each([
	['A1', 'B1', 'C1', 'D1'],
	['D1', 'C1', 'B1', 'A1'],
])('whichever cell of a circle is asked first, all of it has an error, and only that', (...names) => {
	// A1 and B1 form the circle, B1 by way of the range A1:A9. IFERROR cannot hide the error
	// inside it, but C1 stands outside and may: it gives 7, and D1 is 7 + 2.
	const { shown } = open('"=IFERROR(B1,0)",=COUNT(A1:A9)+1,"=IFERROR(A1,7)",=C1+B2', '1,2');
	const results = Object.fromEntries(names.map((name) => [name, shown(name)]));
	expect(results).toEqual({ A1: '#REF!', B1: '#REF!', C1: '7', D1: '9' });
});

test('what is copied to where it would name cells outside the sheet, names none', () => {
	expect(movedFormula('=A1+$A3+SUM(B$1:B2)', 0, -1)).toBe('=#REF!+$A2+SUM(B$1:B1)');
});

test.each(['B3', 'B3:C5', 'C:D', '2:2', 'Two.C4', "'My café'.A1:B2", "'it''s'.A1"])(
	'cells are named %s',
	(name) => {
		expect(writeReference(readReference(name)!)).toBe(name);
	},
);

test('only cells are taken for such', () => {
	// XFD1 lies beyond the last column, B0 has no such row, and "B3 " has a space that belongs to
	// no name.
	expect(['B0', 'LOG10(2)', 'ZZZZ1', 'XFD1', 'B3 ', 'B3B', ''].map(readReference)).toEqual(
		Array(7).fill(undefined),
	);
	expect(referencesIn('="A1"&LOG10(B2)+B2x').map(({ from, to }) => [from, to])).toEqual([[12, 14]]);
	expect(completed('=SUM(A1,IF(B1,"(",1')).toBe('=SUM(A1,IF(B1,"(",1))');
});

test('formulas that differ only in their rows are read like the one before', () => {
	const read = (formula: string) =>
		referencesIn(formula).map((reference) => {
			const { from, to, colour } = reference;
			return [formula.slice(from, to), writeReference(reference), colour];
		});
	// This first read only learns the colours in their order, so that the test need not repeat
	// their codes.
	const [blue, red, purple] = read('=A1+B1+C1').map(([, , colour]) => colour);
	expect(read('=SUM(A9:$B$8,D:D)+One.C7&"A9"')).toEqual([
		['A9:$B$8', 'A8:B9', blue],
		['D:D', 'D:D', red],
		['One.C7', 'One.C7', purple],
	]);
	// The same pieces stand around the row numbers as before, but 10 is a digit longer than 8. D:D
	// therefore begins one letter further on, which the slices prove.
	expect(read('=SUM(A9:$B$10,D:D)+One.C1048576&"A9"')).toEqual([
		['A9:$B$10', 'A9:B10', blue],
		['D:D', 'D:D', red],
		['One.C1048576', 'One.C1048576', purple],
	]);
	// "=A10+A10" leaves a form that the later ones nearly fit. A leading zero, a row past the
	// last, letters after the number or no number at all must each make it be refused.
	expect(
		['=A1+B1', '=A10+A10', '=A01+A2', '=A1048577+A2', '=A2+A2B', '=A2+A'].map((f) => read(f).length),
	).toEqual([2, 2, 1, 1, 1, 1]);
	expect(new Set(read('=A12+A12').map(([, , colour]) => colour)).size).toBe(1);
});

test.each([
	['B2', '$B$2', 'B$2', '$B2', 'B2'],
	["'A1.b'.B2:C3", "'A1.b'.$B$2:$C$3", "'A1.b'.B$2:C$3"],
	['B:C', '$B:$C', 'B:C'],
	['2:3', '$2:$3', '2:3'],
])('%s gets its anchors in turn', (first, ...next) => {
	let name = first;
	// Each result is the input of the next step, so the turns are tried as a chain.
	expect(next.map(() => (name = withNextAnchors(name)))).toEqual(next);
});

test.each([
	['=A1+$A1+A$1+$A$1&"A1"', '=C2+$A2+C$1+$A$1&"A1"'],
	["=SUM('A1.b'.B2:C$3,B:B,2:$2)", "=SUM('A1.b'.D3:E$3,D:D,3:$2)"],
	['A1', 'A1'],
])('%s reads otherwise in another cell', (formula, moved) => {
	expect(movedFormula(formula, 2, 1)).toBe(moved);
	// The way back must restore the text exactly, which holds as long as no cell leaves the sheet
	// on the way.
	expect(movedFormula(moved, -2, -1)).toBe(formula);
});

test('a time that a formula comes to is a number for all but people, and for them too in a cell for numbers', () => {
	// C1 is 17:30 - 8:30, or 9 hours, 0.375 of a day. C2 is 12 + 6 + 9 = 27 hours, 1.125 days, and
	// so must not start again at midnight.
	const { document, shown } = open('8:30 AM,5:30 PM,=B1-A1', '12:00,6:00,=A2+B2+C1');
	const [sheet] = document.sheets;
	const sent: string[] = [];
	const ada = document.join({ send: (line) => sent.push(line), sendBinary() {} }, undefined);
	const [first, last] = ['C1', 'C2'].map((name) => readName(name)!);
	ada.select({ first, last });
	expect([shown('C1'), sheet.writtenAt(first), sheet.writtenAt(last)]).toEqual(['0.375', '9:00', '27:00']);
	expect(ada.states).toMatchObject({ StateTableCell: 'Sum: 36:00' });
	send(ada, getTextSelection.write({ mimetype: 'text/plain' }));
	expect(sent.join()).toContain('9:00\\n27:00');
	run(ada, 'NumberFormatDecimal');
	expect([sheet.writtenAt(first), sheet.writtenAt(last)]).toEqual(['0.38', '1.13']);
	expect(ada.states).toMatchObject({ StateTableCell: 'Sum: 1.5' });
});

test('a sum is about the numbers and times above it', () => {
	const { document, shown } = open('Break,Paid', '0:45,7', '1:15,=B2*2');
	const ada = document.join({ send() {}, sendBinary() {} }, undefined);
	// The search upwards stops at the headings. Column A adds 0:45 and 1:15 to two hours, 2/24 of
	// a day, and column B adds 7 and the formula's 14.
	for (const [column, result] of ['0.0833333333', '21'].entries()) {
		ada.moveTo({ column, row: 3 });
		run(ada, 'AutoSum');
		run(ada, 'AcceptFormula');
		expect(shown(['A4', 'B4'][column])).toBe(result);
	}
});
