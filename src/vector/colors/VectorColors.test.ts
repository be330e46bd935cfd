/*
 * Pins the colour arithmetic with fixed pairs of input and result: what counts as dark, what lines
 * and fills become on a dark ground, and how colours are mixed, written and read from the view.
 */
import { expect, test } from 'vitest';
import {
	blend,
	documentBackground,
	format,
	getDarkVariant,
	getLightVariant,
	isDark,
	view,
} from './VectorColors';

// #9E9E9E has a luminance of 87.2 out of 255, rounded down to the limit of 87; #9F9F9F has 88.4.
// #729fcf would be dark, too, but is exempt.
test.each([
	['#9E9E9E', true],
	['#9F9F9F', false],
	['#729fcf', false],
	['#FF0000', true],
	['auto', false],
	['#000', false],
	[' #000000', false],
	['#00000000', false],
	[undefined, false],
])('%s is dark: %s', (color, dark) => {
	expect(isDark(color)).toBe(dark);
});

test.each([
	['#000000', '#FFFFFF'],
	['#FFFFFF', '#BCBCBC'],
	['#808080', '#F2F2F2'],
	['#FF0000', '#FFA3A3'],
	['#0000FF', '#B5B5FF'],
	['#FFFF00', '#C2C200'],
	['#00FF00', '#00DA00'],
	['auto', 'auto'],
])('on a dark ground the line %s becomes %s', (color, light) => {
	expect(getLightVariant(color)).toBe(light);
});

test.each([
	['#FFFFFF', '#1E1E1E', '#1E1E1E'],
	['#FFFF00', '#1E1E1E', '#636300'],
	['#C0C0C0', '#1E1E1E', '#6B6B6B'],
	['#729FCF', '#1E1E1E', '#5A7FA6'],
	['#FF0000', '#1E1E1E', '#FF0000'],
	['#FFFFFF', '#000000', '#000000'],
	['#FFFFFF', 'none', '#000000'],
	['#FFFFFF', '#FFFFFF', '#7C7C7C'],
])('the fill %s on %s becomes %s', (color, background, dark) => {
	// White takes the luminance of the background, capped at 0.2, so on white it becomes #7C7C7C.
	expect(getDarkVariant(color, background)).toBe(dark);
});

test('colours are mixed and written, and the background is that of the view', () => {
	expect(blend('#FF0000', '#0000FF', 0.25)).toBe('#BF0040');
	expect(blend('auto', '#0000FF', 0.25)).toBe('auto');
	expect(format({ r: 1.2, g: -0.1, b: 0.5 })).toBe('#FF0080');

	expect(documentBackground()).toBe('#FFFFFF');
	view.background = () => ' #1e1e1e ';
	expect(documentBackground()).toBe('#1e1e1e');
	view.background = () => 'black';
	expect(documentBackground()).toBe('#FFFFFF');
	// The view object is shared by the whole module, so the reader is taken out again.
	view.background = undefined;
});
