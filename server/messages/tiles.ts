/** What the view shows, and the pictures it asks for. */

import { excerpt, MessageError } from '../../src/protocol/forms';
import { clientVisibleArea, tileCombine } from '../../src/protocol/tiles';
import { LARGEST_TILE } from '../tiles/pixels';
import { ignore, on } from './handler';

export const tiles = [
	on(tileCombine, (view, request) => {
		const { part, mode, width, height, tileposx, tileposy, oldwid, tilewidth, tileheight } = request;
		const sides = [width, height].every((side) => Number.isInteger(side) && side > 0 && side <= LARGEST_TILE);
		const places = tileposx.length === tileposy.length && tileposx.length === oldwid.length;
		if (!sides || !places || !(tilewidth > 0) || !(tileheight > 0)) {
			throw new MessageError(`Impossible tiles: ${excerpt(tileCombine.write(request))}`);
		}
		view.tiles.add(
			tileposx.map((x, i) => ({
				part,
				mode,
				place: { x, y: tileposy[i], width, height, tileWidth: tilewidth, tileHeight: tileheight },
				held: oldwid[i],
			})),
		);
	}),

	on(clientVisibleArea, (view, { y, height }) => {
		view.tiles.visible = { top: y, bottom: y + height };
	}),

	ignore('clientzoom'),
	ignore('tileprocessed'),
];
