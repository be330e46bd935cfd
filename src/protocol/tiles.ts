/** Tiles: what the view shows, the pictures it asks for, and what went out of date. */

import { sentAs } from './delivery';
import {
	excerpt,
	MessageError,
	type MessageForm,
	number,
	numbers,
	optional,
	payloadOf,
	readTokens,
	type TokenFields,
	textForm,
	tokenForm,
	version,
	versions,
	word,
} from './forms';

/** → The size of a tile at the view's zoom. */
export const clientZoom = sentAs(
	'request',
	tokenForm('clientzoom', {
		tilepixelwidth: number,
		tilepixelheight: number,
		tiletwipwidth: number,
		tiletwipheight: number,
		dpiscale: number,
		zoompercent: number,
	}),
);

/** → The part of the document in sight, in whole twips. */
export const clientVisibleArea = sentAs(
	'request',
	tokenForm('clientvisiblearea', {
		x: number,
		y: number,
		width: number,
		height: number,
	}),
);

/** → Asks for tiles of one part and size; the three lists run side by side. */
export const tileCombine = sentAs(
	'request',
	tokenForm('tilecombine', {
		nviewid: number,
		part: word,
		mode: optional(number),
		width: number,
		height: number,
		tileposx: numbers,
		tileposy: numbers,
		/** The `wid` of what the client holds of each tile, 0 for nothing. */
		oldwid: versions,
		tilewidth: number,
		tileheight: number,
	}),
);

/** `width` and `height` are pixels; what begins with "tile" is twips. */
const tilePlace = {
	nviewid: number,
	part: word,
	mode: optional(number),
	width: number,
	height: number,
	tileposx: number,
	tileposy: number,
	tilewidth: number,
	tileheight: number,
};

const tileFields = {
	...tilePlace,
	wid: version,
	/** Names the request, where a preview answers it. */
	id: optional(word),
};

export type TileFields = TokenFields<typeof tileFields>;

/**
 * ← A whole tile. The line is followed by a line feed and the compressed keyframe, or stands alone
 * when nothing changed since the `oldwid` of the request.
 */
export const tile = tokenForm('tile:', tileFields);

/** → Asks for a picture of a whole part, as lists of slides show it. ← A `tile` with the same `id` and a PNG. */
export const previewRequest = sentAs('request', tokenForm('tile', { ...tilePlace, id: word }));

/** ← The part of a tile or a preview is gone. */
export const tileGone = tokenForm('tilegone:', { part: word, id: optional(word) });

/** ← The changes of a tile since the `oldwid` of the request. */
export const delta = tokenForm('delta:', tileFields);

/** → The tile messages that have been handled. */
export const tileProcessed = sentAs('request', tokenForm('tileprocessed', { wids: versions }));

/** The side of an invalidation that means the whole part. */
export const WHOLE_PART = Number.MAX_SAFE_INTEGER;

export interface TileInvalidation {
	/** "-1" for every part; absent where the line leaves it to the receiver. */
	part?: string;
	mode?: number;
	x: number;
	y: number;
	width: number;
	height: number;
	/** Tiles that are older than this are out of date. */
	wid?: number;
}

/** ← A rectangle of the document, or all of it, has changed. */
export const invalidateTiles: MessageForm<TileInvalidation> = {
	prefix: 'invalidatetiles:',

	write({ part, mode, x, y, width, height, wid }) {
		const version = wid === undefined ? '' : ` wid=${wid}`;
		if (width === WHOLE_PART) return `invalidatetiles: EMPTY, ${part ?? -1}, ${mode ?? 0}${version}`;
		return `invalidatetiles: part=${part ?? -1} mode=${mode ?? 0} x=${x} y=${y} width=${width} height=${height}${version}`;
	},

	read(line) {
		const payload = payloadOf(line, 'invalidatetiles:');
		const tokens = readTokens(payload);
		const wid = tokens.has('wid') ? version.read(tokens.get('wid') as string) : undefined;
		if (payload.startsWith('EMPTY')) {
			const [, part, mode] = payload.replace(/\bwid=\S*/, '').split(',');
			return {
				part: part?.trim() || undefined,
				mode: mode?.trim() ? number.read(mode.trim()) : undefined,
				x: 0,
				y: 0,
				width: WHOLE_PART,
				height: WHOLE_PART,
				wid,
			};
		}
		const sides = tokens.has('x')
			? ['x', 'y', 'width', 'height'].map((name) => tokens.get(name) ?? '')
			: // Older servers send the four numbers alone.
				(payload.replace(/\bwid=\S*/, '').match(/-?\d+/g) ?? []).slice(0, 4);
		const [x, y, width, height] = sides.map(number.read);
		if (x === undefined || y === undefined || width === undefined || height === undefined) {
			throw new MessageError(`Unusable invalidation: ${excerpt(line)}`);
		}
		return {
			part: tokens.get('part'),
			mode: tokens.has('mode') ? number.read(tokens.get('mode') as string) : undefined,
			x,
			y,
			width,
			height,
			wid,
		};
	},
};

/** → "true" has the server write each tile that it draws to a file, "false" ends that. */
export const toggleTileDumping = sentAs('request', textForm('toggletiledumping'));
