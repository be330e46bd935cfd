/** Writes a text at the caret, with a look that is chosen from a list. Characters that no key has come from a table. */

import { readPlain } from '../../text/copying/html';
import { Mark } from '../../text/TextModel';
import type { TextView } from '../../text/TextView';
import { insert } from '../../text/writing/editing';
import { Button, Choice, Field, Label } from './controls';
import { FormWindow } from './FormWindow';
import { SymbolsWindow } from './SymbolsWindow';

/**
 * Collects a text and a look in a small form and inserts them at the caret on OK. The index chosen
 * in the list of looks picks the marks from this array, so both must keep the same order: entry 2,
 * "Italic", gives Mark.italic. Symbols from the second window go into the same text field, and
 * nothing reaches the document before OK.
 */
const looks = [0, Mark.bold, Mark.italic, Mark.underline];

export class InsertTextWindow extends FormWindow {
	private readonly text = new Field([84, 16, 260, 30], 'Text');
	/**
	 * The type is written out because the initializer refers to the field itself. The function
	 * reads it only when called, after it has been set.
	 */
	private readonly look: Choice = new Choice(
		[84, 60, 140, 30],
		'Look',
		['Plain', 'Bold', 'Italic', 'Underlined'],
		0,
		() => this.openList(this.look),
	);

	protected override readonly controls = [
		new Label([16, 16, 60, 30], 'Text'),
		this.text,
		new Label([16, 60, 60, 30], 'Look'),
		this.look,
		new Button([16, 112, 100, 32], 'Symbols…', () => this.openSymbols()),
		new Button([172, 112, 80, 32], 'Cancel', () => this.close()),
		new Button([264, 112, 80, 32], 'OK', () => this.finish(), true),
	];

	constructor(private readonly view: TextView) {
		// Half a line below the caret's line: with the caret at 100 and a height of 20, the window
		// starts at 130.
		const [x, y, , height] = view.layout.caretAt(view.caret);
		super(view.windows, { title: 'Insert Text', width: 360, height: 160, position: [x, y + height * 1.5] });
	}

	private openSymbols(): void {
		new SymbolsWindow(this.windows, (symbol) => {
			// This doesn't go through `change`, so the window has to be told to paint itself.
			this.text.onText(symbol);
			this.invalidate();
		}).open();
	}

	private finish(): void {
		this.close();
		const marks = looks[this.look.chosen];
		const paragraphs = readPlain(this.text.text);
		// The runs of all paragraphs are joined into a single one, so line breaks don't split the
		// paragraph at the caret.
		const runs = paragraphs.flatMap((paragraph) => paragraph.runs.map(({ text }) => ({ text, marks })));
		if (!runs.length) return;
		this.view.history.close();
		insert(this.view, [{ style: 'text', runs }], 'text from a dialog');
		this.view.history.close();
	}
}
