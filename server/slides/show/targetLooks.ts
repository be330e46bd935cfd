/** Where the target of an effect lies on its layer, and the colours that effects begin from. */

import { Range2D } from '../../../src/geometry/Range2D';
import type { LayerOfTarget } from '../../../src/protocol/slides/show';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Primitive, RunPrimitive, TextParagraph } from '../../../src/protocol/vectors/primitives';
import { collect } from '../../../src/vector/text/paragraphs';
import { inkOf } from '../../objects/paint';
import { placeOf } from '../../objects/places';
import type { Target } from '../effects/targets';

/** Parts of a paragraph's height: letters reach over it. */
const OVERHANG = 0.1;

/** `entries` are all that is on the layer. */
export function lookOf(
	{ object, paragraph }: Target,
	entries: readonly VectorEntry[],
): Pick<LayerOfTarget, 'bounds' | 'colors'> {
	const [entry] = entries;
	const all = entries.flatMap(({ primitives }) => collect(primitives));
	const paragraphs = paragraph === undefined ? all : all.slice(paragraph, paragraph + 1);
	const run = paragraphs.map(firstRun).find((found) => found !== undefined);
	const colors = {
		...(paragraph === undefined && entry.properties),
		fontColor: run && inkOf(run),
	};
	const turn = placeOf(object.fields.transform)?.turn;
	const range = paragraph === undefined ? rangeOf(entries) : aroundParagraph(paragraphs[0], entry);
	const {
		minX: x,
		minY: y,
		width,
		height,
	} = (turn && paragraph !== undefined && range.transform(turn)) || range;
	return { bounds: { x, y, width, height }, colors };
}

function rangeOf(entries: readonly VectorEntry[]): Range2D {
	const ranges = entries.flatMap(({ x, y = 0, width = 0, height = 0 }) =>
		x === undefined ? [] : new Range2D(x, y, x + width, y + height),
	);
	return ranges.length ? ranges.reduce((whole, range) => whole.union(range)) : new Range2D(0, 0, 0, 0);
}

/** With the bullet to its left, and as much on the other side: it turns and grows around its middle. */
function aroundParagraph({ bounds }: TextParagraph, { x = 0 }: VectorEntry): Range2D {
	const range = Range2D.fromArray(bounds)!;
	return range.expand(Math.max(0, range.minX - x), range.height * OVERHANG);
}

function firstRun({ type, children = [], ...fields }: Primitive): RunPrimitive | undefined {
	if (type === 'textSimplePortion' || type === 'textDecoratedPortion') return { type, ...fields };
	for (const child of children) {
		const run = firstRun(child);
		if (run) return run;
	}
	return undefined;
}
