/** Reckons with the values of what effects change. */

import type { AnimatedValue, Attribute } from './attributes';
import { colorParser, HSLColor, RGBColor } from './colors';
import { type AnimationVariables, parseFormula } from './formula';

/** Texts have no values between two of them. */
export function canMix(value: AnimatedValue): boolean {
	return typeof value !== 'string';
}

/** How colours go from one to another: by their channels, or around the circle of hues. */
export type HueDirection = 'clockwise' | 'counterClockwise';

export function mix(
	from: AnimatedValue,
	to: AnimatedValue,
	time: number,
	hues?: HueDirection,
): AnimatedValue {
	if (from instanceof HSLColor && to instanceof HSLColor) {
		return HSLColor.interpolate(from, to, time, hues === 'counterClockwise');
	}
	if (from instanceof RGBColor && to instanceof RGBColor) return RGBColor.interpolate(from, to, time);
	if (typeof from === 'number' && typeof to === 'number') return from * (1 - time) + to * time;
	if (isPair(from) && isPair(to)) return from.map((value, i) => value * (1 - time) + to[i] * time);
	return time < 1 ? from : to;
}

/** `times` as much is added. */
export function add(value: AnimatedValue, more: AnimatedValue, times = 1): AnimatedValue {
	if (value instanceof HSLColor && more instanceof HSLColor) return value.add(more.scale(times));
	if (value instanceof RGBColor && more instanceof RGBColor) return value.add(more.scale(times));
	if (typeof value === 'number' && typeof more === 'number') return value + more * times;
	if (isPair(value) && isPair(more)) return value.map((part, i) => part + more[i] * times);
	return value;
}

const isPair = (value: AnimatedValue): value is readonly number[] => Array.isArray(value);

/** Throws for what is no such value. */
export function readValue(
	text: string,
	kind: Attribute['kind'],
	variables: AnimationVariables,
	hues?: HueDirection,
): AnimatedValue {
	if (kind === 'text') return text;
	if (kind === 'number') return parseFormula(text)(variables);
	if (kind === 'pair') {
		const [across, down] = text.split(',').map((part) => parseFormula(part)(variables));
		if (down === undefined) throw new Error(`"${text}" is no pair of values`);
		return [across, down];
	}
	const color = colorParser(text);
	if (!color) throw new Error(`"${text}" is no colour`);
	return inSpace(color, hues);
}

/** As the way between colours needs it. */
export function inSpace(value: AnimatedValue, hues: HueDirection | undefined): AnimatedValue {
	if (hues && value instanceof RGBColor) return value.convertToHSL();
	return !hues && value instanceof HSLColor ? value.convertToRGB() : value;
}
