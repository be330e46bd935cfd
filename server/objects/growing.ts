/** What is as large as the text in it, at least. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import type { Primitive, RunPrimitive } from '../../src/protocol/vectors/primitives';
import { SlideLayout } from '../slides/SlideLayout';
import type { TextModel } from '../text/TextModel';
import type { ObjectFields } from './fields';
import type { PageObject } from './PageObject';
import { edgesOf, sizesOf, stretched, sum } from './tables/lines';
import { isShown, wholeCell } from './tables/places';

/** Twips. Longer lines are broken. */
const LONGEST_LINE = 12_000;

export function boxGrownToText(fields: ObjectFields, { paragraphs }: TextModel): ObjectFields {
	const { transform, text: { grows, insets = [] } = {} } = fields;
	const matrix = Matrix2D.fromArray(transform);
	if (!grows || !matrix) return fields;
	const [left = 0, top = 0, right = 0, bottom = 0] = insets;
	const [width, height] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	const layoutIn = (room: number) => new SlideLayout(paragraphs, { left: 0, top: 0, width: room, height: 0 });
	let inside = width - left - right;
	if (grows === 'both') {
		inside = Math.max(inside, layoutIn(LONGEST_LINE).textWidth);
	}
	const needed = layoutIn(inside).textHeight + top + bottom;
	const [across, down] = [(inside + left + right) / width, Math.max(1, needed / height)];
	return across === 1 && down === 1 ? fields : { ...fields, transform: stretched(transform, across, down) };
}

/** So that clients don't break the lines that people are typing where the box ends now. */
export function withRoomToGrow(
	{ text }: ObjectFields,
	primitives: readonly Primitive[],
): readonly Primitive[] {
	if (text?.grows !== 'both') return primitives;
	const widened = (primitive: Primitive): Primitive => {
		if (primitive.children) return { ...primitive, children: primitive.children.map(widened) };
		const isInLine = (primitive as RunPrimitive).lineWidth !== undefined;
		const room = { textAreaWidth: LONGEST_LINE, lineWidth: LONGEST_LINE };
		return isInLine ? { ...primitive, ...room } : primitive;
	};
	return primitives.map(widened);
}

/** A row is as high as the texts in it, and the table as all its rows. */
export function grownToTexts(fields: ObjectFields, cells: readonly (readonly PageObject[])[]): ObjectFields {
	const { table, transform } = fields;
	const matrix = Matrix2D.fromArray(transform);
	if (!table || !matrix) return fields;
	const [width, height] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	const widths = sizesOf(table.columns).map((size) => size * width);
	const given = sizesOf(table.rows).map((size) => size * height);
	const heights = [...given];
	// A cell over several rows needs nothing of the last one that those before have.
	const shown = cells.flatMap((ofRow, row) =>
		ofRow.flatMap((cell, column) =>
			isShown(table, { row, column }) ? { cell, ...wholeCell(table, { row, column }) } : [],
		),
	);
	for (const { cell, firstColumn, firstRow, lastColumn, lastRow } of shown.sort(
		(one, other) => one.lastRow - other.lastRow,
	)) {
		const needed = heightOf(cell, sum(widths.slice(firstColumn, lastColumn + 1)));
		heights[lastRow] = Math.max(heights[lastRow], needed - sum(heights.slice(firstRow, lastRow)));
	}
	const grown = sum(heights);
	// Parts of a twip come from the edges, which are parts of a whole.
	if (grown < height + 1) return fields;
	return {
		...fields,
		table: { ...table, rows: edgesOf(heights) },
		transform: stretched(transform, 1, grown / height),
	};
}

function heightOf({ text, fields }: PageObject, width: number): number {
	const [left = 0, top = 0, right = 0, bottom = 0] = fields.text?.insets ?? [];
	const box = { left: 0, top: 0, width: Math.max(0, width - left - right), height: 0 };
	return text ? new SlideLayout(text.paragraphs, box).textHeight + top + bottom : 0;
}
