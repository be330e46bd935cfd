/** What effects can change of an object, by the names that their descriptions have for it. */

import type { AnimatedElement } from './AnimatedElement';
import { HSLColor, type RGBColor } from './colors';
import type { ElementState, FontLook } from './ElementState';

/** Pairs are for the size and the place: across, and down. */
export type AnimatedValue = number | readonly number[] | string | RGBColor | HSLColor;

export interface Attribute<Value extends AnimatedValue = AnimatedValue> {
	kind: 'number' | 'pair' | 'color' | 'text';
	get(element: AnimatedElement): Value;
	set(element: AnimatedElement, value: Value): void;
}

/**
 * Keeps the keys of ElementState whose values are numbers, such as moveX or opacity. The others
 * become never and drop out of the union; "-?" takes away the optional mark, which would otherwise
 * let undefined in.
 */
type NumberKey = {
	[Key in keyof ElementState]-?: ElementState[Key] extends number ? Key : never;
}[keyof ElementState];

/**
 * For what the state holds as it is, with no measure to convert and no range to keep.
 */
const plain = (key: NumberKey): Attribute<number> => ({
	kind: 'number',
	get: ({ state }) => state[key],
	set: (element, value) => element.change({ [key]: value }),
});

/** Where its middle is, as a part of the slide. */
const place = (side: 'x' | 'y'): Attribute<number> => {
	// The names of the fields are chosen once for each side, so that reading and writing use the
	// same three.
	const [move, length, slide] =
		side === 'x'
			? (['moveX', 'width', 'slideWidth'] as const)
			: (['moveY', 'height', 'slideHeight'] as const);
	// The middle of the object where the document puts it, before any effect moves it.
	const middle = ({ box }: AnimatedElement) => box[side] + box[length] / 2;
	return {
		kind: 'number',
		// With a box at 1000 that is 400 wide, the middle is 1200. Moved by 1200 on a slide of
		// 4800, it reads as (1200 + 1200) / 4800 = 0.5.
		get: (element) => (middle(element) + element.state[move]) / element.place[slide],
		// The reverse of get: 0.5 on that slide gives 0.5 * 4800 - 1200 = 1200. The value is a
		// place and not a distance, so the object's own middle has to come off.
		set: (element, value) => element.change({ [move]: value * element.place[slide] - middle(element) }),
	};
};

/** Something that is as flat as a line could never be seen again. */
const LEAST_SCALE = 1e-5;
/**
 * An exact 0 passes, and so does a mirrored object's negative factor. Only what lies between is
 * pushed out to the limit with its sign kept: -0.000001 becomes -0.00001.
 */
const scaleFrom = (factor: number) =>
	factor !== 0 && Math.abs(factor) < LEAST_SCALE ? Math.sign(factor) * LEAST_SCALE : factor;

/** As a part of the slide. A line has no width that could be scaled. */
const size = (side: 'width' | 'height'): Attribute<number> => {
	const [scale, slide] =
		side === 'width' ? (['scaleX', 'slideWidth'] as const) : (['scaleY', 'slideHeight'] as const);
	return {
		kind: 'number',
		// The width or height as it is now, so an earlier scale counts: 400 wide at a scale of 3
		// on a slide of 4800 reads as 0.25.
		get: ({ box, state, place: on }) => (box[side] * state[scale]) / on[slide],
		set(element, value) {
			const own = element.box[side];
			// Without a length of its own the division would give infinity or NaN, so the scale
			// stays as it was. Otherwise 0.25 of a slide of 4800 for a width of 400 gives a scale
			// of 3.
			if (own) element.change({ [scale]: scaleFrom((value * element.place[slide]) / own) });
		},
	};
};

/**
 * Several parts can share one attribute, as for dimcolor: the first is the one that is read, and
 * all of them get the same colour.
 */
