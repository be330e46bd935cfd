/** The page of notes that belongs to a slide: a sheet of paper, with the slide above what its speaker wants to say. */

import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type {
	BackgroundColor,
	ColoredRectangle,
	Mask,
	PagePreview,
	Transform,
} from '../../src/protocol/vectors/primitives';
import { MARGIN, PAGE_HEIGHT, PAGE_WIDTH } from '../layout/pages';
import { drawnText } from '../layout/primitives';
import type { Counters } from '../objects/Counters';
import type { DrawnPage } from '../objects/pages';
import { primitive } from '../objects/primitive';
import { type Paragraph, TextModel } from '../text/TextModel';
import type { WrittenPart } from '../text/TextView';
import type { Slide } from './Slide';
import { SlideLayout } from './SlideLayout';

/**
 * Composes a printable page from three entries: white paper, the slide scaled into a frame, and
 * the notes laid out below it. The text has a version of its own, while the picture goes by that
 * of the slide, so typing notes doesn't mark the picture as changed. After a change to the text,
 * its layout has to be updated and noteText() called before the entries are right again.
 */
export const NOTES_PAGE = { width: PAGE_WIDTH, height: PAGE_HEIGHT };
/**
 * It ends at 1440 + 5346 = 6786, so the text that begins at 7400 stays clear of it.
 */
const PICTURE = { left: 1368, top: 1440, width: 9504, height: 5346 };
const FRAME = '#8A94A3';
const PLACE_OF_TEXT = { left: MARGIN, top: 7400, width: PAGE_WIDTH - 2 * MARGIN, height: 7000 };

export class NotesPage implements WrittenPart, DrawnPage {
	readonly id: string;
	readonly width = NOTES_PAGE.width;
	readonly height = NOTES_PAGE.height;
	readonly text: TextModel;
	readonly layout: SlideLayout;
	/** Of its two objects. */
	readonly ids: { picture: number; text: number };
	private textVersion: number;

	constructor(
		private readonly slide: Slide,
		paragraphs: readonly Paragraph[] = [{ style: 'text', runs: [] }],
		private readonly counters: Counters,
		ids?: { picture: number; text: number },
	) {
		// The same id as the slide: whoever asks for a part tells the two pages apart by the view
		// mode.
		this.id = slide.id;
		this.text = new TextModel(paragraphs);
		// Scale 1 rather than the larger letters that SlideLayout takes by default for slides.
		this.layout = new SlideLayout(this.text.paragraphs, PLACE_OF_TEXT, 'top', 1);
		this.ids = { picture: counters.take(ids?.picture), text: counters.take(ids?.text) };
		this.textVersion = counters.nextVersion();
	}

	get objectId(): number {
		return this.ids.text;
	}

	noteText(): void {
		this.textVersion = this.counters.nextVersion();
	}

	get version(): number {
		// The page is as new as the newer of the two, as it shows both.
		return Math.max(this.textVersion, this.slide.version);
	}

	entries(): ReturnType<DrawnPage['entries']> {
		const { width, height, ids, textVersion, slide, layout } = this;
		const text = drawnText(layout.pages, layout.place);
		// Long notes make the range reach below PLACE_OF_TEXT, and the entry grows with them.
		const { minX: x, minY: y, ...range } = layout.range;
		const textBox = { x, y, width: range.maxX - x, height: range.maxY - y };
		const paper = primitive<BackgroundColor>({ type: 'backgroundColor', color: '#FFFFFF' });
		return [
			{ version: 0, entry: { id: 1, kind: 'page', x: 0, y: 0, width, height, primitives: [paper] } },
			{ version: slide.version, entry: { id: ids.picture, ...pictureOf(slide) } },
			{ version: textVersion, entry: { id: ids.text, ...textBox, primitives: [text] } },
		];
	}
}

/** The slide as it is, in a frame. */
function pictureOf(slide: Slide): Partial<VectorEntry> {
	const { width, height } = slide;
	// The smaller factor lets the whole slide fit. One of 14400 by 10800 gets min(0.66, 0.495) =
	// 0.495, is 7128 wide and begins at 1368 + (9504 - 7128) / 2 = 2556.
	const scale = Math.min(PICTURE.width / width, PICTURE.height / height);
	const left = PICTURE.left + (PICTURE.width - scale * width) / 2;
	const { top } = PICTURE;
	// Not entriesToSend(), which can leave out the master page's content.
	const children = slide.entries().flatMap(({ entry }) => entry.primitives ?? []);
	// In the slide's own units, as the matrix scales it later. What sticks out over the edge of
	// the slide is cut off.
	const clip = `M0 0H${width}V${height}H0Z`;
	const preview = primitive<PagePreview>({
		type: 'pagePreview',
		children: [primitive<Mask>({ type: 'mask', clip, children })],
	});
	const frame = { type: 'lineRectangle', bounds: [0, 0, width, height], color: FRAME };
	const matrix = [scale, 0, 0, scale, left, top];
	const picture = { type: 'transform', matrix, children: [preview, primitive<ColoredRectangle>(frame)] };
	return {
		x: left,
		y: top,
		width: width * scale,
		height: height * scale,
		primitives: [primitive<Transform>(picture)],
	};
}
