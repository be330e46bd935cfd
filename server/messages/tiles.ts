/** What the view shows, and the pictures it asks for. */

import { excerpt, MessageError } from '../../src/protocol/forms';
import { ping, pong } from '../../src/protocol/session';
import {
	clientVisibleArea,
	clientZoom,
	previewRequest,
	tile,
	tileCombine,
	tileGone,
	toggleTileDumping,
} from '../../src/protocol/tiles';
import type { OpenDocument } from '../OpenDocument';
import { LARGEST_TILE } from '../tiles/pixels';
import type { View } from '../View';
import { ignore, on } from './handler';

/** In twips: larger than at any zoom. Who asked for more would keep everybody waiting. */
const LARGEST_SIDE = 100_000;
/** In pixels. */
const LARGEST_PREVIEW = 4000;

type PreviewRequest = ReturnType<typeof previewRequest.read>;

export const tiles = [
	on(tileCombine, (view, request) => {
		const { width, height, tileposx, tileposy, oldwid, tilewidth, tileheight } = request;
		// Pixel sizes must be whole, while sizes in twips may be fractions. NaN fails too, as its
		// comparisons are false. The three lists must be equally long, because they are paired by
		// index below.
		const isPossible =
			[width, height].every((side) => Number.isInteger(side) && side > 0 && side <= LARGEST_TILE) &&
			[tilewidth, tileheight].every((side) => side > 0 && side <= LARGEST_SIDE) &&
			[tileposy, oldwid].every((list) => list.length === tileposx.length);
		if (!isPossible) throw new MessageError(`Impossible tiles: ${excerpt(tileCombine.write(request))}`);
		if (!view.document.hasPart(request.part)) {
			view.client.send(tileGone.write({ part: request.part }));
			return;
		}
		// One request becomes one per tile: with tileposx 0,3840, tileposy 0,0 and oldwid 7,8 the
		// second tile has x 3840, y 0 and oldwid 8.
		view.tiles.add(
			tileposx.map((x, i) => ({ ...request, tileposx: x, tileposy: tileposy[i], oldwid: oldwid[i] })),
		);
	}),

	on(previewRequest, (view, request) => {
		const { part, id } = request;
		checkPreview(request);
		// The check above throws while the message is still being handled. The drawing isn't
		// awaited, so the handler returns before the picture is there.
		if (view.document.hasPart(part)) void sendPreview(view, request);
		else view.client.send(tileGone.write({ part, id }));
	}),

	on(clientVisibleArea, (view, { x, y, width, height }) => {
		// Kept as edges, not as a size: Page Up and Page Down take the height of the screen from
		// them.
		view.tiles.visible = { left: x, top: y, right: x + width, bottom: y + height };
	}),

	on(clientZoom, (view, { tiletwipwidth, tilepixelwidth }) => {
		const scale = tiletwipwidth / tilepixelwidth;
		// 3840 twips on 256 pixels make 15. Written as a negation so that NaN, from 0 / 0, is
		// refused as well; a division by 0 alone gives Infinity, which is too large.
		if (!(scale > 0 && scale < LARGEST_SIDE)) throw new MessageError(`Impossible zoom: ${scale}`);
		view.twipsPerPixel = scale;
	}),
	ignore('tileprocessed'),
	// Nobody here looks into the files.
	ignore(toggleTileDumping.prefix),
	{
		word: ping,
		handle: ({ client, document }: View) => client.send(pong.write(String(document.tiles.drawn))),
	},
];

/** Ends the request when nobody could want such a picture. */
export function checkPreview(request: PreviewRequest): void {
	const { width, height, tilewidth } = request;
	const isPossible =
		[width, height].every((side) => Number.isInteger(side) && side > 0 && side <= LARGEST_PREVIEW) &&
		tilewidth > 0;
	if (!isPossible) throw new MessageError(`Impossible preview: ${excerpt(previewRequest.write(request))}`);
}

async function sendPreview({ document, client, onDark }: View, request: PreviewRequest): Promise<void> {
	// `onDark` is read from the view when the request comes; a change during the drawing doesn't
	// affect this picture.
	const { line, picture } = await drawPreview(document, request, onDark);
	client.sendBinary(line, picture);
}

/** A picture of a whole part, as lists of slides show it. */
export async function drawPreview(
	{ previews }: OpenDocument,
	request: PreviewRequest,
	onDark: boolean,
): Promise<{ line: string; picture: Buffer }> {
	// The answer repeats the request, but with the `wid` that came with the picture.
	const { wid, picture } = await previews.get({ ...request, onDark });
	return { line: tile.write({ ...request, wid }), picture };
}
