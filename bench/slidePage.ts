/** The page's side of the measurement of a slide: the client's own manager, with a page as the server sends it. */

import type { Primitive } from '../src/protocol/vectors/primitives';
import { bareSlide, finish, HEIGHT, WIDTH } from './bareSlide';
import { ratio } from './rounds';

const COUNT = 500;
/**
 * With 500 places this makes 20 rows; the last place starts at x 14,980 and y 8,270.
 */
const COLUMNS = 25;
/** Pixels a twip. */
const SCALE = 0.08;
const FONT = 160;

export async function measure(): Promise<number> {
	// Static imports would be evaluated before this line, so the client's modules come in
	// dynamically behind it.
	Object.assign(window, { vexa: {} });
	const { SlidraVectorManager } = await import('../src/app/vector/SlidraVectorManager');
	const { readPart } = await import('../src/app/vector/VectorPartData');
	const { app } = await import('../src/core/app');
	// Whose view it is, says which of the texts shows that people write in.
	Object.assign(app, { map: { _docLayer: { _viewId: 0 } } });
	const manager = new SlidraVectorManager(() => {
		throw new Error('There is no document here.');
	});
	// Index 27 is column 2 of row 1, so x is 1340 and y is 530. Colours run from 8080ff to 80fdbf:
	// always six digits, and no two alike.
	const places = Array.from({ length: COUNT }, (_, index) => ({
		x: (index % COLUMNS) * 620 + 100,
		y: Math.floor(index / COLUMNS) * 430 + 100,
		text: `Run ${index}`,
		color: `#${(0x8080ff + index * 64).toString(16)}`,
	}));
	// Stays within 500 by 350 units, so shapes that start 620 by 430 apart never overlap.
	const pathOf = (x: number, y: number) =>
		`M${x} ${y + 150}C${x} ${y} ${x + 500} ${y} ${x + 500} ${y + 150}L${x + 400} ${y + 350}H${x + 100}Z`;

	const context = bareSlide(SCALE);
	const { fonts } = document;
	await fonts.ready;
	context.font = `${FONT}px sans-serif`;
	const advancesOf = (text: string) => {
		// An advance is the width up to and with a character, less the width before it, so kerning
		// counts and the sum is the whole width. Slicing by index needs characters of one UTF-16
		// unit, as all here are.
		const widthOf = (length: number) => context.measureText(text.slice(0, length)).width;
		return Array.from(text, (_, at) => widthOf(at + 1) - widthOf(at));
	};
	const data = readPart({
		...{ type: 'vectorprimitives', partId: 'a', mode: 0, epoch: 1, version: 1 },
		...{ slideWidth: WIDTH, slideHeight: HEIGHT },
		objects: places.flatMap(({ x, y, text, color }, index) => [
			{
				id: 2 * index + 2,
				primitives: [{ type: 'polyPolygonColor', path: pathOf(x, y), color } as Primitive],
			},
			{ id: 2 * index + 3, primitives: [textOf(text, x + 60, y + 250, advancesOf(text))] },
		]),
	});

	const bare = bareSlide(SCALE);
	// Built once, so that the frames of drawBare parse no path strings.
	const paths = places.map(({ x, y }) => new Path2D(pathOf(x, y)));
	const drawBare = () => {
		bare.clearRect(0, 0, WIDTH, HEIGHT);
		bare.font = `${FONT}px sans-serif`;
		for (const [index, { x, y, text, color }] of places.entries()) {
			bare.fillStyle = color;
			bare.fill(paths[index]);
			bare.fillStyle = '#000000';
			bare.fillText(text, x + 60, y + 250);
		}
		finish(bare);
	};
	const drawWithClient = () => {
		context.clearRect(0, 0, WIDTH, HEIGHT);
		manager.renderInto(context, data, { editView: true });
		finish(context);
	};
	return ratio(drawWithClient, drawBare);
}

/** As the server nests it. */
function textOf(text: string, x: number, y: number, advances: number[]): Primitive {
	const run = {
		type: 'textSimplePortion',
		...{ text, fontSize: FONT, familyname: 'sans-serif', fontcolor: '#000000' },
		...{ matrix: [FONT, 0, 0, FONT, x, y], advances },
	} as Primitive;
	// Wraps from the inside out: the run goes into a line, that into a paragraph, and that into
	// the block that is returned.
	return ['textHierarchyLine', 'textHierarchyParagraph', 'textHierarchyBlock'].reduce<Primitive>(
		(child, type) => ({ type, children: [child] }),
		run,
	);
}
