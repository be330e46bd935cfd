/**
 * What the bar above the document leaves to the server: the gallery with the styles of paragraphs, which this fills, and
 * the boxes for the font.
 */

import type { IconViewJSON } from '../../src/protocol/dialogs/iconViews';
import { type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { drawText } from '../layout/drawnText';
import { setFontName, setFontSize } from '../text/looks/letterFormats';
import { allStyles, type ParagraphStyle, paragraphStyles } from '../text/looks/paragraphStyles';
import { Mark } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { formatParagraphs } from '../text/writing/editing';
import { Translator } from '../translation/Translator';
import { DialogWindow } from './DialogWindow';

/**
 * Looked up by the id of the widget. An id that isn't here gives nothing, and the optional calls
 * then do nothing.
 */
const fontBoxes = new Map([
	['fontnamecombobox', setFontName],
	['fontsizecombobox', setFontSize],
]);

const VIEW = 'stylesview';
/** Pixels. */
const [WIDTH, HEIGHT] = [80, 26];

/** Of the letters, in pixels, and their marks. */
export const styleLooks: Record<ParagraphStyle, [size: number, marks: number]> = {
	text: [14, 0],
	title: [21, Mark.bold],
	subtitle: [18, 0],
	heading1: [17, Mark.bold],
	heading2: [16, Mark.bold],
	heading3: [15, Mark.bold],
	heading4: [14, Mark.bold | Mark.italic],
	quotation: [14, Mark.italic],
	preformatted: [13, 0],
};

/**
 * Pictures are made only for entries the page asks for, and remembered so that a new theme can
 * replace them. The caret's style is followed by comparing it with the one last shown. Fonts and
 * styles are applied to the text that is being written in, which may be one in a window.
 */
export class StylesGallery extends DialogWindow<TextView> {
	override readonly id = WindowId.Notebookbar;
	protected override readonly jsontype = 'notebookbar';
	/** That of the first paragraph that is selected, as the page shows it. */
	private shown?: ParagraphStyle;
	/**
	 * The row as the page sent it. Activating or pressing a key applies this one, so the select
	 * event has to come first.
	 */
	private selected = '';
	/** The entries of which the page has pictures. */
	private readonly drawn = new Set<number>();

	protected override describe(): IconViewJSON {
		return {
			type: 'iconview',
			id: VIEW,
			singleclickactivate: true,
			entries: allStyles.map((style, row) => ({
				row,
				text: paragraphStyles[style].name,
				selected: style === this.shown,
				ondemand: true,
				width: WIDTH,
				height: HEIGHT,
			})),
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const setFont = fontBoxes.get(id);
		// A selection comes with its row in front: '3;Abc' gives 'Abc'. Without a semicolon
		// indexOf is -1, and the slice takes the whole.
		if (cmd === 'selected') setFont?.(this.written, data.slice(data.indexOf(';') + 1));
		if (cmd === 'change') setFont?.(this.written, data);
		if (id !== VIEW) return;
		if (cmd === 'select') this.selected = data;
		if (cmd === 'render_entry') this.sendPicture(Number.parseInt(data, 10));
		// For a key press the data is the number of the key and not a row.
		const isKey = cmd === 'keypress' && [VYXKey.RETURN, VYXKey.SPACE].includes(Number(data));
		const chosen = allStyles[Number(this.selected)];
		if (chosen && (cmd === 'activate' || isKey)) formatParagraphs(this.written, { style: chosen });
	}

	/**
	 * Answers a request for one entry. A position without a style, also one that is no number, is
	 * passed over.
	 */
	private sendPicture(position: number): void {
		const style = allStyles[position];
		if (!style) return;
		// Noted even where no picture comes of it, so a new theme tries again.
		this.drawn.add(position);
		const [size, marks] = styleLooks[style];
		const { name } = paragraphStyles[style];
		const { language, onDarkPage } = this.view;
		// The page can't translate letters within a picture, so the name is translated before it
		// is drawn. It stays as it is where there is no translation.
		const text = Translator.for(language)?.say(name) ?? name;
		const image = drawText(text, { width: WIDTH, height: HEIGHT, size, marks, onDarkPage });
		if (image) this.order({ control_id: VIEW, action_type: 'entrypicture', position, image });
	}

	override onThemeChange(): void {
		// sendPicture() adds the position to this same set. It is already in there, so the loop
		// doesn't grow and comes to an end.
		for (const position of this.drawn) this.sendPicture(position);
	}

	/** The document, or the text in a window. */
	private get written(): TextView {
		// Asked anew each time, because a window for text can open or close while the gallery
		// stays.
		return this.view.windowText ?? this.view;
	}

	override onDocumentChange(): void {
		const { text, selection } = this.written;
		const { style } = text.paragraphs[selection.from.paragraph];
		if (style === this.shown) return;
		// The first time the page gets the whole gallery with its selection. Later an order moves
		// the selection, and the pictures needn't be asked for again.
		const isFirst = this.shown === undefined;
		this.shown = style;
		if (isFirst) this.update(this.describe());
		else this.order({ control_id: VIEW, action_type: 'select', position: allStyles.indexOf(style) });
	}
}
