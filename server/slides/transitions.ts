/** The ways in which slides come in a show, as the gallery offers them. Each may come from several sides or in several forms. */

import type { SlideInfo } from '../../src/protocol/slides/show';
import type { SlideEffects } from './effects';

/**
 * A slide's effects pick a way by its index in `ways`, not by its words. Inserting or moving an
 * entry therefore changes what a number already kept with a slide means: under `fade`, 1 is
 * through black and 2 is through white.
 */
interface Way {
	text: string;
	/**
	 * Need not be unique within a transition. Both fades through a colour have `FadeOverColor` and
	 * differ in `color`, and opposite wipes have the same one and differ in `isReversed`.
	 */
	subtype: string;
	/**
	 * Left out, it counts as forward.
	 */
	isReversed?: boolean;
	color?: string;
}

/**
 * `type` alone does not tell transitions apart: `cover` and `uncover` agree in type and subtypes,
 * and differ only in the direction of their ways.
 */
export interface Transition {
	text: string;
	/** What its picture has beside the frame of the slide, which is 36 wide and 20 high. */
	path: string;
	type: string;
	/**
	 * The first is also the fallback for a missing or unknown choice. Only `none` has an empty
	 * list, which is how `describeTransition` knows that there is nothing to describe.
	 */
	ways: Way[];
}

/**
 * The words have a space and the subtype has none: `from('Left')` gives "From Left" and
 * `FromLeft`.
 */
const from = (start: 'Left' | 'Right' | 'Top' | 'Bottom') => ({
	text: `From ${start}`,
	subtype: `From${start}`,
});
/**
 * `push` and `cover` hold this very array, so changing it in place would change both. `uncover`
 * copies each entry before it adds `isReversed`, which keeps the other two forward.
 */
const sides = [from('Left'), from('Right'), from('Top'), from('Bottom')];
/**
 * A new list with a single entry, so that any stored index ends at it. Calls of `inSpace` spread
 * the list, as that function takes its ways as separate arguments.
 */
const one = (subtype = 'Default'): Way[] => [{ text: '', subtype }];
/**
 * Both entries share the subtype, and "In" is the same movement played in reverse. `boxes` does
 * not use this, because its two ways have subtypes of their own and both run forward.
 */
const outAndIn = (subtype: string): Way[] => [
	{ text: 'Out', subtype },
	{ text: 'In', subtype, isReversed: true },
];
/**
 * Shared by `split`, `blinds` and `bars`. `venetian` offers the same words but spells out its own
 * list, since its subtypes are others.
 */
const bothWays: Way[] = [
	{ text: 'Vertical', subtype: 'Vertical' },
	{ text: 'Horizontal', subtype: 'Horizontal' },
];
/**
 * All of these go out under one type, so the subtype alone tells them apart and must not be used
 * twice among them. It need not resemble the name: `honeycomb` is sent as `Heart`.
 */
const inSpace = (text: string, path: string, ...ways: Way[]): Transition => ({
	text,
	path,
	type: 'MiscShapeWipe',
	ways,
});

