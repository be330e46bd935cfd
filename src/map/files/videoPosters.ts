/**
 * The first picture of a video: it stands on the slide as long as the video doesn't play. The server can't look into
 * videos, so whoever puts one in sends it.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

/** Milliseconds within which the server has put the video on the slide, and selected it. */
const ARRIVAL = 60_000;

/** Objects that were here before, or that another video has become. */
const known = new Set<number>();

/** Called before the server hears of the video. */
export async function addPoster(map: DocumentView, video: File): Promise<void> {
	const page = RenderManager.requestPart(map._docLayer._selectedPart, app.activeDocument?.activeModes[0]);
	for (const id of page?.objects.keys() ?? []) known.add(id);
	const [id, picture] = await Promise.all([nextNew(), firstPictureOf(video)]);
	if (id === undefined || !picture) return;
	map.fire('videoposter', {
		file: new File([picture], 'poster.jpg', { type: picture.type }),
		id: String(id),
	});
}

/** People may select something else meanwhile, or put in another video. */
function nextNew(): Promise<number | undefined> {
	return new Promise((resolve) => {
		const found = new AbortController();
		const signal = AbortSignal.any([found.signal, AbortSignal.timeout(ARRIVAL)]);
		signal.addEventListener('abort', () => resolve(undefined));
		app.events.on(
			'graphicselectionchanged',
			({ detail: { objectIds } }) => {
				const [id, ...others] = objectIds;
				if (id === undefined || others.length || known.has(id)) return;
				known.add(id);
				resolve(id);
				found.abort();
			},
			signal,
		);
	});
}

async function firstPictureOf(file: File): Promise<Blob | null> {
	const video = document.createElement('video');
	video.muted = true;
	video.preload = 'auto';
	const address = URL.createObjectURL(file);
	try {
		await new Promise((resolve, reject) => {
			video.onloadeddata = resolve;
			video.onerror = reject;
			video.src = address;
		});
		const canvas = document.createElement('canvas');
		[canvas.width, canvas.height] = [video.videoWidth, video.videoHeight];
		if (!canvas.width) return null;
		canvas.getContext('2d')?.drawImage(video, 0, 0);
		return await new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg'));
	} catch {
		// A sound, or a video that this browser can't play.
		return null;
	} finally {
		video.removeAttribute('src');
		URL.revokeObjectURL(address);
	}
}
