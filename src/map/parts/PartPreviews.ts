/**
 * `map.previews`: small pictures of slides and pages, for whoever lists them. A few are asked for at a time, so that a long list
 * doesn't hold up the tiles; each comes as "tilepreview", or "tilepreviewgone" when its page isn't there any more.
 */

import { app } from '../../core/app';
import { RequestTracker } from '../../core/RequestTracker';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { CanvasTileLayer } from '../../layer/tile/CanvasTileLayer';
import { previewRequest } from '../../protocol/tiles';
import type { DocumentView } from '../DocumentView';

/** How many pictures the server draws for us at a time, and for how long in ms an answer is waited for. */
const LIMIT = 4;
const LONGEST_WAIT = 10_000;

export interface PreviewOptions {
	/** It is asked for again when what it shows has changed. */
	autoUpdate?: boolean;
	/** False only asks for the size. */
	fetchThumbnail?: boolean;
	/** It is for the presenter's page, and needed whatever the list of slides shows. */
	slideshow?: boolean;
}

interface PreviewState {
	id: string;
	autoUpdate: boolean;
	/** What it shows has changed. */
	invalid: boolean;
	/** It was wanted anew while the last request was still out. */
	askAgain?: boolean;
}

/** Of a whole part, as large as fits into a box of CSS pixels. */
interface PartPreview extends PreviewState {
	index: number;
	maxWidth: number;
	maxHeight: number;
	slideshow?: boolean;
}

/** A rectangle of a part, in twips, and the CSS pixels that it is drawn on. */
interface PreviewArea {
	part: string;
	width: number;
	height: number;
	tilePosX: number;
	tilePosY: number;
	tileWidth: number;
	tileHeight: number;
}

interface CustomPreview extends PreviewState, PreviewArea {
	index: -1;
}

export type Preview = PartPreview | CustomPreview;

export class PartPreviews {
	/** By their ids. */
	private readonly wanted = new Map<string, Preview>();
	/** What each request was for, by the same ids. */
	private readonly sentParts = new Map<string, string>();
	private readonly requests = new RequestTracker({ limit: LIMIT, timeout: LONGEST_WAIT });

	constructor(private readonly map: DocumentView) {
		map.on('tilepreview tilepreviewgone', ({ id }) => this.onAnswer(id), map.signal);
	}

	/** All that somebody has asked for. */
	get all(): Iterable<Preview> {
		return this.wanted.values();
	}

	/**
	 * Asks for a picture of a part and says at once how large it will be, in CSS pixels. The id names it in the
	 * answer; a later call with the same id takes the place of the earlier one.
	 */
	getPreview(
		id: string | number,
		index: number,
		maxWidth: number,
		maxHeight: number,
		{ autoUpdate = false, fetchThumbnail = true, slideshow }: PreviewOptions = {},
	): { width: number; height: number } {
		if (fetchThumbnail) {
			const box = { maxWidth, maxHeight };
			this.request({ id: String(id), index, ...box, autoUpdate, slideshow, invalid: false });
		}
		return fitInto(this.map._docLayer.getPartDimensions(index), maxWidth, maxHeight);
	}

	/** Asks for a picture of a rectangle of a part. The id names it in the answer. */
	getCustomPreview(
		id: string | number,
		part: string,
		width: number,
		height: number,
		tilePosX: number,
		tilePosY: number,
		tileWidth: number,
		tileHeight: number,
		{ autoUpdate = false }: PreviewOptions = {},
	): void {
		const area = { part, width, height, tilePosX, tilePosY, tileWidth, tileHeight };
		this.request({ id: String(id), index: -1, ...area, autoUpdate, invalid: false });
	}

	/** Asks for it, or for it anew. */
	request(preview: Preview): void {
		const { id } = preview;
		this.wanted.set(id, preview);
		if (this.requests.isOut(id)) {
			preview.askAgain = true;
			return;
		}
		// It may have to wait, and then goes out as it is wanted by that time.
		const latest = () => this.wanted.get(id) as Preview;
		this.requests.request(id, () => this.send(latest()), {
			limited: true,
			needed: () => this.map._docLayer?.isPreviewNeeded(latest()),
		});
	}

	/** Whether the picture of the part that is at that index now is on its way, in this size. */
	isUnderWay(id: string | number, maxWidth: number): boolean {
		const preview = this.wanted.get(String(id));
		if (!preview || !('maxWidth' in preview) || !this.requests.isOut(preview.id)) return false;
		const part = this.map._docLayer.getPartFromIndex(preview.index);
		return preview.maxWidth === maxWidth && this.sentParts.get(preview.id) === part;
	}

	private send(preview: Preview): void {
		const area = areaOf(preview, this.map._docLayer);
		this.sentParts.set(preview.id, area.part);
		const toCanvas = (pixels: number) => Math.max(1, Math.round(pixels * app.dpiScale));
		if (preview.index >= 0) this.map.fire('beforerequestpreview', { part: preview.index });
		app.socket.sendMessage(
			previewRequest.write({
				nviewid: 0,
				part: area.part,
				mode: app.activeDocument.activeModes[0],
				width: toCanvas(area.width),
				height: toCanvas(area.height),
				tileposx: area.tilePosX,
				tileposy: area.tilePosY,
				tilewidth: area.tileWidth,
				tileheight: area.tileHeight,
				id: preview.id,
			}),
		);
	}

	/** Lets the next request go out. Who lists the pictures hears of the answer by itself. */
	private onAnswer(id: string): void {
		this.requests.answered(id);
		const preview = this.wanted.get(id);
		if (preview?.askAgain) this.request({ ...preview, askAgain: false });
	}
}

function areaOf(preview: Preview, layer: CanvasTileLayer): PreviewArea {
	if (!('maxWidth' in preview)) return preview;
	const { index, maxWidth, maxHeight } = preview;
	const size = layer.getPartDimensions(index);
	return {
		part: layer.getPartFromIndex(index),
		...fitInto(size, maxWidth, maxHeight),
		tilePosX: 0,
		tilePosY: 0,
		tileWidth: size.x,
		tileHeight: size.y,
	};
}

function fitInto({ x, y }: SimplePoint, maxWidth: number, maxHeight: number) {
	const scale = x && y ? Math.min(maxWidth / x, maxHeight / y) : 0;
	return { width: Math.round(x * scale), height: Math.round(y * scale) };
}
