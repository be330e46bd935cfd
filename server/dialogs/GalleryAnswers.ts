/** Answers what people do in views of pictures: it draws them, and knows what is selected. */

import type { IconViewJSON } from '../../src/protocol/dialogs/iconViews';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { type Page, pictureOf } from './ListAnswers';

/** How far an arrow leads. How many entries stand in a row, only the page knows. */
const steps = new Map<string, number>([
	[String(VYXKey.LEFT), -1],
	[String(VYXKey.RIGHT), 1],
]);

export class GalleryAnswers {
	constructor(
		private readonly views: IconViewJSON[],
		private readonly page: Page,
	) {}

	take({ id, type, cmd, data }: WidgetEvent): void {
		const view = this.views.find((known) => known.id === id);
		if (!view || type !== 'iconview') return;
		const entries = view.entries ?? [];
		if (cmd === 'select')
			this.select(
				view,
				entries.findIndex(({ row }) => String(row) === data),
			);
		const step = cmd === 'keypress' && steps.get(data);
		if (step) {
			const next = entries.findIndex(({ selected }) => selected) + step;
			if (entries[next] && !entries[next].separator) this.select(view, next);
		}
		if (cmd === 'render_entry') {
			const [position] = data.split(';');
			const { text = '', width } = entries[Number(position)] ?? {};
			const image = pictureOf(text, width);
			this.page.order({ control_id: id, action_type: 'entrypicture', position, image });
		}
	}

	private select(view: IconViewJSON, position: number): void {
		view.entries?.forEach((entry, at) => {
			entry.selected = at === position;
		});
		this.page.order({ control_id: view.id!, action_type: 'select', position });
	}
}
