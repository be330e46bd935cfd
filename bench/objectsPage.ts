/** The page's side of the measurements of objects: works with the mouse in the client that runs there. */

import type { AppState } from '../src/core/app';
import type { GraphicSelection } from '../src/selection/GraphicSelection';
import type * as page from '../src/selection/objects/page';
import type { RenderGeometrySection } from '../src/selection/objects/RenderGeometrySection';
import { pause } from './lettersPage';
import { middleOf, ratio } from './rounds';
import { nextFrame } from './scrollingPage';

declare const app: AppState;
declare const vexa: {
	GraphicSelection: GraphicSelection;
	RenderGeometrySection?: typeof RenderGeometrySection & typeof page;
};

export type What = 'click' | 'drag' | 'bare' | 'messages';

/** In twips of the slide. */
export const OBJECT = { x: 6000, y: 1500, width: 3000, height: 1500 };
/** In the object. */
export const TEXT = 'Lighthouse keeper';
const MIDDLE = [7500, 2250] as const;
const EMPTY_PLACE = [12000, 1200] as const;

/** Twips that a drag goes on in each frame, and its first and last step. */
const STEP = 20;
const [FIRST, LAST] = [5, 55];

const ROUNDS = 8;
const REPEATS = 12;
/** Milliseconds in which the server answers. */
const PAUSE = 50;

export async function measure(what: What): Promise<number> {
	if (what === 'messages') return countMessages();
	if (what === 'bare') return againstBareFrames();
	const times: number[][] = [[], []];
	for (let round = 0; round < ROUNDS; round++) {
		for (const [slide, own] of times.entries()) {
			await showSlide(slide);
			own.push(...(what === 'click' ? await timeClicks() : await timeDrag()));
		}
	}
	const [few, many] = times.map(middleOf);
	return many / few;
}

/** Waits until all of it is there. */
async function showSlide(at: number): Promise<void> {
	while (!app.map?._docLoaded) await nextFrame();
	app.map.setPart(at);
	const isShown = () => {
		const count = vexa.RenderGeometrySection?.currentPart()?.order.length ?? 0;
		return count > 0 && count > 100 === at > 0;
	};
	while (!isShown()) await nextFrame();
	await pause(300);
}

async function timeClicks(): Promise<number[]> {
	const times: number[] = [];
	for (let repeat = 0; repeat < REPEATS; repeat++) {
		click(...EMPTY_PLACE);
		await pause(PAUSE);
		times.push(timeFrame(() => click(...MIDDLE)));
		if (!vexa.GraphicSelection.selectedObjectIDs.length) throw new Error('The click has selected nothing.');
		await pause(PAUSE);
	}
	return times;
}

/** Without its first frame, which takes the object out of the picture of the others. */
async function timeDrag(): Promise<number[]> {
	const moves = drag();
	moves.next();
	const times = Array.from({ length: 5 * REPEATS }, () => timeFrame(() => moves.next()));
	app.sectionContainer.cancelDragging();
	return times;
}

/** The object goes on and on to and fro. */
function* drag(): Generator<void, never> {
	const [x, y] = placeOf(...MIDDLE);
	mouse('mousemove', x, y);
	mouse('mousedown', x, y, 1);
	const step = (STEP * app.twipsToPixels) / app.dpiScale;
	for (let at = FIRST; ; at = at === LAST ? FIRST : at + 1) {
		mouse('mousemove', x + at * step, y + at * step, 1);
		yield;
	}
}

/** Milliseconds for the input, and for painting what it changes. */
function timeFrame(input: () => void): number {
	const start = performance.now();
	input();
	app.sectionContainer.redrawNow();
	finish(app.sectionContainer.context);
	return performance.now() - start;
}

/** Beside those about tiles: the list of slides shows what is new, too. */
async function countMessages(): Promise<number> {
	await showSlide(0);
	const sent: string[] = [];
	const { send } = WebSocket.prototype;
	WebSocket.prototype.send = function (message) {
		if (!String(message).startsWith('tile')) sent.push(String(message));
		send.call(this, message);
	};
	click(...MIDDLE);
	await pause(500);
	const forClick = sent.splice(0);
	const moves = drag();
	for (let move = 0; move < 20; move++) {
		moves.next();
		await nextFrame();
	}
	if (sent.length) throw new Error(`Sent before the end of the drag: ${sent.join('; ')}`);
	mouse('mouseup', ...placeOf(MIDDLE[0] + 500, MIDDLE[1] + 500));
	await pause(500);
	if (!forClick.length || !sent.length) throw new Error('Nothing was selected, or dragged.');
	return Math.max(forClick.length, sent.length);
}

