/** The page's side of the measurement of letters: types some, and times the work for each. */

import type { app as clientState } from '../src/core/app';
import { middleOf } from './rounds';

declare const app: typeof clientState;

/** Letters until the browser has compiled what a typist uses all day. */
const WARM_UP = 30;
const LETTERS = 60;
/** Milliseconds in which the server answers. */
const PAUSE = 50;

/** Milliseconds for a letter, in the client or in an element that has the same amount of text. */
export async function measure(inClient = false): Promise<number> {
	if (!inClient) openBare();
	await timeLetters(WARM_UP, inClient);
	return middleOf(await timeLetters(LETTERS, inClient));
}

export async function timeLetters(count: number, inClient: boolean): Promise<number[]> {
	const times: number[] = [];
	for (let i = 0; i < count; i++) {
		const before = inClient ? caretPlace() : 0;
		times.push(await timeLetter(() => !inClient || caretPlace() > before));
		await pause();
		// The line always has room for the next one.
		document.execCommand('delete');
		await pause();
		while (inClient && caretPlace() > before) await timeFrame();
	}
	return times;
}

/** Along the line. */
const caretPlace = () => app.file.textCursor.reported![0];

export const pause = (length = PAUSE) => new Promise((resolve) => setTimeout(resolve, length));

/** What the key does, and the frame that follows; not the wait for that. Where it doesn't show the letter, all that it takes. */
async function timeLetter(isShown: () => boolean): Promise<number> {
	const frame = timeFrame();
	const start = performance.now();
	document.execCommand('insertText', false, 'n');
	const key = performance.now() - start;
	const work = key + (await frame);
	if (isShown()) return work;
	while (!isShown()) {
		if (performance.now() - start > 5000) throw new Error("A letter didn't show");
		await timeFrame();
	}
	return performance.now() - start;
}

function timeFrame(): Promise<number> {
	return new Promise((resolve) => {
		requestAnimationFrame(() => {
			const start = performance.now();
			const { port1, port2 } = new MessageChannel();
			// Comes behind the frame.
			port1.onmessage = () => resolve(performance.now() - start);
			port2.postMessage(undefined);
		});
	});
}

function openBare(): void {
	const element = document.createElement('div');
	element.contentEditable = 'true';
	for (let i = 0; i < 20; i++) element.append(document.createElement('p'));
	for (const paragraph of element.children) paragraph.textContent = 'A few words in a line. '.repeat(8);
	document.body.append(element);
	element.focus();
	getSelection()!.collapse(element.children[3].firstChild, 20);
}
