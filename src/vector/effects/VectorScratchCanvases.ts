/**
 * The canvases on which effects are drawn before they are laid onto the page. An effect has three of them; effects
 * within effects have others, three levels deep. They are kept from one drawing to the next.
 */

import { Range2D } from '../../geometry/Range2D';
import type { RangeValues } from '../../protocol/vectors/primitives';
import { type Context, canvases, keepState } from '../canvases';

/** Pixels of the canvas that an effect covers, whole ones. It may begin outside, for what a blur carries in. */
export interface EffectRegion {
	x: number;
	y: number;
	width: number;
	height: number;
}

const SLOTS_PER_EFFECT = 3;
const MAX_EFFECT_DEPTH = 3;

export class VectorScratchCanvases {
	static readonly _SLOTS_PER_EFFECT = SLOTS_PER_EFFECT;
	static readonly _MAX_EFFECT_DEPTH = MAX_EFFECT_DEPTH;

	private slots: (HTMLCanvasElement | undefined)[] = [];
	private depth = 0;

	/** Runs `work` with the first of its canvases, or the fallback where effects lie too deep in each other. */
	withEffectSlots(fallback: (() => void) | undefined, work: (slot: number) => void): void {
		if (this.depth >= MAX_EFFECT_DEPTH) {
			fallback?.();
			return;
		}
		const slot = this.depth * SLOTS_PER_EFFECT;
		this.depth++;
		try {
			work(slot);
		} finally {
			this.depth--;
		}
	}

	/** Empty, and without a transform. Whoever changes other settings of it puts them back. */
	slotContext(slot: number, width: number, height: number): Context | undefined {
		const canvas = this.slots[slot] ?? canvases.make(width, height);
		this.slots[slot] = canvas;
		const context = canvas.getContext('2d');
		if (!context) return undefined;
		if (canvas.width !== width || canvas.height !== height) {
			canvas.width = width;
			canvas.height = height;
		} else {
			context.setTransform(1, 0, 0, 1, 0, 0);
			context.clearRect(0, 0, width, height);
		}
		return context;
	}

	/** The target's clip, filter and way of mixing still hold. */
	drawOnto(target: Context, scratch: Context, region: EffectRegion, opacity = 1, scale = 1): void {
		const { width, height } = scratch.canvas;
		keepState(target, () => {
			target.setTransform(1, 0, 0, 1, 0, 0);
			if (opacity < 1) target.globalAlpha *= opacity;
			target.drawImage(scratch.canvas, region.x, region.y, width / scale, height / scale);
		});
	}

	/** Gives their memory back. */
	release(): void {
		this.slots = [];
	}

	/** `bounds` hold the whole effect, `spread` is how many pixels its blur reaches. Nothing when none of it shows. */
	static effectRegion(
		target: Context,
		bounds: RangeValues | undefined,
		spread: number,
	): EffectRegion | undefined {
		const { width, height } = target.canvas;
		if (!(width > 0 && height > 0)) return undefined;
		const margin = Math.ceil(Math.min(Math.max(spread, 0), Math.max(width, height))) + 1;
		let [left, top, right, bottom] = [-margin, -margin, width + margin, height + margin];
		const range = Range2D.fromArray(bounds);
		if (range) {
			const box = rangeOnCanvas(target, range).expand(1, 1);
			left = Math.max(left, box.minX);
			top = Math.max(top, box.minY);
			right = Math.min(right, box.maxX);
			bottom = Math.min(bottom, box.maxY);
		}
		const [x, y] = [Math.floor(left), Math.floor(top)];
		const region = { x, y, width: Math.ceil(right) - x, height: Math.ceil(bottom) - y };
		return region.width > 0 && region.height > 0 ? region : undefined;
	}

	/** What is drawn on the scratch from now on lands where it would on the target. */
	static alignWith(scratch: Context, target: Context, region: EffectRegion, scale = 1): void {
		const { a, b, c, d, e, f } = target.getTransform();
		scratch.setTransform(
			scale * a,
			scale * b,
			scale * c,
			scale * d,
			scale * (e - region.x),
			scale * (f - region.y),
		);
	}

	static wholeTarget({ canvas }: Context): EffectRegion {
		return { x: 0, y: 0, width: canvas.width, height: canvas.height };
	}

	/** Device pixels of a twip. */
	static pixelsPerUnit(target: Context): number {
		const { a, b } = target.getTransform();
		const length = Math.hypot(a, b);
		return length > 0 ? length : 1;
	}

	/**
	 * Visits the top left corner of each tile that covers the unit square. Every other column is shifted by `offsetY`
	 * of a tile, or else every other row by `offsetX`.
	 */
	static iterateTiles(
		[left, top, right, bottom]: RangeValues,
		offsetX: number,
		offsetY: number,
		visit: (x: number, y: number) => void,
	): void {
		const across = firstTile(left, right - left);
		const down = firstTile(top, bottom - top);
		const [outer, inner, offset] = offsetY ? [across, down, offsetY] : [down, across, offsetX];
		for (let at = outer.start, index = outer.index; at < 1; at += outer.size, index++) {
			const isShifted = offset !== 0 && index % 2 !== 0;
			const start = isShifted ? inner.start - inner.size + offset * inner.size : inner.start;
			for (let along = start; along < 1; along += inner.size) {
				if (offsetY) visit(at, along);
				else visit(along, at);
			}
		}
	}

	static clipToRange(target: Context, { minX, minY, width, height }: Range2D): void {
		target.beginPath();
		target.rect(minX, minY, width, height);
		target.clip();
	}
}

/** The box in device pixels around what the range covers. */
function rangeOnCanvas(target: Context, { minX, minY, maxX, maxY }: Range2D): Range2D {
	const { a, b, c, d, e, f } = target.getTransform();
	const corners = [minX, maxX].flatMap((x) =>
		[minY, maxY].map((y) => ({ x: a * x + c * y + e, y: b * x + d * y + f })),
	);
	return Range2D.fromPoints(corners);
}

/** Where the first one begins that reaches into the unit square; `index` counts from the tile that is given. */
function firstTile(start: number, size: number): { start: number; size: number; index: number } {
	let index = 0;
	if (start > 0) index = -(Math.floor(start / size) + 1);
	const stepped = start + index * size;
	if (stepped + size < 0) index += Math.floor(-stepped / size);
	return { start: start + index * size, size, index };
}
