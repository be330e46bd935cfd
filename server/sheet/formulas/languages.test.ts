/*
 * Checks that what people write in their own language becomes the English text that cells keep,
 * and that it comes back to them in their language. The first tables call `kept` and `written`
 * directly. Later tests go through `open`, which makes a document from comma-separated text and
 * joins one view for each language, then sends keys, typed text and pasted text to it. These steps
 * share one document and each view's place in it, so their order matters. Two texts of a cell are
 * compared there: the one that it keeps and the one that it shows.
 */
import { expect, test } from 'vitest';
import * as names from '../../../src/protocol/functionNames';
import { key, pasteHeader, textInput } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { readName } from '../cells/addresses';
import { SheetDocument } from '../SheetDocument';
import { run, send } from '../sentMessages';
import { hintBetween } from '../writing/functionHints';
import { missingFunctions } from './FormulaReader';
import { functionList } from './functions';
import { kept, written } from './languages';

// Each row has the language, what is typed and what is kept. Commas within quotes, braces and
// quoted sheet names must survive, "2:3" must stay a range of rows, and the sheet "Wahr" must not
// become TRUE.
test.each([
	['de', '=SUMME(1,5;2)', '=SUM(1.5,2)'],
	['de', '=WENN(A1="1,5;2";{1,2;3};\'1,5;x\'.B2)', '=IF(A1="1,5;2",{1,2;3},\'1,5;x\'.B2)'],
	['fr', '=ARRONDI(A1;2)+SOMME(2:3;A2:B3)', '=ROUND(A1,2)+SUM(2:3,A2:B3)'],
	['de', '=SVERWEIS(A1;Wahr.B:C;2;FALSCH)', '=VLOOKUP(A1,Wahr.B:C,2,FALSE)'],
	['pl', '=SUM(0,5;1E3)', '=SUM(0.5,1E3)'],
	['ja', '=SUM(1.5,2)', '=SUM(1.5,2)'],
	['de', '1.234,5', '1234.5'],
	['de', '1,5', '1.5'],
	['de', '-0,5 %', '-0.5 %'],
	['fr', '1 234,5', '1234.5'],
	['de', '24.12.2026', '2026-12-24'],
	['fr', '24/12/2026', '2026-12-24'],
	['de', 'Lager 1,5', 'Lager 1,5'],
	['', '=SUM(1.5,2)', '=SUM(1.5,2)'],
	['', '1,234.5', '1,234.5'],
	['', '5/7/2026', '2026-05-07'],
	['en-GB', '07/05/2026', '2026-05-07'],
	['', '5/7/2026 17:15', '2026-05-07 17:15'],
	['de', '07.05.2026 17:15:30', '2026-05-07 17:15:30'],
])('in "%s" people write %s for %s', (language, own, english) => {
	expect(kept(own, language)).toBe(english);
	// Starts from the English text, since what is written back may differ from what was typed: "1
	// 234,5" is kept as "1234.5" and comes back as "1234,5", which must again be read as the same
	// number.
	expect(kept(written(english, language), language)).toBe(english);
});

// Only one way, for texts that are ambiguous or no value at all. In German "1.234" has a group of
// three digits and becomes 1234, but "0.123" starts with a zero and stays. "17/5/2026" has no
// month 17 in "en", so it remains a text, while "en-GB" reads the day first.
test.each([
	['de', '1.234', '1234'],
	['de', '0.123', '0.123'],
	['de', '12.5', '12.5'],
	['fr', '1.234', '1.234'],
	['de', '=SUM(A1,B2)+1.5', '=SUM(A1,B2)+1.5'],
	['de', '31.2.2026', '31.2.2026'],
	['', '05/17/2026', '2026-05-17'],
	['', '5/17/2026 5:15 PM', '2026-05-17 17:15'],
	['', '5/17/2026 25:15', '5/17/2026 25:15'],
	['en', '17/5/2026', '17/5/2026'],
	['en-GB', '17/5/2026', '2026-05-17'],
])('in "%s" %s is taken for %s', (language, own, english) => {
	expect(kept(own, language)).toBe(english);
});

test('each function is found again by the name that it has in a language', () => {
	for (const { en } of Object.values(names).flat()) {
		for (const language of ['de', 'fr', 'es', 'pl']) {
			const formula = `=${en}(1.5,A1)`;
			// Fails if two functions share a name in one language, as only one of them can be
			// found by it. The arguments are turned around as well, by way of "(1,5;A1)".
			expect(kept(written(formula, language), language)).toBe(formula);
		}
	}
});

