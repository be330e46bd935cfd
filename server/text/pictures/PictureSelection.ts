/**
 * A picture that is selected by itself in a text on pages. It is selected text, so that it is removed, cut and copied as
 * letters are. Beside that its person gets handles around it instead of the caret, as around an object on a slide.
 */

import { createCanvas } from '@napi-rs/canvas';
import { a11ySelectionChanged } from '../../../src/protocol/accessibility';
import { graphicSelection } from '../../../src/protocol/objects/selection';
import { EMPTY, type RawRectangle } from '../../../src/protocol/rectangles';
import type { PageLayout } from '../../layout/PageLayout';
import type { PlacedPicture } from '../../layout/placedPictures';
import { scalingHandles } from '../../objects/scalingHandles';
import { MOST_PIXELS, sendPicture } from '../../objects/sendPicture';
import { Translator } from '../../translation/Translator';
import { fieldAt } from '../fields/fields';
import { comparePositions, type Position, type Range, rangeIn } from '../TextModel';
import type { TextView } from '../TextView';
import { pictureOf } from './pictures';

/** A picture is a character of two units. */
const LENGTH = 2;

let latestId = 0;

export class PictureSelection {
	/** By which the client tells it from a copy of the same picture; 0 while none is selected. */
	private id = 0;
	/** The last one that a screen reader has heard of. */
	private readOut = 0;
	/** Where the mouse has taken hold of it. */
	carriedFrom?: { x: number; y: number };
	/** It stays with the picture while others write. */
	private readonly at: Position = { paragraph: 0, offset: 0 };

	constructor(
		readonly view: TextView,
		readonly layout: PageLayout,
	) {
		view.text.followers.add(this.at);
	}

	/** Where it lies, if a picture is all that is selected. */
	get picture(): PlacedPicture | undefined {
		const { from, to } = this.view.selection;
		const isOneLetter = from.paragraph === to.paragraph && to.offset - from.offset === LENGTH;
		return isOneLetter ? this.pictureAt(from) : undefined;
	}

	private pictureAt(place: Position): PlacedPicture | undefined {
		const { view, layout } = this;
		const { text: letters } = view.text.paragraphs[place.paragraph];
		const isPicture = pictureOf(letters.slice(place.offset, place.offset + LENGTH)) !== undefined;
		return isPicture ? layout.pictureAt(place) : undefined;
	}

	/** The picture under a point. Those in fields are there to be changed for others. */
	under(x: number, y: number): Range | undefined {
		const { view, layout } = this;
		const { paragraph, offset } = layout.positionAt(x, y);
		const place = [offset, offset - LENGTH]
			.map((offset): Position => ({ paragraph, offset }))
			.find((place) => {
				const picture = place.offset >= 0 && this.pictureAt(place);
				return picture && contains(picture, x, y);
			});
		return place && !fieldAt(view.text, place)?.isPicture
			? rangeIn(paragraph, place.offset, LENGTH)
			: undefined;
	}

	/** The caret is back, behind it. */
	letGo(): void {
		if (!this.picture) return;
		this.view.moveTo(this.view.selection.to);
		this.view.isWriting = true;
	}

	/** Also where nothing has changed: clients wait for an answer to each drag. */
	reportAgain(): void {
		this.view.told.objects = undefined;
	}

	/** Called before anything else is told of the selection. */
	follow(): void {
		const { view, picture, at } = this;
		const { from } = view.selection;
		view.isWriting = !picture;
		if (!picture) {
			this.id = 0;
			// The client takes an object for something that can't be copied as text, until it hears of selected text.
			if (this.tell()) view.told.state = view.told.selection = undefined;
		} else if (!this.id || comparePositions(from, at) !== 0) {
			this.id = ++latestId;
			Object.assign(at, from);
		}
	}

	/** Gives whether there was anything to tell. */
	tell(): boolean {
		const { view, picture } = this;
		const { told, client } = view;
		const report = graphicSelection.write(picture ? this.describe(picture) : { state: 'none' });
		const state = picture ? report : EMPTY;
		if (told.objects === state) return false;
		told.objects = state;
		client.send(report);
		if (view.isReadOut && this.readOut !== this.id) {
			const name = Translator.say(view.language, 'Picture');
			client.send(a11ySelectionChanged.write({ cell: 0, action: picture ? 'create' : 'delete', name }));
		}
		this.readOut = this.id;
		return true;
	}

	private describe({ x, y, width, height }: PlacedPicture) {
		const { id } = this;
		const handles = Array.from(scalingHandles, ([kind, [across, down]], id) => {
			const point = { x: Math.round(x + across * width), y: Math.round(y + down * height) };
			return [kind, [{ id, kind, point }]];
		});
		const rectangle = [x, y, width, height].map(Math.round) as RawRectangle;
		const kinds = { rectangle: Object.fromEntries(handles) };
		const info = { id, uniqueIds: [id], isRotatable: false, handles: { kinds } };
		return { state: 'selected', rectangle, info } as const;
	}

	/** What the client shows while it is dragged. */
	sendContent(): void {
		const { picture, view } = this;
		const { text, selection, twipsPerPixel, client } = view;
		const { image } =
			pictureOf(
				text.paragraphs[selection.from.paragraph].text.slice(selection.from.offset, selection.to.offset),
			) ?? {};
		if (!picture || !image) return;
		const { x, y, width, height } = picture;
		const pixelsPerTwip = Math.min(1 / twipsPerPixel, MOST_PIXELS / Math.max(width, height));
		const [across, down] = [width, height].map((twips) => Math.max(1, Math.ceil(twips * pixelsPerTwip)));
		const canvas = createCanvas(across, down);
		canvas.getContext('2d').drawImage(image, 0, 0, across, down);
		sendPicture(client, canvas, [x, y, width, height]);
	}

	leave(): void {
		this.view.text.followers.delete(this.at);
	}
}

const contains = ({ x: left, y: top, width, height }: PlacedPicture, x: number, y: number) =>
	x >= left && x < left + width && y >= top && y < top + height;
