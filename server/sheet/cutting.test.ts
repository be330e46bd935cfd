/** What Cut, Copy and Paste do with cells, for one person and for two. */

import { beforeEach, expect, test } from 'vitest';
import { key, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { readReference } from './formulas';
import { SheetDocument } from './SheetDocument';
import type { SheetView } from './SheetView';
import { run, send } from './sentMessages';

let document: SheetDocument;
let ada: SheetView;

function open(file: string): void {
	document = new SheetDocument('test', file, () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, 'Ada');
}

// Each test starts from a new document, with numbers in column B and a formula in A3 that names
// one of them.
beforeEach(() => open('# One\nTar,1\nTea,2\n=B1*2,3\n# Two\nx\n'));

/** Selects cells by their name, perhaps on another sheet. */
function go(view: SheetView, name: string): void {
	const { sheet, range } = readReference(name)!;
	// A name without a sheet leaves the view on the sheet it shows, whereas textAt looks on One.
	if (sheet) view.show(document.sheets.indexOf(document.sheetNamed(sheet)!));
	view.select(range);
}

const textAt = (name: string) => {
	const { sheet = 'One', range } = readReference(name)!;
	return document.sheetNamed(sheet)!.textAt(range.first);
};

// The number is typed with a decimal comma while the language is German, and the file's form with
// a point is expected after pasting.
test('letters that were copied out of a cell are read as they stand there', () => {
	ada.language = 'de';
	const copyLetters = (name: string) => {
		go(ada, name);
		// The cell must be open with its letters selected, so that Copy takes these and not the
		// cell.
		for (const code of [VYXKey.F2, VYXKey.A | VYXModifier.CTRL]) {
			send(ada, key.write({ type: 'input', char: 0, key: code }));
		}
		run(ada, 'Copy', 'AcceptFormula');
	};
	go(ada, 'C1');
	send(ada, textInput.write({ id: '0', text: '1,5' }));
	copyLetters('C1');
	go(ada, 'C2');
	run(ada, 'Paste');
	copyLetters('A3');
	go(ada, 'C3');
	run(ada, 'Paste');
	// The formula still names B1 although it went from A3 to C3, as letters carry no place they
	// came from.
	expect([textAt('C2'), textAt('C3')]).toEqual(['1.5', '=B1*2']);
});
