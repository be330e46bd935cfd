/** The page's side of the measurement of letters on a slow line: types some with the server near, and some with it far. */

import type { app as clientState } from '../src/core/app';
import { pause, timeLetters } from './lettersPage';
import { middleOf } from './rounds';

declare const app: typeof clientState;

const ROUNDS = 6;
const LETTERS = 10;

/** How many times as long a letter takes when each message is on its way for so many milliseconds. */
export async function measure(delay: number): Promise<number> {
	const near: number[] = [];
	const far: number[] = [];
	for (let round = 0; round < ROUNDS; round++) {
		near.push(...(await timeLetters(LETTERS, true)));
		app.socket.enableMessageDelay(delay);
		far.push(...(await timeLetters(LETTERS, true)));
		// Everything is answered before the line is a fast one again.
		await pause(4 * delay + 200);
		app.socket.disableMessageDelay();
	}
	return middleOf(far) / middleOf(near);
}
