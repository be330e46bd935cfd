/** The effects that people choose from, and what each does with its target in a show. */

import { CurvePolygon2D } from '../../../src/geometry/curves/CurvePolygon2D';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../../src/geometry/paths/PathGeometry';
import type { AnimationNodeInfo } from '../../../src/protocol/slides/animations';

interface Preset {
	text: string;
	/** What its picture has beside the frame of the slide, which is 36 wide and 20 high. */
	path: string;
	/** An object has at most one effect of each of these from the gallery. */
	group: 'entrance' | 'emphasis' | 'exit' | 'motion';
	/** Seconds that it usually takes. Without them it is done at once. */
	duration?: number;
	nodes(dur: string, target: { isText: boolean }): AnimationNodeInfo[];
}

const setVisibility = (to: 'visible' | 'hidden', begin?: string): AnimationNodeInfo => ({
	nodeName: 'Set',
	attributeName: 'visibility',
	to,
	begin,
	dur: '0.01',
});
const show = setVisibility('visible');
const hide = (begin?: string) => setVisibility('hidden', begin);

const animate = (
	attributeName: string,
	dur: string,
	change: Partial<AnimationNodeInfo>,
): AnimationNodeInfo => ({
	nodeName: 'Animate',
	attributeName,
	dur,
	...change,
});
const scale = (dur: string, to: string, from?: string): AnimationNodeInfo => ({
	nodeName: 'AnimateTransform',
	transformType: 'scale',
	from,
	to,
	dur,
});

const filter = (transitionType: string, transitionSubType: string, dur: string): AnimationNodeInfo => ({
	nodeName: 'TransitionFilter',
	transitionType,
	transitionSubType,
	transitionMode: 'in',
	dur,
});

const BELOW = '1+height/2';
const ACCENT = '#e8710a';

/** By their names in stored effects, as the gallery has them. */
export const presets: Readonly<Record<string, Preset>> = {
	appear: { text: 'Appear', path: 'M8 8h20v4H8z', group: 'entrance', nodes: () => [show] },
	fade: {
		text: 'Fade In',
		path: 'M8 8h8v4H8zM18 8h4v4h-4zM24 8h2v4h-2z',
		group: 'entrance',
		duration: 0.5,
		nodes: (dur) => [show, filter('Fade', 'CrossFade', dur)],
	},
	fly: {
		text: 'Fly In',
		path: 'M8 4h20v4H8zM16 18v-4h-4l6-5 6 5h-4v4z',
		group: 'entrance',
		duration: 0.5,
		nodes: (dur) => [show, animate('y', dur, { values: `${BELOW};y`, keyTimes: '0;1' })],
	},
	wipe: {
		text: 'Wipe In',
		path: 'M8 8h12v4H8zM22 5l6 5-6 5z',
		group: 'entrance',
		duration: 0.5,
		nodes: (dur) => [show, filter('BarWipe', 'LeftToRight', dur)],
	},
	zoom: {
		text: 'Zoom In',
		path: 'M15 9h6v2h-6zM4 3h5v2H6v3H4zM32 17h-5v-2h3v-3h2z',
		group: 'entrance',
		duration: 0.5,
		nodes: (dur) => [show, scale(dur, '1,1', '0,0')],
	},
	grow: {
		text: 'Grow',
		path: 'M14 8h8v4h-8zM6 4h24v12H6zM8 6v8h20V6z',
		group: 'emphasis',
		duration: 1,
		nodes: (dur) => [scale(dur, '1.5,1.5')],
	},
	spin: {
		text: 'Spin',
		path: 'M18 3a7 7 0 1 0 7 7h-2a5 5 0 1 1-5-5v3l5-4-5-4z',
		group: 'emphasis',
		duration: 1,
		nodes: (dur) => [{ nodeName: 'AnimateTransform', transformType: 'rotate', by: '360', dur }],
	},
	color: {
		text: 'Change Color',
		path: 'M8 5h9v10H8zM19 5h1v10h-1zM22 5h1v10h-1zM25 5h3v10h-3z',
		group: 'emphasis',
		duration: 1,
		nodes: (dur, { isText }) => [
			{
				nodeName: 'AnimateColor',
				attributeName: isText ? 'charColor' : 'fillColor',
				to: ACCENT,
				colorInterpolation: 'rgb',
				dur,
			},
		],
	},
	disappear: {
		text: 'Disappear',
		path: 'M8 8h20v1H8zM8 11h20v1H8zM8 8h1v4H8zM27 8h1v4h-1z',
		group: 'exit',
		nodes: () => [hide()],
	},
	fadeout: {
		text: 'Fade Out',
		path: 'M10 8h2v4h-2zM14 8h4v4h-4zM20 8h8v4h-8z',
		group: 'exit',
		duration: 0.5,
		nodes: (dur) => [{ ...filter('Fade', 'CrossFade', dur), transitionMode: 'out' }, hide(dur)],
	},
	flyout: {
		text: 'Fly Out',
		path: 'M8 3h20v4H8zM16 9v4h-4l6 5 6-5h-4V9z',
		group: 'exit',
		duration: 0.5,
		nodes: (dur) => [animate('y', dur, { to: BELOW }), hide(dur)],
	},
	motion: {
		text: 'Motion Path',
		path: 'M4 14h4v4H4zM9 13q2-9 15-8V2l7 4.5-7 4.500V8Q13 7 11 14z',
		group: 'motion',
		duration: 2,
		// Its way is its own.
		nodes: (dur) => [{ nodeName: 'AnimateMotion', dur }],
	},
};

/** Nothing for names that there aren't. */
export function presetOf(kind: string): Preset | undefined {
	return Object.hasOwn(presets, kind) ? presets[kind] : undefined;
}

export function durationOf({ kind, duration }: { kind: string; duration?: number }): number {
	const usual = presetOf(kind)?.duration;
	return usual === undefined ? 0 : (duration ?? usual);
}

/** As shows take it, in parts of the slide. */
export function wayOf(path: readonly PathPolygon[], slide: { width: number; height: number }): string {
	const toParts = Matrix2D.IDENTITY.scale(1 / slide.width, 1 / slide.height);
	return path
		.map((polygon) => mapped(polygon, toParts))
		.map(({ points, closed }) => CurvePolygon2D.fromRun(points, closed).toSvgPath())
		.join('');
}
