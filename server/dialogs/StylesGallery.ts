/** The styles of paragraphs as pictures, in the bar above the document. The client has the bar; this fills its gallery. */

import type { IconViewJSON } from '../../src/protocol/dialogs/iconViews';
import { type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { formatParagraphs } from '../text/editing';
import type { ParagraphStyle } from '../text/paragraphStyles';
import type { TextView } from '../text/TextView';
import { DialogWindow } from './DialogWindow';
import { pictureOf } from './ListAnswers';

const styles: { style: ParagraphStyle; text: string; font: string }[] = [
	{ style: 'text', text: 'Text', font: '13px serif' },
	{ style: 'heading1', text: 'Heading 1', font: 'bold 14px serif' },
	{ style: 'title', text: 'Title', font: 'bold 20px serif' },
];

const WIDTH = 72;

export class StylesGallery extends DialogWindow<TextView> {
	override readonly id = WindowId.Notebookbar;
	protected override readonly jsontype = 'notebookbar';
	/** That of the paragraph with the caret, as the page shows it. */
	private shown?: ParagraphStyle;
	private selected = '';

	protected override describe(): IconViewJSON {
		return {
			type: 'iconview',
			id: 'stylesview',
			aria: { label: 'Styles' },
			singleclickactivate: true,
			entries: styles.map(({ style, text, font }, row) => ({
				row,
				text,
				selected: style === this.shown,
				image: pictureOf(text, WIDTH, font),
				width: WIDTH,
				height: 22,
			})),
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id !== 'stylesview') return;
		if (cmd === 'select') this.selected = data;
		const isKey = cmd === 'keypress' && [VYXKey.RETURN, VYXKey.SPACE].includes(Number(data));
		const chosen = styles[Number(this.selected)];
		if (chosen && (cmd === 'activate' || isKey)) formatParagraphs(this.view, { style: chosen.style });
	}

	override onDocumentChange(): void {
		const { text, caret } = this.view;
		const { style } = text.paragraphs[caret.paragraph];
		if (style === this.shown) return;
		this.shown = style;
		this.update(this.describe());
	}
}