async function againstBareFrames(): Promise<number> {
	await showSlide(0);
	click(...MIDDLE);
	await pause(PAUSE);
	const moves = drag();
	moves.next();
	const { canvas, context } = app.sectionContainer;
	const drawWithClient = () => {
		moves.next();
		app.sectionContainer.redrawNow();
		finish(context);
	};

	const [{ origin }] = app.activeDocument.activeLayout.getPanes();
	const scale = app.twipsToPixels;
	const { pX, pY } = app.activeDocument.fileSize;
	const { width, height } = canvas;
	const below = Object.assign(document.createElement('canvas'), { width, height });
	// The page without the object is a picture for both, with nothing around it.
	const page = [...origin, pX, pY] as const;
	below.getContext('2d')!.drawImage(canvas, ...page, ...page);
	const object = new Path2D(`M0 0H${OBJECT.width}V${OBJECT.height}H0Z`);
	let frame = 0;
	const drawBare = () => {
		const by = STEP * (FIRST + (frame++ % (LAST - FIRST)));
		const [left, top] = [OBJECT.x, OBJECT.y].map((place, axis) => origin[axis] + (place + by) * scale);
		context.fillStyle = '#dfe2e6';
		context.fillRect(0, 0, width, height);
		context.strokeStyle = '#c4c7cb';
		context.strokeRect(...page);
		context.strokeStyle = '#d3d6da';
		context.strokeRect(page[0] - 1, page[1] - 1, pX + 2, pY + 2);
		context.drawImage(below, 0, 0);
		context.save();
		context.translate(left, top);
		context.scale(scale, scale);
		context.fillStyle = '#729fcf';
		context.fill(object);
		context.font = '360px serif';
		context.fillStyle = '#000000';
		context.fillText(TEXT, 0, 350);
		context.lineWidth = 1 / scale;
		context.strokeStyle = '#2a74d6';
		context.stroke(object);
		context.restore();
		context.fillStyle = '#ffffff';
		context.strokeStyle = '#2a74d6';
		for (const x of [0, 0.5, 1]) {
			for (const y of [0, 0.5, 1]) {
				if (x === 0.5 && y === 0.5) continue;
				context.beginPath();
				context.rect(left + x * OBJECT.width * scale - 5, top + y * OBJECT.height * scale - 5, 10, 10);
				context.fill();
				context.stroke();
			}
		}
		context.beginPath();
		context.arc(left + (OBJECT.width * scale) / 2, top - 30, 6, 0, 2 * Math.PI);
		context.fill();
		context.stroke();
		finish(context);
	};
	return ratio(drawWithClient, drawBare);
}

function click(...place: readonly [x: number, y: number]): void {
	const [x, y] = placeOf(...place);
	mouse('mousemove', x, y);
	mouse('mousedown', x, y, 1);
	mouse('mouseup', x, y);
	mouse('click', x, y);
	// Nothing more follows.
	app.activeDocument.mouseControl.flushPendingClick();
}

/** Where a place of the slide, in twips, is in the window. */
function placeOf(x: number, y: number): [clientX: number, clientY: number] {
	const { left, top } = app.sectionContainer.canvas.getBoundingClientRect();
	const [{ origin }] = app.activeDocument.activeLayout.getPanes();
	const at = (twips: number, axis: 0 | 1) => (origin[axis] + twips * app.twipsToPixels) / app.dpiScale;
	return [left + at(x, 0), top + at(y, 1)];
}

function mouse(type: string, clientX: number, clientY: number, buttons = 0): void {
	const event = new MouseEvent(type, { clientX, clientY, buttons, detail: 1, bubbles: true });
	app.sectionContainer.canvas.dispatchEvent(event);
}

/** Drawing is only noted down until somebody wants to see it. */
function finish(context: CanvasRenderingContext2D): void {
	context.getImageData(0, 0, 1, 1);
}