test('who writes a function is told of it by their own name, and of none that gives only an error', () => {
	expect(hintBetween('=ZÄHLENWENN(', '', 'de')).toContain('ZÄHLENWENN(Bereich; ');
	const missing = new Set(missingFunctions.split(' '));
	// Makes sure that the list was split into names. With an empty set, the next check would pass
	// whatever the functions are.
	expect([missing.has('DSUM'), missing.has('SUM')]).toEqual([true, false]);
	expect(functionList.filter(({ signature }) => missing.has(signature.split('(')[0]))).toEqual([]);
});

/**
 * By default A1 has a formula, in quotes because of its comma, and B1 has 1.5. What `shown` gives
 * follows the first language in these tests: "2,67" for German before English, "12/30/2026" for
 * English before German.
 */
function open(languages: string[], file = '"=ROUND(2/3,2)",1.5') {
	const document = new SheetDocument('test', file, () => 1);
	const people = languages.map((language) => {
		const view = document.join({ send() {}, sendBinary() {} }, undefined);
		view.language = language;
		document.noteLanguage(language);
		return {
			view,
			go: (name: string) => view.moveTo(readName(name)!),
			press: (code: number) => send(view, key.write({ type: 'input', char: 0, key: code })),
			type: (text: string) => send(view, textInput.write({ id: '0', text })),
			paste: (text: string) => send(view, pasteHeader.write({ mimetype: 'text/plain' }), text),
		};
	});
	const [sheet] = document.sheets;
	const shown = (name: string) => sheet.writtenAt(readName(name)!);
	const text = (name: string) => sheet.textAt(readName(name)!);
	return { document, people, shown, text };
}

test('each person edits a formula in their language, and it stays what it was', () => {
	const { document, people, shown, text } = open(['de', '']);
	const [german, english] = people;
	const before = document.write();
	expect(german.view.writing.text).toBe('=RUNDEN(2/3;2)');
	german.press(VYXKey.F2);
	german.press(VYXKey.RETURN);
	// Opening a formula and leaving it unchanged must not alter the document, though it was
	// translated there and back.
	expect(document.write()).toBe(before);

	// Return has moved on to the cell below.
	german.go('A1');
	german.press(VYXKey.F2);
	german.type('+0,5');
	expect(german.view.writing.text).toBe('=RUNDEN(2/3;2)+0,5');
	// Also what is stored in the middle of it.
	expect(document.write()).toContain('=ROUND(2/3,2)+0.5');
	// Who writes in the same cell goes on in that text.
	english.press(VYXKey.F2);
	expect(english.view.writing.text).toBe('=RUNDEN(2/3;2)+0,5');
	german.press(VYXKey.RETURN);
	// Still with a decimal comma, because the text that both were writing in is German. It is kept
	// as "+1.5" all the same.
	english.type('+1,5');
	english.press(VYXKey.RETURN);
	english.go('A1');
	expect([text('A1'), english.view.writing.text]).toEqual(Array(2).fill('=ROUND(2/3,2)+0.5+1.5'));
	// 0.67 + 0.5 + 1.5.
	expect(shown('A1')).toBe('2,67');
});

test('pasted numbers are read as the person writes them, but not cells that were copied here', () => {
	const { people, shown, text } = open(['de']);
	const [german] = people;
	german.go('A3');
	german.paste('1,5\t24.12.2026\t=SUMME(1,5;A3)');
	// Tabs part the cells, and each is read by itself. C3 then adds 1.5 and the 1.5 of A3.
	expect(['A3', 'B3', 'C3'].map(text)).toEqual(['1.5', '2026-12-24', '=SUM(1.5,A3)']);
	expect(['A3', 'B3', 'C3'].map(shown)).toEqual(['1,5', '24.12.2026', '3']);
	german.go('B1');
	run(german.view, 'Copy');
	german.go('B4');
	run(german.view, 'Paste');
	expect(text('B4')).toBe('1.5');
});

