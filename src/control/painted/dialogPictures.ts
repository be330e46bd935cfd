/**
 * The pictures of dialog windows that the server paints. The last ones are kept, so that the server can leave out
 * a picture that it has sent before.
 */

import { app } from '../../core/app';
import type { WindowPaint } from '../../protocol/dialogs/paintedWindows';

/** By hash; the one that was used last comes last. */
const kept = new Map<string, Promise<ImageBitmap>>();
/** On which they came: both ends begin anew with each connection. */
let connection: WebSocket | undefined;
/** The pictures reach their window in the order in which they came, however long each takes to decode. */
let painted: Promise<void> = Promise.resolve();

export function takeDialogPicture({ nopng, hash = '', ...area }: WindowPaint, png?: Uint8Array): void {
	if (connection !== app.socket._connection) {
		connection = app.socket._connection;
		kept.clear();
	}
	const picture = nopng ? kept.get(hash) : decode(png);
	if (!picture) {
		// Without a picture there is nothing to keep either: the next one that comes is welcome.
		report(`message assumed PNG for hash ${hash} is cached here in the client but not found`);
	} else {
		if (!nopng && kept.has(hash)) {
			report(`message included PNG for hash ${hash} even if it was already cached here in the client`);
		}
		kept.delete(hash);
		if (kept.size >= app.socket.TunnelledDialogImageCacheSize) kept.delete(kept.keys().next().value!);
		kept.set(hash, picture);
	}
	painted = painted.then(async () => {
		try {
			app.map.fire('windowpaint', { ...area, hash, img: await picture });
		} catch (error) {
			kept.delete(hash);
			app.console.error(`The picture of the dialog window ${area.id} can't be read:`, error);
		}
	});
}

function decode(png: Uint8Array = new Uint8Array()): Promise<ImageBitmap> {
	const picture = createImageBitmap(new Blob([png as BlobPart], { type: 'image/png' }));
	// One that can't be read is told of when its turn has come, which may be later than the browser waits for that.
	picture.catch(() => {});
	return picture;
}

function report(complaint: string): void {
	app.socket.sendMessage(`ERROR windowpaint: ${complaint}`);
}
