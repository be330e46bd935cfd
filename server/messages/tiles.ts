/** What the view shows, and the pictures it asks for. */

import { excerpt, MessageError } from '../../src/protocol/forms';
import { clientVisibleArea, tileCombine } from '../../src/protocol/tiles';
import { LARGEST_TILE } from '../tiles/pixels';
import { ignore, on } from './handler';

/** In twips: larger than at any zoom. Who asked for more would keep everybody waiting. */
const LARGEST_SIDE = 100_000;

export const tiles = [
	on(tileCombine, (view, request) => {
		const { width, height, tileposx, tileposy, oldwid, tilewidth, tileheight } = request;
		const isPossible =
			[width, height].every((side) => Number.isInteger(side) && side > 0 && side <= LARGEST_TILE) &&
			[tilewidth, tileheight].every((side) => side > 0 && side <= LARGEST_SIDE) &&
			[tileposy, oldwid].every((list) => list.length === tileposx.length);
		if (!isPossible) throw new MessageError(`Impossible tiles: ${excerpt(tileCombine.write(request))}`);
		view.tiles.add(
			tileposx.map((x, i) => ({ ...request, tileposx: x, tileposy: tileposy[i], oldwid: oldwid[i] })),
		);
	}),

	on(clientVisibleArea, (view, { y, height }) => {
		view.tiles.visible = { top: y, bottom: y + height };
	}),

	ignore('clientzoom'),
	ignore('tileprocessed'),
];