test.each([
	['en', '5', '0.05', '5%'],
	['en', '5%', '0.05', '5%'],
	['en', '0.5', '0.005', '0.5%'],
	['de', '12,5', '0.125', '12,5%'],
	['en', '=0.05', '=0.05', '=0.05'],
	['en', 'none', 'none', 'none'],
])(
	'who writes in "%s" %s into a cell for percents gets %s there, and finds %s',
	(language, typed, kept, own) => {
		// In this test `kept` is the text that the row expects, not the imported function.
		const { document, people, text } = open([language]);
		const [{ view, go, press, type }] = people;
		go('B1');
		run(view, 'NumberFormatPercent');
		// One letter at a time, as each of them changes what the cell keeps before Return is
		// pressed.
		for (const letter of typed) type(letter);
		// Nothing changes under their fingers.
		expect([view.writing.text, text('B1')]).toEqual([typed, kept]);
		press(VYXKey.RETURN);
		const before = document.write();
		go('B1');
		press(VYXKey.F2);
		expect(view.writing.text).toBe(own);
		// The "5%" that is offered for editing must be read as 0.05 again, and not be divided by a
		// hundred once more.
		press(VYXKey.RETURN);
		expect([text('B1'), document.write()]).toEqual([kept, before]);
	},
);

test('a number that is pasted into a cell for percents stays what it is', () => {
	const { people, shown } = open(['de']);
	const [{ view, go, paste }] = people;
	go('B1');
	run(view, 'NumberFormatPercent');
	paste('0,05');
	// Typing 0.5 here means half a percent, but a pasted 0,05 is the value itself and shows as
	// five percent.
	expect([shown('B1'), view.writing.text]).toEqual(['5\u00a0%', '5%']);
});

test('dates of a file and typed ones are counted with, and show as people there write them', () => {
	const { people, shown, text } = open(['en', 'de'], 'Day\n12/30/2026\n=A2+2\n31/12/2026');
	const [english, german] = people;
	// Two days after December 30 is the first day of the next year. A4 has no month 31 in English,
	// so it stays as the file has it.
	expect(['A2', 'A3', 'A4'].map(shown)).toEqual(['12/30/2026', '1/1/2027', '31/12/2026']);
	german.go('A2');
	expect(german.view.writing.text).toBe('30.12.2026');
	english.go('A4');
	// Nothing changes under the fingers of who writes on behind a date.
	for (const letter of '2026-12-31, noon') english.type(letter);
	expect(english.view.writing.text).toBe('2026-12-31, noon');
	english.press(VYXKey.RETURN);
	// This goes into A5, below the cell that Return has left. The month comes first, so it is kept
	// as January 2, and its zeros vanish only when it is shown.
	for (const letter of '01/02/2027') english.type(letter);
	expect(english.view.writing.text).toBe('01/02/2027');
	english.press(VYXKey.RETURN);
	expect([text('A5'), shown('A5')]).toEqual(['2027-01-02', '1/2/2027']);
});

test.each([
	['en', '="Due "&A1', 'Due 5/17/2026'],
	['en', '=TEXT(A1,"yyyy-mm-dd")', '2026-05-17'],
	['en', '=TEXT(A1,"dd.mm.yyyy")', '17.05.2026'],
	['en', '=SUMIF(A1:A2,">5/16/2026",B1:B2)', '1.5'],
	['en', '=COUNTIF(A1:A2,"5/1/2026")', '1'],
	['en', '="5/17/2026"+1', '5/18/2026'],
	['en', '=YEAR("5/17/2026")&"/"&B1', '2026/1.5'],
	['en', '=("5:30 PM"-"12:15 AM")*24', '17.25'],
	['de', '="Fällig "&A1&": "&B1', 'Fällig 17.05.2026: 1,5'],
	['de', '=SUMIFS(B1:B2,A1:A2,"<=17.05.2026",B1:B2,"<1,6")', '1,5'],
	['de', '="1,5"*2', '3'],
	['de', '=TEXT(B1*1000,"#.##0,00")&" €"', '1.500,00 €'],
	['de', '=TEXT(B1,"0.00")', '1,50'],
	['de', '=TEXT(A1,"TTTT, T. MMMM")', 'Sonntag, 17. Mai'],
	['fr', '=DATEVALUE("17/05/2026")-A1', '0'],
])('in a sheet of "%s" %s shows %s', (language, formula, result) => {
	// A1 and A2 have dates, B1 and B2 have 1.5 and 2, and the formula is in A3, its quotes doubled
	// as such files need it. Only May 17 is after "5/16/2026", so that sum is 1.5. From 12:15 AM
	// to 5:30 PM is 17.5 - 0.25 = 17.25 hours.
	const { shown } = open([language], `2026-05-17,1.5\n2026-05-01,2\n"${formula.replaceAll('"', '""')}"`);
	expect(shown('A3')).toBe(result);
});