/** By their names in stored slides. "none" is the same as nothing. */
export const transitions: Record<string, Transition> = {
	none: { text: 'None', path: '', type: 'Invalid', ways: [] },
	fade: {
		text: 'Fade',
		path: 'M4 4h6v12H4zM14 4h4v12h-4zM22 4h2v12h-2zM28 4h1v12h-1z',
		type: 'Fade',
		ways: [
			{ text: 'Smoothly', subtype: 'CrossFade' },
			{ text: 'Through Black', subtype: 'FadeOverColor', color: '#000000' },
			{ text: 'Through White', subtype: 'FadeOverColor', color: '#FFFFFF' },
		],
	},
	cut: { text: 'Hard Cut', path: 'M17 0h2v20h-2z', type: 'BarWipe', ways: one('FadeOverColor') },
	morph: {
		text: 'Morph',
		path: 'M5 5h8v8H5zM27 9a4 4 0 1 0 0 .1zM14 8h5v2h-5z',
		type: 'Fade',
		ways: [
			{ text: 'Objects', subtype: 'Morph' },
			{ text: 'Words', subtype: 'MorphByWord' },
			{ text: 'Characters', subtype: 'MorphByCharacter' },
		],
	},
	wipe: {
		text: 'Wipe',
		path: 'M0 0h18v20H0z',
		type: 'BarWipe',
		ways: [
			{ text: 'From Left', subtype: 'LeftToRight' },
			{ text: 'From Right', subtype: 'LeftToRight', isReversed: true },
			{ text: 'From Top', subtype: 'TopToBottom' },
			{ text: 'From Bottom', subtype: 'TopToBottom', isReversed: true },
		],
	},
	push: { text: 'Push', path: 'M0 0h8v20H0zM14 8h8V4l8 6-8 6v-4h-8z', type: 'PushWipe', ways: sides },
	cover: { text: 'Cover', path: 'M0 0h22v20H0zM26 8h4v4h-4z', type: 'SlideWipe', ways: sides },
	uncover: {
		text: 'Uncover',
		path: 'M14 0h22v20H14zM6 8h4v4H6z',
		type: 'SlideWipe',
		ways: sides.map((side) => ({ ...side, isReversed: true })),
	},
	comb: {
		text: 'Comb',
		path: 'M0 0h22v5H0zM14 5h22v5H14zM0 10h22v5H0zM14 15h22v5H14z',
		type: 'PushWipe',
		ways: [
			{ text: 'Horizontal', subtype: 'CombHorizontal' },
			{ text: 'Vertical', subtype: 'CombVertical' },
		],
	},
	split: { text: 'Split', path: 'M12 0h12v20H12z', type: 'BarnDoorWipe', ways: bothWays },
	blinds: {
		text: 'Blinds',
		path: 'M0 2h36v3H0zM0 9h36v3H0zM0 16h36v3H0z',
		type: 'BlindWipe',
		ways: bothWays,
	},
	bars: {
		text: 'Bars',
		path: 'M3 0h2v20H3zM9 0h5v20H9zM18 0h1v20h-1zM25 0h6v20h-6z',
		type: 'RandomBarWipe',
		ways: bothWays,
	},
	checkerboard: {
		text: 'Checkers',
		path: 'M0 0h9v10H0zM18 0h9v10h-9zM9 10h9v10H9zM27 10h9v10h-9z',
		type: 'CheckerBoardWipe',
		ways: [
			{ text: 'Across', subtype: 'Across' },
			{ text: 'Downwards', subtype: 'Down' },
		],
	},
	dissolve: {
		text: 'Dissolve',
		path: 'M2 2h4v4H2zM12 6h4v4h-4zM24 3h4v4h-4zM6 13h4v4H6zM18 13h4v4h-4zM30 12h4v4h-4z',
		type: 'Dissolve',
		ways: one(),
	},
	circle: {
		text: 'Circle',
		path: 'M18 3a7 7 0 1 0 0 14a7 7 0 1 0 0-14z',
		type: 'EllipseWipe',
		ways: outAndIn('Circle'),
	},
	oval: {
		text: 'Oval',
		path: 'M18 2a4 8 0 1 0 0 16a4 8 0 1 0 0-16z',
		type: 'EllipseWipe',
		ways: outAndIn('Vertical'),
	},
	box: { text: 'Box', path: 'M10 5h16v10H10z', type: 'IrisWipe', ways: outAndIn('Rectangle') },
	diamond: { text: 'Diamond', path: 'M18 2l12 8-12 8-12-8z', type: 'IrisWipe', ways: outAndIn('Diamond') },
	boxes: {
		text: 'Boxes',
		path: 'M5 3h8v5H5zM23 3h8v5h-8zM5 12h8v5H5zM23 12h8v5h-8z',
		type: 'FourBoxWipe',
		ways: [
			{ text: 'Out', subtype: 'CornersOut' },
			{ text: 'Corners', subtype: 'CornersIn' },
		],
	},
	wheel: {
		text: 'Wheel',
		path: 'M18 10V0h18v10z',
		type: 'PineWheelWipe',
		ways: [
			{ text: '1 Spoke', subtype: '1Blade' },
			{ text: '2 Spokes', subtype: '2BladeVertical' },
			{ text: '3 Spokes', subtype: '3Blade' },
			{ text: '4 Spokes', subtype: '4Blade' },
			{ text: '8 Spokes', subtype: '8Blade' },
		],
	},
	wedge: { text: 'Wedge', path: 'M18 10l12 10H6z', type: 'FanWipe', ways: one('CenterTop') },
	diagonal: {
		text: 'Diagonal',
		path: 'M0 0h30v5H0zM0 5h22v5H0zM0 10h14v5H0zM0 15h6v5H0z',
		type: 'WaterfallWipe',
		ways: [
			{ text: 'From Top Left', subtype: 'HorizontalLeft' },
			{ text: 'From Top Right', subtype: 'HorizontalRight' },
			{ text: 'From Bottom Right', subtype: 'HorizontalLeft', isReversed: true },
			{ text: 'From Bottom Left', subtype: 'HorizontalRight', isReversed: true },
		],
	},
	newsflash: { text: 'News Flash', path: 'M12 3l16 5-4 9-16-5z', type: 'Zoom', ways: one('RotateIn') },
	cube: inSpace(
		'Cube',
		'M4 4l14 3v9L4 19zM18 7l14-3v15l-14-3z',
		{ text: 'Outside', subtype: 'CornersOut' },
		{ text: 'Inside', subtype: 'CornersIn' },
	),
	fall: inSpace('Fall', 'M4 12h28l4 8H0z', ...one('LeftToRight')),
	turnaround: inSpace('Turn Around', 'M12 3l12 3v8l-12 3z', ...one('TopToBottom')),
	turndown: inSpace('Turn Down', 'M0 0l30 8-4 12L0 12z', ...one('TopRight')),
	iris: inSpace('Iris', 'M18 4l6 4v5l-6 4-6-4V8z', ...one('TopLeft')),
	rochade: inSpace('Rochade', 'M3 3h13v9H3zM20 8h13v9H20z', ...one('BottomRight')),
	venetian: inSpace(
		'3D Venetian',
		'M2 2l4 2v12l-4 2zM14 2l4 2v12l-4 2zM26 2l4 2v12l-4 2z',
		{ text: 'Vertical', subtype: 'BottomLeft' },
		{ text: 'Horizontal', subtype: 'TopCenter' },
	),
	static: inSpace('Static', 'M2 3h8v1H2zM14 6h12v1H14zM5 10h16v1H5zM20 14h14v1H20z', ...one('RightCenter')),
	finedissolve: inSpace(
		'Fine Dissolve',
		'M4 4h1v1H4zM10 8h1v1h-1zM18 5h1v1h-1zM24 12h1v1h-1zM30 7h1v1h-1zM14 15h1v1h-1z',
		...one('BottomCenter'),
	),
	vortex: inSpace('Vortex', 'M18 4a6 6 0 1 1-6 6h3a3 3 0 1 0 3-3z', ...one('Vertical')),
	ripple: inSpace('Ripple', 'M18 2a8 8 0 1 0 .1 0zM18 5a5 5 0 1 1-.1 0z', ...one('Horizontal')),
	circles: inSpace('Circles', 'M10 6a4 4 0 1 0 .1 0zM26 6a4 4 0 1 0 .1 0z', ...one('Circle')),
	helix: inSpace('Helix', 'M4 2h28v3H4zM8 7h20v3H8zM14 12h8v3h-8z', ...one('FanOutHorizontal')),
	tiles: inSpace('Tiles', 'M2 2h9v7H2zM14 2h9v7h-9zM2 11h9v7H2zM26 11h8v7h-8z', ...one('Across')),
	glitter: inSpace('Glitter', 'M8 4l2 3-2 3-2-3zM20 8l2 3-2 3-2-3zM29 3l2 3-2 3-2-3z', ...one('Diamond')),
	honeycomb: inSpace('Honeycomb', 'M10 3l4 2v5l-4 2-4-2V5zM22 8l4 2v5l-4 2-4-2v-5z', ...one('Heart')),
	airplane: inSpace('Airplane', 'M4 12l28-9-9 14-5-4-4 4v-5z', ...one('Airplane')),
	drape: inSpace('Curtains', 'M0 0h10q-1 12-10 20zM36 0H26q1 12 10 20z', ...one('Drape')),
};

