/** What shows ask: which slides there are, and how they look. */

import { excerpt, textForm } from '../../../src/protocol/forms';
import { slideShowFollow } from '../../../src/protocol/slides/following';
import {
	getPresentationInfo,
	getSlide,
	presentationInfo,
	slideLayer,
	slideRenderingComplete,
} from '../../../src/protocol/slides/show';
import { log } from '../../log';
import { type MessageHandler, on } from '../../messages/handler';
import type { SlidesView } from '../SlidesView';
import { type AskedSlide, layersOf, paintLayer } from './layers';
import { presentationOf } from './presentation';

/** Pixels: that of the largest display. */
const LARGEST_SIDE = 4096;

export const showMessages: MessageHandler[] = [
	on(textForm(getPresentationInfo), ({ client, document }: SlidesView) =>
		client.send(presentationInfo.write(presentationOf(document))),
	),
	on(slideShowFollow, (view: SlidesView, step) => view.document.presentedShow.take(view, step)),
	on(getSlide, (view: SlidesView, request) => void sendSlide(view, request)),
];

/** Whoever waits for the slide hears of its end in any case. */
async function sendSlide({ client, document }: SlidesView, request: AskedSlide): Promise<void> {
	const { hash: slideHash, width, height } = request;
	const slide = document.slides.find(({ id }) => id === slideHash);
	const isPossible = [width, height].every(
		(side) => Number.isInteger(side) && side > 0 && side <= LARGEST_SIDE,
	);
	let success = false;
	try {
		if (!slide || !isPossible) throw new Error(`No such slide: ${excerpt(getSlide.write(request))}`);
		// All as it is now, whatever people do on the slide until the last picture is written.
		for (const layer of layersOf(document, slide, request)) {
			const { picture, line } = await paintLayer(slide, layer, width, height);
			client.sendBinary(slideLayer.write(line), picture);
		}
		success = true;
	} catch (error) {
		log(`Failed to draw a slide for a show: ${(error as Error).message}`);
	}
	client.send(slideRenderingComplete.write({ success, slideHash }));
}
