/** How large the slides of a presentation are. All are alike, and what is on them follows when they get another size. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import type { Range2D } from '../../src/geometry/Range2D';
import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import { argumentIn } from '../messages/arguments';
import { withTailThrough } from '../objects/captions';
import { OBJECTS_EDIT, placedThrough } from '../objects/editing';
import type { ObjectFields } from '../objects/fields';
import type { PageObject } from '../objects/PageObject';
import type { Slide } from './Slide';
import type { SlidesView } from './SlidesView';
import { editOf } from './wholeSlides';

/** Twips. */
export interface PageSize {
	readonly width: number;
	readonly height: number;
}

/** 16 to 9. */
export const USUAL_SIZE: PageSize = { width: 15840, height: 8910 };
export const isUsual = ({ width, height }: PageSize): boolean =>
	width === USUAL_SIZE.width && height === USUAL_SIZE.height;

/** Around the text of a slide. */
const MARGIN = 900;
/** Hundredths of a millimetre, by which the command counts. */
const [LEAST, MOST] = [1000, 150_000];

export function roomOn({ width, height }: PageSize) {
	return { x: MARGIN, y: MARGIN, width: width - 2 * MARGIN, height: height - 2 * MARGIN };
}

export function placeOfText(size: PageSize): MatrixValues {
	const { x, y, width, height } = roomOn(size);
	return [width, 0, 0, height, x, y];
}

/** ".vyx:AttributePageSize" */
export function setSlideSize(view: SlidesView, args?: unknown): boolean {
	const sides = ['Width', 'Height'].map((name) => Number(argumentIn(args, `AttributePageSize.${name}`)));
	if (!sides.every((side) => side >= LEAST && side <= MOST)) return false;
	const [width, height] = sides.map((side) => Math.round((side * 1440) / 2540));
	const { document } = view;
	const before = document.slideSize.value;
	if (width === before.width && height === before.height) return true;
	document.resize(editOf(view, OBJECTS_EDIT), { width, height });
	return true;
}

/**
 * Objects keep their proportions, and their places around the middle. Areas for text and what reaches from edge to edge
 * stretch with the slide.
 */
export function fittedObjects(
	{ objects: page }: Slide,
	from: PageSize,
	to: PageSize,
): Map<PageObject, Partial<ObjectFields>> {
	const [across, down] = [to.width / from.width, to.height / from.height];
	const scale = Math.min(across, down);
	const stretched = Matrix2D.IDENTITY.scale(across, down);
	const fitted = new Matrix2D(
		...([scale, 0, 0, scale] as const),
		(to.width - scale * from.width) / 2,
		(to.height - scale * from.height) / 2,
	);
	const matrixFor = ({ fields }: PageObject, box?: Range2D) => {
		const isWhole =
			box && ((box.minX <= 0 && box.maxX >= from.width) || (box.minY <= 0 && box.maxY >= from.height));
		return fields.placeholder || isWhole ? stretched : fitted;
	};
	const changes = new Map<PageObject, Partial<ObjectFields>>();
	const put = (object: PageObject, matrix: Matrix2D) => {
		const change = placedThrough(object, matrix);
		if (change) changes.set(object, { ...change, ...withTailThrough(object.fields, matrix) });
	};
	for (const object of page.objects) {
		// Groups bring what is in them.
		if (page.find([object.fields.parent!]).length) continue;
		const matrix = matrixFor(object, page.boxOf([object]));
		for (const member of page.withMembers([object])) put(member, matrix);
	}
	// They come back among the others.
	for (const object of page.removed) put(object, matrixFor(object, object.frame));
	return changes;
}