const color = (...parts: ('fillColor' | 'lineColor' | 'fontColor')[]): Attribute<RGBColor | HSLColor> => ({
	kind: 'color',
	get: (element) => element.colorOf(parts[0]),
	set(element, value) {
		// The state holds RGB colours only, while an animation around the circle of hues hands
		// over HSL ones.
		const rgb = value instanceof HSLColor ? value.convertToRGB() : value;
		element.change(Object.fromEntries(parts.map((part) => [part, rgb])));
	},
});

const font = (key: 'weight' | 'posture' | 'underline' | 'name'): Attribute<string> => ({
	kind: 'text',
	get: ({ state }) => state.font[key],
	set: (element, value) => changeFont(element, { [key]: value }),
});

/**
 * The rest of the look is copied into a new object. The old one may belong to a state that was
 * kept, so it must not be written to.
 */
function changeFont(element: AnimatedElement, changes: Partial<FontLook>): void {
	element.change({ font: { ...element.state.font, ...changes } });
}

/** Nothing draws these. */
const solid: Attribute<string> = { kind: 'text', get: () => 'solid', set() {} };

/**
 * Declared ahead of the tables because the translate transform uses the same two attributes.
 */
const x = place('x');
const y = place('y');

const attributes = {
	x,
	y,
	width: size('width'),
	height: size('height'),
	opacity: {
		...plain('opacity'),
		// Stands behind the spread so that it replaces the plain setter. Sums of effects can leave
		// the range: 1.3 is stored as 1, and -0.2 as 0.
		set: (element: AnimatedElement, value: number) =>
			element.change({ opacity: Math.min(1, Math.max(0, value)) }),
	},
	visibility: {
		kind: 'text',
		get: ({ state }) => (state.isVisible ? 'visible' : 'hidden'),
		// Any text other than exactly "visible" hides the object.
		set: (element, value) => element.change({ isVisible: value === 'visible' }),
	} satisfies Attribute<string>,
	rotate: plain('rotation'),
	skewx: plain('skewX'),
	skewy: plain('skewY'),
	fillstyle: solid,
	linestyle: solid,
	fillcolor: color('fillColor'),
	linecolor: color('lineColor'),
	charcolor: color('fontColor'),
	charheight: {
		kind: 'number',
		get: ({ state }) => state.font.scale,
		set: (element, value) => changeFont(element, { scale: value }),
	} satisfies Attribute<number>,
	charweight: font('weight'),
	charposture: font('posture'),
	charunderline: font('underline'),
	charfontname: font('name'),
	dimcolor: color('fillColor', 'lineColor', 'fontColor'),
};

/** As transforms have them: against its own size, and with the slide as the measure. */
const transforms = {
	scale: {
		kind: 'pair',
		get: ({ state }) => [state.scaleX, state.scaleY],
		set: (element, [scaleX, scaleY]) =>
			element.change({ scaleX: scaleFrom(scaleX), scaleY: scaleFrom(scaleY) }),
	} satisfies Attribute<readonly number[]>,
	translate: {
		kind: 'pair',
		get: (element) => [x.get(element), y.get(element)],
		// Each side is written by a change of its own, and neither touches the other's offset.
		set(element, [across, down]) {
			x.set(element, across);
			y.set(element, down);
		},
	} satisfies Attribute<readonly number[]>,
	rotate: attributes.rotate,
};

/** Throws for a name that there isn't, whatever its letters' case. */
export function attributeNamed(name: string | undefined): Attribute {
	return find(attributes, name, 'attribute');
}

export function transformNamed(name: string | undefined): Attribute {
	return find(transforms, name, 'transform');
}

function find(table: object, name: string | undefined, what: string): Attribute {
	// A missing name becomes an empty key, which neither table has, so it ends in the error too.
	const key = name?.toLowerCase() ?? '';
	// Own keys only: a name such as "constructor" would otherwise be found on the prototype and
	// pass for an attribute.
	if (!Object.hasOwn(table, key)) throw new Error(`There is no ${what} "${name}"`);
	return table[key as keyof typeof table];
}
