/** Writes a section at one go, a heading with its text, and puts it behind the paragraph with the caret. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { insert } from '../text/editing';
import type { Paragraph } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { type DialogContent, DialogWindow } from './DialogWindow';
import { RichText } from './RichText';

const rows = [
	{ id: 'heading', label: '~Heading:' },
	{ id: 'text', label: '~Text:' },
];

export class InsertSectionDialog extends DialogWindow<TextView> {
	private readonly texts = rows.map(({ id }, top) => {
		const description = {
			type: 'customwidget',
			name: 'editengine',
			id,
			labelledBy: `${id}-label`,
			left: 1,
			top,
		};
		const [previous = 'insert', next = 'cancel'] = [rows[top - 1]?.id, rows[top + 1]?.id];
		return new RichText(this.view, description, this, { previous, next });
	});

	protected override describe(): DialogContent {
		const fields = rows.flatMap(({ id, label }, top): WidgetJSON[] => [
			{
				type: 'fixedtext',
				id: `${id}-label`,
				text: label,
				labelFor: id,
				labelForType: 'customwidget',
				left: 0,
				top,
			},
			this.texts[top].describe(),
		]);
		return {
			type: 'dialog',
			dialogid: 'InsertSectionDialog',
			title: 'Insert Section',
			hasClose: true,
			vertical: true,
			init_focus_id: 'heading',
			responses: [
				{ id: 'insert', response: 1 },
				{ id: 'cancel', response: 0 },
			],
			children: [
				{ type: 'grid', id: 'section', children: fields },
				{
					type: 'buttonbox',
					id: 'answers',
					children: [
						{ type: 'pushbutton', id: 'cancel', text: 'Cancel' },
						{ type: 'pushbutton', id: 'insert', text: '~Insert', has_default: true },
					],
				},
			],
		};
	}

	override onEvent(event: WidgetEvent): void {
		for (const text of this.texts) text.take(event);
		if (event.id === 'insert' && event.cmd === 'click') this.insert();
	}

	override onDocumentChange(): void {
		for (const text of this.texts) text.follow();
	}

	override close(): void {
		for (const text of this.texts) text.release();
		super.close();
	}

	private insert(): void {
		const { view } = this;
		const { paragraph } = view.caret;
		const { style, text } = view.text.paragraphs[paragraph];
		const [headings, texts] = this.texts.map((field) => field.text.paragraphs);
		const section: Paragraph[] = [
			...headings.map(({ runs }): Paragraph => ({ style: 'heading1', runs })),
			...texts,
		];
		view.moveTo({ paragraph, offset: text.length });
		insert(view, [{ style, runs: [] }, ...section], 'section');
		view.history.close();
	}
}
