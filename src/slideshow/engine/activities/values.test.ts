/*
 * Checks the arithmetic behind animated values, mostly with tables of inputs and results:
 * formulas, colours written as text, the mixing of hues, and the moment of a course at a given
 * second. No slide and no running clock are needed, as the tested functions get what they work on
 * as arguments.
 */
import { expect, test } from 'vitest';
import { colorParser, HSLColor, RGBColor } from '../elements/colors';
import { parseFormula } from '../elements/formula';
import { mix } from '../elements/values';
import { type Course, momentAt } from './course';

const variables = { width: 0.2, height: 0.2, x: 0.2, y: 0.4, $: 3 };

test.each([
	['x + width/2', 0.3],
	['2*-1', -2],
	['-(y-x)*$', -0.6],
	['max(1, min(2 ,$))+abs(-.5)', 2.5],
	['e', Math.E],
	['1e3', 'Unexpected character in animation expression: e'],
	['(1', 'Expected ) in animation expression at position 2'],
	['+1', 'Unknown identifier in animation expression: '],
	['constructor', 'Unknown identifier in animation expression: constructor'],
])('the formula "%s" gives %s', (text, result) => {
	// Parsing and evaluating sit in one function, so an error from either counts. `toThrow` with a
	// text asks only that the message contains it.
	const evaluate = () => parseFormula(text)(variables);
	if (typeof result === 'string') expect(evaluate).toThrow(result);
	else expect(evaluate()).toBeCloseTo(result);
});

// Half of 255 is 127.5 and shows as 128, 510 is cut to 255, and a hue below 0 is accepted.
test.each([
	['#ff8000', 'rgb(255,128,0)'],
	['rgb( 255 , 0,510)', 'rgb(255,0,255)'],
	['rgb(100%,50%,0%)', 'rgb(255,128,0)'],
	['hsl(120,100%,50%)', 'rgb(0,255,0)'],
	['hsl(-30,0%,50%)', 'rgb(128,128,128)'],
	['red', undefined],
	['#f00', undefined],
])('the colour "%s" is %s', (text, shown) => {
	const color = colorParser(text);
	expect((color instanceof HSLColor ? color.convertToRGB() : color)?.toString()).toBe(shown);
});

test('colours go around the circle of hues the way that they are told', () => {
	const hue = (from: number, to: number, direction: 'clockwise' | 'counterClockwise') =>
		(mix(new HSLColor(from, 1, 0.5), new HSLColor(to, 1, 0.5), 0.5, direction) as HSLColor).hue;
	// Clockwise lowers the hue: from 10 down to 50 is 320 degrees, and half of them lead to -150,
	// which is 210.
	expect([hue(10, 50, 'clockwise'), hue(10, 50, 'counterClockwise')]).toEqual([210, 30]);
	expect([hue(50, 10, 'clockwise'), hue(50, 10, 'counterClockwise')]).toEqual([30, 210]);
	const orange = new RGBColor(1, 0.5, 0);
	expect(orange.convertToHSL().convertToRGB().toString()).toBe(orange.toString());
});

const once: Course = { duration: 2, repeatCount: 1, accelerate: 0, decelerate: 0, autoReverse: false };
// For 'slowly off', 0.5 of 2 seconds is a quarter of the way. The top speed is 1 / (1 - 0.25 -
// 0.25) = 2, which gives 2 * 0.25 * 0.25 / (2 * 0.5) = 0.125.
test.each([
	['half way', 1, {}, 0.5, 0],
	['the end', 9, {}, 1, 0],
	['the second time', 3, { repeatCount: 2 }, 0.5, 1],
	['the end of the second time', 4, { repeatCount: 2 }, 1, 1],
	['half of the last time', 9, { repeatCount: 1.5 }, 0.5, 1],
	['on the way back', 3, { autoReverse: true }, 0.5, 0],
	['back', 4, { autoReverse: true }, 0, 0],
	['slowly off', 0.5, { accelerate: 0.5, decelerate: 0.5 }, 0.125, 0],
	['slowly home', 1.5, { accelerate: 0.5, decelerate: 0.5 }, 0.875, 0],
])('%s', (_name, seconds, changes, time, repeat) => {
	const moment = momentAt(seconds, { ...once, ...changes });
	expect([moment.time, moment.repeat]).toEqual([expect.closeTo(time), repeat]);
});
