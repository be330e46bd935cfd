/** Writes a section at one go, a heading with its text, and puts it behind the paragraph with the caret. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { Paragraph } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { tableAt } from '../text/tables/tables';
import { insert } from '../text/writing/editing';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';
import { RichText } from './RichText';

/**
 * The order counts three times: for the rows of the grid, for the neighbours of each field, and in
 * `insert`, which takes the heading first and the text second.
 */
const rows = [
	{ id: 'heading', label: '~Heading:' },
	{ id: 'text', label: '~Text:' },
];

export class InsertSectionDialog extends DialogWindow<TextView> {
	/**
	 * The fields are made once and live as long as the dialog, which passes events and document
	 * changes on to them and releases them when it closes.
	 */
	private readonly texts = rows.map(({ id }, top) => {
		const description = {
			type: 'customwidget',
			name: 'editengine',
			id,
			labelledBy: `${id}-label`,
			left: 1,
			top,
		};
		// Beyond either end the buttons take over: the heading lies between `insert` and `text`,
		// the text between `heading` and `cancel`.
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
			...dialogWith(
				[cancel, { ...ok, id: 'insert', text: '~Insert' }],
				'InsertSectionDialog',
				'Insert Section',
				[{ type: 'grid', id: 'section', children: fields }],
			),
			init_focus_id: 'heading',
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
		// With the caret in a table, the section goes behind the table's last paragraph, not into
		// the cell.
		const paragraph = tableAt(view)?.last ?? view.caret.paragraph;
		const { style, text } = view.text.paragraphs[paragraph];
		const [headings, texts] = this.texts.map((field) => field.text.paragraphs);
		// Heading lines keep their runs but lose their own style; lines of the text keep both.
		// Several lines in the heading field become several headings.
		const section: Paragraph[] = [
			...headings.map(({ runs }): Paragraph => ({ style: 'heading1', runs })),
			...texts,
		];
		view.moveTo({ paragraph, offset: text.length });
		// The empty paragraph in front carries the style of the one at the caret and stands for
		// its end, so that the heading starts a paragraph of its own. One heading and two lines of
		// text are thus passed as four paragraphs.
		insert(view, [{ style, runs: [] }, ...section], 'section');
		view.history.close();
	}
}
