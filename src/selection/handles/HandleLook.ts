/** How handles look, and the outlines over selected objects. */

import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { SelectionHandle } from './SelectionHandle';

export type LookKind =
	'framing' | 'turning' | 'shaping' | 'tiePoint' | 'pathPoint' | 'weight' | 'crop' | 'turning3D';

interface Look {
	/** CSS pixels: the side of a square, or across a circle. */
	width: number;
	fill: string;
	isRound?: boolean;
}

const looks: Record<LookKind, Look> = {
	framing: { width: 10, fill: '#ffffff' },
	turning: { width: 12, fill: '#ffffff', isRound: true },
	shaping: { width: 10, fill: '#ffff00', isRound: true },
	tiePoint: { width: 10, fill: '#b03a3a', isRound: true },
	pathPoint: { width: 8, fill: '#1c99e0' },
	weight: { width: 6, fill: '#1c99e0', isRound: true },
	crop: { width: 16, fill: '#d0d0d0' },
	turning3D: { width: 16, fill: '#ffffff', isRound: true },
};

/** How far the framing handles stand out of their frame, in halves of their width: they must not cover points on it. */
const MOVED_OUT = 0.5;

/** Asked for each handle in each frame, which the browser's own answer is too slow for. */
const fingers = window.matchMedia?.('(pointer: coarse)');
let hasFingers = fingers?.matches ?? false;
fingers?.addEventListener('change', () => {
	hasFingers = fingers.matches;
});

export const HandleLook = {
	/** In core pixels; larger for fingers. */
	widthOf: (kind: LookKind): number => looks[kind].width * app.dpiScale * (hasFingers ? 1.5 : 1),

	colorOf: (kind: LookKind): string => looks[kind].fill,

	/** Added to half the width of a handle that is `larger`. */
	largerBy: (): number => 2 * app.dpiScale,

	/** Of handles, and of what is being drawn. */
	get outlineColour(): string {
		return themeColor('--color-selection');
	},

	/** Where it is drawn, pressed, and has its menu, in twips of the page. */
	drawnAt({ point, awayFromItsPlace: away, awayBy }: SelectionHandle): SimplePoint {
		if (!away) return point;
		const distance = (awayBy ?? (MOVED_OUT * HandleLook.widthOf('framing')) / 2) * app.pixelsToTwips;
		return new SimplePoint(point.x + away.x * distance, point.y + away.y * distance);
	},

	/** Adds the figure to the path, around (0, 0) in core pixels, and gives its fill. */
	lay(context: CanvasRenderingContext2D, kind: LookKind, grown = 0, turnedBy = 0): string {
		const half = Math.round(HandleLook.widthOf(kind) / 2 + grown);
		if (looks[kind].isRound) context.arc(0, 0, half, 0, 2 * Math.PI);
		else layTurned(context, turnedBy, [-half, -half], [half, -half], [half, half], [-half, half]);
		return looks[kind].fill;
	},

	/** A slanted rectangle stands for slanting. */
	layShearing(context: CanvasRenderingContext2D, grown = 0, turnedBy = 0): string {
		const half = HandleLook.widthOf('turning') / 2 + grown;
		const slant = half * 0.6;
		const [left, right, height] = [-half - slant / 2, half - slant / 2, half * 0.6];
		layTurned(
			context,
			turnedBy,
			[left + slant, -height],
			[right + slant, -height],
			[right, height],
			[left, height],
		);
		return looks.turning.fill;
	},

	/** Towards white by a positive share, towards black by a negative one. */
	blended(colour: string, share: number): string {
		const parts = /^#(..)(..)(..)$/.exec(colour)?.slice(1) ?? [];
		const end = share > 0 ? 255 : 0;
		const mixed = parts.map((part) => {
			const value = Number.parseInt(part, 16);
			return Math.round(value + (end - value) * Math.abs(share))
				.toString(16)
				.padStart(2, '0');
		});
		return mixed.length ? `#${mixed.join('')}` : colour;
	},

	/** How far the band around a group lies outside it, in core pixels. */
	reachOfASurround: (): number => 6 * app.dpiScale,
};

function layTurned(
	context: CanvasRenderingContext2D,
	turnedBy: number,
	...corners: (readonly [x: number, y: number])[]
): void {
	const [cos, sin] = [Math.cos(turnedBy), Math.sin(turnedBy)];
	for (const [at, [x, y]] of corners.entries()) {
		const place = [x * cos - y * sin, x * sin + y * cos] as const;
		if (at) context.lineTo(...place);
		else context.moveTo(...place);
	}
	context.closePath();
}
