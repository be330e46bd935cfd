/** The page's side of the measurement of letters: types some, and times the work for each. */

import type { app as clientState } from '../src/core/app';

declare const app: typeof clientState;

const LETTERS = 60;
/** Milliseconds in which the server answers. */
const PAUSE = 50;

/** Milliseconds for a letter, in the client or in an element that has the same amount of text. */
export async function measure(inClient = false): Promise<number> {
	if (!inClient) openBare();
	const times: number[] = [];
	for (let i = 0; i < LETTERS; i++) {
		const before = inClient ? caretPlace() : 0;
		times.push(await timeLetter());
		if (inClient && caretPlace() <= before) throw new Error("A letter didn't show");
		await pause();
		// The line always has room for the next one.
		document.execCommand('delete');
		await pause();
	}
	return times.toSorted((a, b) => a - b)[LETTERS >> 1];
}

/** Along the line. */
const caretPlace = () => app.file.textCursor.reported![0];

const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE));

/** What the key does, and the frame that follows; not the wait for that. */
async function timeLetter(): Promise<number> {
	const frame = new Promise<number>((resolve) => {
		requestAnimationFrame(() => {
			const start = performance.now();
			const { port1, port2 } = new MessageChannel();
			// Comes behind the frame.
			port1.onmessage = () => resolve(performance.now() - start);
			port2.postMessage(undefined);
		});
	});
	const start = performance.now();
	document.execCommand('insertText', false, 'n');
	return performance.now() - start + (await frame);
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
