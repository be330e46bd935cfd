/** From slide to slide, for who reads. */

import { type ActionRow, inDocuments } from '../../../app/actionTable';
import { app } from '../../../core/app';
import type { Direction } from '../../../map/view/parts';

export const slideActions: ActionRow[] = inDocuments(
	['presentation', 'drawing'],
	[
		['previouspart', () => goOn('prev')],
		['nextpart', () => goOn('next')],
		['firstpart', () => scrollTo(0)],
		['lastpart', () => scrollTo(app.map.getNumberOfParts() - 1)],
	],
);

/** Within one slide there is nothing to scroll to. */
function goOn(direction: Direction): void {
	if (app.file.fileBasedView) scrollTo(app.map.getCurrentPartNumber() + (direction === 'next' ? 1 : -1));
	else app.map.setPart(direction);
}

function scrollTo(part: number): void {
	app.map._docLayer._preview?._scrollViewToPartPosition(part);
}
