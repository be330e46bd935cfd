/** The page's side of the measurements of the list of slides: works in the client that runs there. */

import { afterPaint, nextFrame } from './scrollingPage';

export type ListWork = 'step' | 'drag';

const ROUNDS = 40;
/** Until whatever has moved stands still. */
const FRAMES = 12;

/** How many times as long the work takes as what it is compared with. */
export async function measure({ work, other }: { work: ListWork; other: string }): Promise<number> {
	const list = await listIn(window);
	if (work === 'drag') return ratioOfFrames(dragging(list), movingBare(list));
	const many = /samples\/([^&]+)/.exec(location.href)![1];
	return ratioOfFrames(await stepsIn(many, 'left'), await stepsIn(other, 'right'));
}

/** Once it has its pictures, and the page has come to rest. */
async function listIn(client: Window): Promise<HTMLElement> {
	const find = () => client.document.querySelector('#slide-sorter .preview-img[src^="data:image/png"]');
	while (!find()) await nextFrame();
	await new Promise((rested) => setTimeout(rested, 2000));
	return client.document.getElementById('slide-sorter')!;
}

// --- From slide to slide

/** To the next slide and back. Both documents are in frames of this page, and so have the same thread. */
async function stepsIn(document: string, side: 'left' | 'right'): Promise<() => void> {
	const frame = window.document.createElement('iframe');
	frame.style.cssText = `position: fixed; top: 0; ${side}: 0; width: 50%; height: 100%; z-index: 10000`;
	frame.src = location.href.replace(/samples\/[^&]+/, `samples/${document}`);
	window.document.body.append(frame);
	await new Promise((loaded) => frame.addEventListener('load', loaded));
	const client = frame.contentWindow!;
	const list = await listIn(client);
	const { KeyboardEvent } = client as unknown as typeof globalThis;
	const current = () => list.querySelector<HTMLElement>('.preview-img-currentpart')!;
	let isBack = true;
	return () => {
		isBack = !isBack;
		const [key, keyCode] = isBack ? ['ArrowUp', 38] : ['ArrowDown', 40];
		const before = current();
		// The other one has had it meanwhile.
		before.focus();
		before.dispatchEvent(new KeyboardEvent('keydown', { key, keyCode, bubbles: true, cancelable: true }));
		if (current() === before) throw new Error('The list has not gone on.');
	};
}

// --- Dragging

const SLIDES_AWAY = [2, 4];

/** The second slide, to and fro over the next ones. */
function dragging(list: HTMLElement): () => void {
	const frames = list.querySelectorAll<HTMLElement>('.preview-frame:not(#first-drop-site)');
	const dataTransfer = new DataTransfer();
	const drag = (type: string, target: HTMLElement) => {
		const { x, y } = target.getBoundingClientRect();
		const place = { clientX: x + 50, clientY: y + 5 };
		target.dispatchEvent(new DragEvent(type, { dataTransfer, ...place, bubbles: true, cancelable: true }));
	};
	drag('dragstart', frames[1]);
	let turn = 0;
	return () => {
		const target = frames[1 + SLIDES_AWAY[turn++ % 2]];
		drag('dragover', target);
		if (!target.style.cssText.includes('margin')) throw new Error('No gap has opened.');
	};
}

/** The same frames without the client. */
function movingBare(list: HTMLElement): () => void {
	const copy = list.cloneNode(true) as HTMLElement;
	copy.style.cssText = 'position: fixed; inset: 150px 0 30px 700px; width: 260px; background: white';
	document.body.append(copy);
	const frames = copy.querySelectorAll<HTMLElement>('.preview-frame:not(#first-drop-site)');
	const gap = `${frames[3].offsetHeight}px`;
	let turn = 0;
	return () => {
		frames[1 + SLIDES_AWAY[(turn + 1) % 2]].style.marginTop = '';
		frames[1 + SLIDES_AWAY[turn++ % 2]].style.marginTop = gap;
	};
}

// --- Frames

/** The median of many pairs. */
async function ratioOfFrames(client: () => void, bare: () => void): Promise<number> {
	const ratios: number[] = [];
	for (let round = 0; round < ROUNDS; round++) {
		ratios.push((await timeOf(client)) / (await timeOf(bare)));
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}

/** What the page has to do in the frames that follow, in ms. */
async function timeOf(work: () => void): Promise<number> {
	let time = 0;
	for (let frame = 0; frame < FRAMES; frame++) {
		await nextFrame();
		const start = performance.now();
		if (!frame) work();
		await afterPaint();
		time += performance.now() - start;
	}
	return time;
}
