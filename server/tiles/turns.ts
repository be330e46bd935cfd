/** Pictures are drawn one at a time, whoever asks for them, and the server first turns to what has come in meanwhile. */

import { setImmediate } from 'node:timers/promises';

let latest: Promise<unknown> = Promise.resolve();

/** The caller draws at once then, and no more than one picture. */
export function turnToDraw(): Promise<unknown> {
	latest = latest.then(() => setImmediate());
	return latest;
}
