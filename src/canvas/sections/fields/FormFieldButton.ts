/** The button of a form field in the text that has a list of entries. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { type FormFieldDescription, formFieldEvent } from '../../../protocol/fields';
import { readRectangle } from '../../../protocol/rectangles';
import { CSections } from '../../CSections';
import { ChoiceButton } from './ChoiceButton';

/** CSS pixels. */
const WIDTH = 22;

export class FormFieldButton extends ChoiceButton {
	constructor(private readonly field: FormFieldDescription) {
		// When no rectangle can be read, zeros stand in: the button then lies at the origin and
		// has no height.
		const [x, y, width, height] = readRectangle(field.rectangle ?? '') ?? [0, 0, 0, 0];
		// The button starts where the field ends: a field at x 100 with a width of 50 puts it at
		// 150. Its width is fixed, while its height follows the field.
		super(CSections.FormFieldButton.name, WIDTH, height, new SimplePoint(x + width, y));
	}

	protected override entries(): readonly string[] {
		return this.field.items ?? [];
	}

	protected override chosen(): number {
		return this.field.selected ?? 0;
	}

	/**
	 * The index within `items` is sent as text, so the order of the entries must stay that of the
	 * engine.
	 */
	protected override choose(entry: number): void {
		app.socket.sendMessage(formFieldEvent.write({ type: 'drop-down', selected: String(entry) }));
	}
}
