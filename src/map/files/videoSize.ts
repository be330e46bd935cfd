/** How large a video becomes on the page. */

import { app } from '../../core/app';
import type { InsertedFile } from './FileInserter';

export interface Size {
	width: number;
	height: number;
}

/** Its own size, or as much as the page has room for. 0 by 0 when it can't be read: the engine then chooses. */
export async function measureVideo(file: InsertedFile): Promise<Size> {
	const isRemote = 'url' in file;
	const source = isRemote ? file.url : URL.createObjectURL(file);
	const video = document.createElement('video');
	try {
		await new Promise((resolve, reject) => {
			video.onloadedmetadata = resolve;
			video.onerror = reject;
			video.preload = 'metadata';
			video.src = source;
		});
		return fitToPage({ width: video.videoWidth, height: video.videoHeight });
	} catch {
		return { width: 0, height: 0 };
	} finally {
		video.removeAttribute('src');
		if (!isRemote) URL.revokeObjectURL(source);
	}
}

function fitToPage({ width, height }: Size): Size {
	const { activeDocument } = app;
	const scale = activeDocument.getZoomScale(10);
	const room = activeDocument.fileSize;
	const factor = Math.min(1, (room.pX * scale) / width || 1, (room.pY * scale) / height || 1);
	return { width: width * factor, height: height * factor };
}
