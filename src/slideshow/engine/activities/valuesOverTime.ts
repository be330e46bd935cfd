/** The value that an effect gives to what it changes, at each moment. */

import type { AnimationNodeInfo } from '../../../protocol/slides/animations';
import type { AnimatedElement } from '../elements/AnimatedElement';
import type { AnimatedValue, Attribute } from '../elements/attributes';
import { type AnimationVariables, parseFormula } from '../elements/formula';
import { add, canMix, type HueDirection, inSpace, mix, readValue } from '../elements/values';
import type { Moment } from './course';

export interface ValuesOverTime {
	/** When the next value begins. */
	times: readonly number[];
	/** It jumps from value to value. */
	isStepped: boolean;
	at(moment: Moment): AnimatedValue;
}

/**
 * Reads the element once, here: its present value and its box. `at` works only with what was read,
 * so changes that the effect itself makes to the element don't shift its values while it plays.
 */
export function valuesOverTime(
	info: AnimationNodeInfo,
	attribute: Attribute,
	element: AnimatedElement,
): ValuesOverTime {
	const variables = variablesOf(element);
	const hues = huesOf(info);
	const read = (text: string) => readValue(text, attribute.kind, variables, hues);
	const values = valuesOf(info, inSpace(attribute.get(element), hues), read);
	// The first value decides for all: if it can't be mixed, the others aren't either, and the
	// times are laid out for jumps.
	const isStepped = info.nodeName === 'Set' || info.calcMode === 'Discrete' || !canMix(values[0]);
	const times = timesOf(info, values.length, isStepped);
	const formula = info.formula && attribute.kind === 'number' ? parseFormula(info.formula) : undefined;
	const addsUp = info.accumulate === 'sum';
	return {
		times,
		isStepped,
		at({ time, repeat }) {
			let value = valueAt(values, times, time, isStepped, hues);
			// Before the formula, so that its `$` already holds the sum.
			if (addsUp) value = add(value, values.at(-1)!, repeat);
			return formula ? formula({ ...variables, $: value as number }) : value;
		},
	};
}

/** From where it is, if nothing else is said. */
function valuesOf(
	{ nodeName, values, from, to, by }: AnimationNodeInfo,
	now: AnimatedValue,
	read: (text: string) => AnimatedValue,
): AnimatedValue[] {
	if (nodeName === 'Set') return [read(to ?? '')];
	if (values) return values.split(';').map(read);
	const start = from ? read(from) : now;
	// Between texts there is nothing: it takes the new one at once.
	if (to) return from || canMix(now) ? [start, read(to)] : [read(to)];
	// `by` is a distance from the start and not a value to arrive at.
	return by ? [start, add(start, read(by))] : [start];
}

function timesOf({ keyTimes }: AnimationNodeInfo, count: number, isStepped: boolean): number[] {
	if (!keyTimes) {
		// Three values that jump begin at 0, 1/3 and 2/3, so the last one gets its share of the
		// time too. Three that blend sit at 0, 1/2 and 1. The lower limit of 1 keeps a single
		// value from dividing 0 by 0.
		const gaps = isStepped ? count : Math.max(1, count - 1);
		return Array.from({ length: count }, (_, i) => i / gaps);
	}
	const times = keyTimes.split(';').map(Number);
	// Text that is no number becomes NaN, fails the comparison and is refused as well.
	const isRising = times.every((time, i) => time <= 1 && (i === 0 ? time === 0 : time >= times[i - 1]));
	if (times.length !== count || !isRising) throw new Error(`"${keyTimes}" are no times for ${count} values`);
	return times;
}

function valueAt(
	values: readonly AnimatedValue[],
	times: readonly number[],
	time: number,
	isStepped: boolean,
	hues: HueDirection | undefined,
): AnimatedValue {
	// The last start that has come wins. Of two equal times the later value counts, and so the gap
	// that is divided by below is never 0.
	const at = Math.max(
		0,
		times.findLastIndex((start) => start <= time),
	);
	if (isStepped || at === values.length - 1) return values[at];
	return mix(values[at], values[at + 1], (time - times[at]) / (times[at + 1] - times[at]), hues);
}

function huesOf(info: AnimationNodeInfo): HueDirection | undefined {
	if (info.nodeName !== 'AnimateColor' || info.colorInterpolation !== 'hsl') return undefined;
	return info.colorInterpolationDirection === 'counterClockwise' ? 'counterClockwise' : 'clockwise';
}

/**
 * Parts of the slide, with x and y for the middle of the box: at 2000, 1000 wide, on a slide of
 * 10000, the width is 0.1 and x is 0.25.
 */
function variablesOf({ box, place }: AnimatedElement): AnimationVariables {
	const { slideWidth, slideHeight } = place;
	return {
		width: box.width / slideWidth,
		height: box.height / slideHeight,
		x: (box.x + box.width / 2) / slideWidth,
		y: (box.y + box.height / 2) / slideHeight,
	};
}
