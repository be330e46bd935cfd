import { on, onAnytime } from '../../app/connection/messageTable';
import { app } from '../../core/app';
import { childId, downloadReady, filePicker } from '../../protocol/files';
import { takeDownload } from './downloads';

export const fileMessages = [
	on(downloadReady, (layer, file) => takeDownload(layer._map, file)),
	on(childId, (layer, answer) => layer._map.fire('childid', answer)),
	// The engine may ask for a file before there is a document.
	onAnytime(filePicker, (request) => app.map.fire('filepicker', request)),
];