/**
 * Slides without a transition are treated as having `none`, and an unknown name gives an empty
 * list as well. What comes back is the table's own array, so callers must not change it.
 */
export function waysOf({ transition = 'none' }: SlideEffects): Way[] {
	// A plain lookup would also find what each object inherits, such as `constructor`, which has
	// no `ways`. Asking for an own key keeps such names among the unknown ones.
	return Object.hasOwn(transitions, transition) ? transitions[transition].ways : [];
}

/** In seconds. A hard cut is dark all that time. */
export function durationOf({ duration, transition }: SlideEffects): string {
	// A duration that is given wins even for a hard cut, and "0" is kept, because `??` only steps
	// in for null and undefined.
	return duration ?? (transition === 'cut' ? '0.1' : '1');
}

/** As shows take it. */
export function describeTransition(effects: SlideEffects): Partial<SlideInfo> {
	const ways = waysOf(effects);
	// No choice counts as 0. A number beyond the list, or words that are no number, find nothing
	// and fall back to the first way: for `wipe`, 3 is "From Bottom", but 4 ends at "From Left".
	const way = ways[Number(effects.way || 0)] ?? ways[0];
	// Reached for `none` and for unknown names. The empty object adds no field to what is told of
	// the slide.
	if (!way) return {};
	// The `!` holds because a way was found: a missing transition is read as `none`, which has no
	// ways and has returned above.
	const { text, type } = transitions[effects.transition!];
	// For example, `wipe` with way 1 and no duration gives `BarWipe`, `LeftToRight`, "reverse", 1
	// second and the label "Wipe", with the colour undefined.
	return {
		transitionType: type,
		transitionSubType: way.subtype,
		transitionDirection: way.isReversed ? 'reverse' : 'forward',
		transitionFadeColor: way.color,
		transitionDuration: Number(durationOf(effects)),
		transitionLabel: text,
	};
}
