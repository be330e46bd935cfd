/** Answers what people enter in fields: it takes their numbers, and draws the entries of their lists. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { type Page, pictureOf } from './ListAnswers';

/**
 * Finds the widget that an event names, anywhere in the tree, and answers for two kinds. A number
 * field stores its new value in the widget itself and is sent again; a combo box gets a picture of
 * the one entry it asks for.
 */
export class FieldAnswers {
	constructor(
		private readonly widgets: WidgetJSON[],
		private readonly page: Page,
	) {}

	take({ id, type, cmd, data }: WidgetEvent): void {
		const field = find(this.widgets, id);
		if (!field) return;
		if (type === 'spinfield' && cmd === 'change') {
			// What remains without digits, points and minus signs is the unit: "12.5 cm" leaves "
			// cm", and a new 13 becomes "13 cm".
			const unit = String(field.text ?? '').replace(/[\d.-]/g, '');
			if (field.text !== undefined) field.text = `${data}${unit}`;
			field.value = data;
			this.page.update(field);
		} else if (type === 'combobox' && cmd === 'render_entry') {
			const [position] = data.split(';');
			const image = pictureOf(String(field.entries?.[Number(position)]));
			this.page.order({ control_id: id, action_type: 'entrypicture', position, image });
		}
	}
}

/**
 * Goes depth first, and the first widget with the id wins. Widgets without children end the search
 * on their branch.
 */
function find(widgets: WidgetJSON[] = [], id: string): WidgetJSON | undefined {
	for (const widget of widgets) {
		const found = widget.id === id ? widget : find(widget.children, id);
		if (found) return found;
	}
	return undefined;
}
