/** A line beside what it measures, between two help lines, with the length on it. */

import { layOut } from '../../../src/geometry/measurements/layout';
import type { Primitive } from '../../../src/protocol/vectors/primitives';
import { build } from '../../../src/vector/previews/ConnectorLine';
import { SlideLayout } from '../../slides/SlideLayout';
import type { ObjectFields } from '../fields';
import { measure } from '../measurements';
import { placeOf, textBoxOf } from '../places';
import { textOf } from './texts';

export function measurementOf(fields: ObjectFields): Primitive[] {
	const measured = measure(fields);
	const layout = measured && layOut(measured.values, measured.square);
	if (!layout) return [];
	const { square, values, text } = measured;
	const { length, pieces, line, helpLines, hasArrowsOutside, isUpsideDown } = layout;
	// Along the line the square counts in whole lengths, so twips are divided: at a length of
	// 2835, 2835 along becomes 1. Across it, one unit is a twip already and goes in as it is.
	const at = (along: number, across: number) => {
		const { x, y } = square.apply(along / length, across);
		return { x, y };
	};
	const { lineStart, lineEnd, ...plain } = fields.line ?? {};

	// With arrows outside, a piece that starts at the full length gets the end's head at its own
	// start, and a piece that ends at 0 gets the start's head at its own end. Inside, a piece from
	// 0 to the full length has both.
	const drawn = pieces.flatMap(([from, to]) => {
		// They point to the ends of what is measured, from within or from beside it.
		const [start, end] = hasArrowsOutside
			? [from === length && lineEnd, to === 0 && lineStart]
			: [from === 0 && lineStart, to === length && lineEnd];
		const look = { ...plain, ...(start && { lineStart: start }), ...(end && { lineEnd: end }) };
		return build([at(from, line), at(to, line)], look).primitives;
	});
	// The index is the end: 0 puts a help line at the start, 1 at the full length. They take the
	// plain look, without heads.
	const help = helpLines.flatMap(
		([from, to], end) => build([at(end * length, from), at(end * length, to)], plain).primitives,
	);

	const { textWidth = 0, textHeight = 0 } = values;
	const [left, right] = [layout.text.along, layout.text.along + textWidth];
	const [top, bottom] = [layout.text.across, layout.text.across + textHeight];
	// Upside down, the box begins at its opposite corner and both axes run backwards. That is a
	// half turn, not a mirror image, so the letters stay readable.
	const [corner, across, down] = isUpsideDown
		? [at(right, bottom), at(left, bottom), at(right, top)]
		: [at(left, top), at(right, top), at(left, bottom)];
	// Takes the unit square to the text's box: (1, 0) goes to the end of its upper edge, (0, 1) to
	// the lower end of its side.
	const transform = [
		across.x - corner.x,
		across.y - corner.y,
		down.x - corner.x,
		down.y - corner.y,
		corner.x,
		corner.y,
	] as const;
	const written = new SlideLayout(text, textBoxOf(transform), 'middle', 1);
	return [...drawn, ...help, ...textOf({ kind: 'text' }, placeOf(transform)!, written)];
}
