/** How people begin a show. */

import { inDocuments } from '../app/actionTable';
import { app } from '../core/app';

/** `slide` is an index. Servers that describe no slides make a file that plays by itself. */
function start(slide: number, inWindow = false): void {
	const start = { startSlideNumber: slide };
	if (!window.canvasSlideshowEnabled) app.map.fire(inWindow ? 'presentinwindow' : 'fullscreen', start);
	else if (inWindow) app.map.fire('newpresentinwindow', { ...start, isWelcomePresentation: isWelcome() });
	else app.map.fire('newfullscreen', start);
}

/** The page only plays the presentation of what is new. */
const isWelcome = () => Boolean(window.vexaParams.get('welcome'));

const fromBeginning = () => start(0);
const inWindow = () => start(0, true);

export const slideShowActions = inDocuments(
	['presentation', 'drawing'],
	[
		['presentation', fromBeginning],
		['fullscreen-presentation', fromBeginning],
		[
			'presentation-currentslide',
			(data) => {
				const { startSlideNumber } = (data ?? {}) as { startSlideNumber?: number };
				start(startSlideNumber ?? app.map.getCurrentPartNumber());
			},
		],
		['presentinwindow', inWindow],
		['present-in-window', inWindow],
		[
			'slideshow-present',
			() => {
				const { uiManager } = app.map;
				const isFromHere = uiManager.getPresentFrom() === 'currentslide';
				start(isFromHere ? app.map.getCurrentPartNumber() : 0, uiManager.getPresentView() === 'window');
			},
		],
	],
);
