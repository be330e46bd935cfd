/**
 * Shows that begin with the page. Its address, or the host, may ask for one, or name the person who leads it; else
 * this view joins the first one that somebody presents to all.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

/** Once the document is loaded. */
export function startPresentation(map: DocumentView): void {
	const { vexaParams } = window;
	const run = (action: string) => app.dispatcher.dispatchKey(action);
	const leader = String(map.wopi.PresentationLeader ?? vexaParams.get('presentationLeaderId'));
	if (['true', '1'].includes(vexaParams.get('startPresentation'))) run('presentation');
	else if (!leader) joinFirstShow(map, () => run('followpresentation'));
	else whenUserIsKnown(map, (user) => run(user === leader ? 'followmepresentation' : 'followpresentation'));
}

/** The server may have told of it before there were bars. Whoever has left one isn't taken into it again. */
function joinFirstShow(map: DocumentView, join: () => void): void {
	const heard = new AbortController();
	const isPresented = typeof map.slideShowPresenter?._presenterViewId === 'number';
	if (isPresented && !map.slideShowPresenter?._checkAlreadyPresenting()) join();
	if (isPresented) return;
	map.on('newfollowmepresentation', () => heard.abort(), heard.signal);
	map.on(
		'slideshowfollowon',
		() => {
			heard.abort();
			join();
		},
		heard.signal,
	);
}

/** The server says who is here after it has said that the document is open. */
function whenUserIsKnown(map: DocumentView, then: (userId: string) => void): void {
	const known = new AbortController();
	const look = () => {
		const own = map._viewInfo.get(map._docLayer._viewId ?? -1);
		if (!own) return;
		known.abort();
		then(own.userid);
	};
	map.on('updateviewslist', look, known.signal);
	look();
}
