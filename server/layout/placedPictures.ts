/** Where the pictures of a text stand on its pages. */

import { pictureOf } from '../text/pictures/pictures';
import { bottomOf } from './changedArea';
import { baselineOf, type Line, lettersOf, roomForPicture, type Size, sizeOnPage } from './lines';

export interface PlacedPicture extends Size {
	x: number;
	y: number;
	/** The largest size that it has room for. */
	most: Size;
}

/** The one at an offset. Nothing where none shows. */
export function pictureIn(line: Line, offset: number): PlacedPicture | undefined {
	const { letters, room } = line;
	for (const { character, marks, offset: at, left, right } of lettersOf(line)) {
		const picture = at === offset && right > left && pictureOf(character);
		if (!picture) continue;
		const size = sizeOnPage(picture, marks, room);
		const ground = bottomOf(line) - letters.lineHeight + baselineOf(letters);
		return { x: left, y: ground - size.height, ...size, most: roomForPicture(room) };
	}
	return undefined;
}
