/** How people begin a show. */

import { inDocuments } from '../app/actionTable';
import { app } from '../core/app';

/** `slide` is an index. Servers that describe no slides make a file that plays by itself. */
function start(slide: number, inWindow = false): void {
	const { map } = app;
	const { slideShowPresenter: presenter, uiManager } = map;
	if (presenter && !presenter._checkAlreadyPresenting()) {
		presenter.setLeader(uiManager.shouldPresentToAll() && !isWelcome() && !presenter.isFollower());
	}
	const start = { startSlideNumber: slide };
	if (!window.canvasSlideshowEnabled) app.map.fire(inWindow ? 'presentinwindow' : 'fullscreen', start);
	else if (!isWelcome() && uiManager.shouldShowPresenterConsole())
		app.map.fire('newpresentinconsole', { ...start, inDocumentWindow: inWindow });
	else if (inWindow) app.map.fire('newpresentinwindow', { ...start, isWelcomePresentation: isWelcome() });
	else app.map.fire('newfullscreen', start);
}

/** The page only plays the presentation of what is new. */
const isWelcome = () => Boolean(window.vexaParams.get('welcome'));

const fromBeginning = () => start(0);
const inWindow = () => start(0, true);

/** This view presents to all, whatever its preference says. */
function lead(): void {
	const { slideShowPresenter: presenter } = app.map;
	if (!presenter?._checkAlreadyPresenting()) presenter?.setLeader(true);
	app.map.fire('newpresentinwindow', {});
}

/** Takes this view to the show of another one. */
function follow(): void {
	const { slideShowPresenter: presenter } = app.map;
	presenter?.setLeader(false);
	presenter?.setFollower(true);
	presenter?.setFollowing(true);
	app.map.fire('newfollowmepresentation', {});
}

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
		['followmepresentation', lead],
		['presentation-follow-me', lead],
		['followpresentation', follow],
		['presentation-follow', follow],
		['presenttoall', () => app.map.uiManager.togglePresentToAll()],
		['presenterconsole', () => window.canvasSlideshowEnabled && app.map.uiManager.togglePresenterConsole()],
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
