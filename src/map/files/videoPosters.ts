/**
 * The first picture of a video: it stands on the slide as long as the video doesn't play. The server can't look into
 * videos, so whoever puts one in sends it.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

/** Milliseconds within which the server has put the video on the slide, and selected it. */
const ARRIVAL = 60_000;

export async function addPoster(map: DocumentView, video: File): Promise<void> {
	const [id, picture] = await Promise.all([nextSelected(), firstPictureOf(video)]);
	if (id === undefined || !picture) return;
	map.fire('videoposter', {
		file: new File([picture], 'poster.jpg', { type: picture.type }),
		id: String(id),
	});
}

function nextSelected(): Promise<number | undefined> {
	return new Promise((resolve) => {
		const signal = AbortSignal.timeout(ARRIVAL);
		signal.addEventListener('abort', () => resolve(undefined));
		app.events.on(
			'graphicselectionchanged',
			({ detail: { objectIds } }) => objectIds.length === 1 && resolve(objectIds[0]),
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
