/** A row is at least as high as the texts in it, and the table as all its rows. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { SlideLayout } from '../../slides/SlideLayout';
import type { ObjectFields } from '../fields';
import type { PageObject } from '../PageObject';
import { edgesOf, sizesOf, stretched } from './lines';

export function grownToTexts(fields: ObjectFields, cells: readonly (readonly PageObject[])[]): ObjectFields {
	const { table, transform } = fields;
	const matrix = Matrix2D.fromArray(transform);
	if (!table || !matrix) return fields;
	const [width, height] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	const widths = sizesOf(table.columns).map((size) => size * width);
	const given = sizesOf(table.rows).map((size) => size * height);
	const heights = given.map((least, row) =>
		Math.max(least, ...(cells[row] ?? []).map((cell, column) => heightOf(cell, widths[column] ?? 0))),
	);
	const grown = heights.reduce((sum, size) => sum + size, 0);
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
