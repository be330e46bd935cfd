/** Asks for the person's name before the document opens: "samples/welcome.txt?question=name". */

import { Button, Field, Label } from './controls';
import { FormWindow } from './FormWindow';
import type { PaintedWindows } from './PaintedWindows';

/**
 * Puts a label, a field and a default button into a form, and answers with the trimmed text of the
 * field once the window is closed.
 */
export class NameQuestion extends FormWindow {
	private readonly name = new Field([16, 48, 288, 30], 'Name');

	/**
	 * Has to stand below the field's declaration: initialisers run in order, and this array takes
	 * the Field object itself.
	 */
	protected override readonly controls = [
		new Label([16, 12, 288, 30], 'What shall others in the document call you?'),
		this.name,
		new Button([224, 96, 80, 32], 'OK', () => this.finish(), true),
	];

	constructor(
		windows: PaintedWindows,
		private readonly answer: (name: string) => void,
	) {
		super(windows, { title: 'Your Name', width: 320, height: 144 });
	}

	private finish(): void {
		const name = this.name.text.trim();
		// Blanks alone count as no name: the window stays open and nothing is answered.
		if (!name) return;
		this.close();
		this.answer(name);
	}
}
