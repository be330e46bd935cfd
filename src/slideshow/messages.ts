/** What the server says to shows. */

import { on } from '../app/connection/messageTable';
import { app } from '../core/app';
import { MessageError } from '../protocol/forms';
import { slideShowFollow } from '../protocol/slides/following';
import {
	type PresentationInfo,
	presentationInfo,
	slideLayer,
	slideRenderingComplete,
} from '../protocol/slides/show';

/** Pictures are decoded side by side, and told in the order in which they came. */
let lastTold: Promise<void> = Promise.resolve();

/**
 * Puts `tell` at the end of a chain of promises: it runs once all earlier ones have been told and
 * its own decoding is done.
 */
function inTurn<Decoded>(decoding: Promise<Decoded> | undefined, tell: (decoded?: Decoded) => void): void {
	const told = lastTold;
	// Caught here at once, since a decoding may fail while earlier ones are still awaited, and
	// that would be an unhandled rejection. The layer is then told without a picture.
	const decoded = decoding?.catch((error) => {
		app.console.error('Skipped a picture of a slide:', error);
		return undefined;
	});
	// Without this catch, one listener that throws would leave the chain rejected, and nothing
	// after it would be told.
	lastTold = told.then(async () => tell(await decoded)).catch(app.console.error);
}

async function decode(png: Uint8Array): Promise<HTMLImageElement> {
	const image = new Image();
	image.src = URL.createObjectURL(new Blob([png as BlobPart], { type: 'image/png' }));
	try {
		await image.decode();
	} finally {
		// The URL has to last until decoding ends; it is released after a failure too.
		URL.revokeObjectURL(image.src);
	}
	return image;
}

/** What a show can't do without. A wrong one leaves it as it was. */
function isDescription({ slides, docWidth, docHeight }: PresentationInfo): boolean {
	// An empty list passes, a null entry doesn't.
	const areSlides = Array.isArray(slides) && slides.every((slide) => typeof slide?.hash === 'string');
	// A missing size compares as NaN, which is never greater than 0.
	return areSlides && docWidth > 0 && docHeight > 0;
}

export const slideShowMessages = [
	on(presentationInfo, ({ _map: map }, info) => {
		if (!isDescription(info))
			throw new MessageError('"presentationinfo:" without slides, or without their size');
		map.fire('presentationinfo', info);
	}),
	on(slideLayer, ({ _map: map }, message, _line, png) => {
		// Decoding starts right away, only the telling waits.
		const picture = png?.length ? decode(png) : undefined;
		inTurn(picture, (image) => map.fire('slidelayer', { message, image }));
	}),
	on(slideShowFollow, ({ _map: map }, { event, data }) => map.fire(event, data)),
	on(slideRenderingComplete, ({ _map: map }, message) => {
		const { success } = message;
		// It has nothing to decode, but must queue behind the layers that came before it.
		inTurn(undefined, () => map.fire('sliderenderingcomplete', { success, message }));
	}),
];
