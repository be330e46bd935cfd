/**
 * Areas that show a 3D scene. The page draws it itself, and has its light or its object follow the mouse; the engine hears
 * of that at the end, and comes to the same scene.
 */

import { loadPart } from '../../../app/loadPart';
import { app } from '../../../core/app';
import type { LightPreview3D } from '../../../geometry/scenes/LightPreview3D';
import type { DrawingAreaJSON } from '../../../protocol/dialogs/drawingAreas';
import type { Scene } from '../../../protocol/vectors/primitives';

/** In parts of the picture's width and height. */
export interface Place {
	x: number;
	y: number;
}

let scenes: typeof import('../../../app/vector/scenes/feature') | undefined;

const shown = new WeakMap<HTMLElement, DrawingAreaJSON>();

/** The engine's picture shows until the page can draw, and where it can't. */
export async function showScene(area: HTMLElement, data: DrawingAreaJSON): Promise<void> {
	const { scenePrimitive } = data;
	if (!scenePrimitive) return;
	shown.set(area, data);
	try {
		scenes ??= await loadPart(() => import('../../../app/vector/scenes/feature'));
	} catch (failure) {
		app.console.error(failure);
		return;
	}
	drawScene(area, data, scenePrimitive);
}

function drawScene(
	area: HTMLElement,
	{ imagewidth = 0, imageheight = 0 }: DrawingAreaJSON,
	scene: Scene,
): void {
	const picture = area.querySelector('img');
	const ratio = globalThis.devicePixelRatio || 1;
	const canvas = document.createElement('canvas');
	[canvas.width, canvas.height] = [imagewidth, imageheight].map((length) => Math.round(length * ratio));
	const context = canvas.getContext('2d');
	if (!picture || !context || !canvas.width || !canvas.height) return;
	context.scale(ratio, ratio);
	if (scenes?.Scene3DPainter.drawControlScene(context, scene)) picture.src = canvas.toDataURL();
}

export class LightDrag {
	private last: Place;

	private constructor(
		private readonly drag: LightPreview3D,
		private readonly data: DrawingAreaJSON,
		private readonly start: Place,
	) {
		this.last = start;
	}

	/** Nothing where a press drags nothing: the engine takes it. */
	static begin(area: HTMLElement, place: Place): LightDrag | undefined {
		const data = shown.get(area);
		if (!data?.lightControl || !scenes?.Scene3DPainter.canDraw()) return undefined;
		const drag = scenes.LightPreview3D.begin(data.scenePrimitive, data.lightControl);
		return drag && new LightDrag(drag, data, pixelOf(data, place));
	}

	moveTo(area: HTMLElement, place: Place): void {
		const { drag, data, start } = this;
		this.last = pixelOf(data, place);
		const scene = drag.sceneAfter(this.last.x - start.x, this.last.y - start.y);
		if (!scene || !scenes) return;
		drawScene(area, data, scene);
		const { horizontal, vertical } = scenes.LightPreview3D.slidersOf(drag.position());
		const window = area.closest('.jsdialog-window') ?? area.ownerDocument;
		const sliders = ['horiscale', 'vertscale'].map((id) =>
			window.querySelector<HTMLInputElement>(`input#${id}`),
		);
		if (sliders[0] && sliders[1]) {
			sliders[0].value = String(horizontal);
			sliders[1].value = String(vertical);
		}
	}

	/** What the engine is told: the press, and where it ended. Nothing when it was only a click. */
	end(): { press: Place; release: Place } | undefined {
		if (!this.drag.hasStarted()) return undefined;
		const { imagewidth = 1, imageheight = 1 } = this.data;
		const middleOf = ({ x, y }: Place) => ({ x: (x + 0.5) / imagewidth, y: (y + 0.5) / imageheight });
		return { press: middleOf(this.start), release: middleOf(this.last) };
	}
}

function pixelOf({ imagewidth = 0, imageheight = 0 }: DrawingAreaJSON, { x, y }: Place): Place {
	return { x: Math.trunc(x * imagewidth), y: Math.trunc(y * imageheight) };
}
