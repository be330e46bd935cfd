/** Where the entries of a text page draw: by that a small change has only a small part of the page drawn again. */

import type { VectorPartData } from '../../../../app/vector/VectorPartData';
import { VectorPartManagerBase } from '../../../../app/vector/VectorPartManagerBase';
import type { VectorEntry } from '../../../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../../../protocol/vectors/primitives';

/** Left, top, right and bottom, in twips of the page or in pixels. */
export type Extent = readonly [left: number, top: number, right: number, bottom: number];

/** What an entry was when it was last drawn. */
export interface DrawnEntry {
	entry: VectorEntry;
	/** What has been typed into it since the server sent it. */
	edits: object | undefined;
	/** Missing where nobody knows. */
	extent: Extent | undefined;
}

export function drawnEntriesOf(
	data: VectorPartData,
	editsOf: (entry: VectorEntry) => object | undefined,
): Map<number, DrawnEntry> {
	const drawn = new Map<number, DrawnEntry>();
	for (const id of data.order) {
		const entry = data.objects.get(id);
		if (!entry || !(entry.primitives?.length || entry.aids?.length) || entry.printed === false) continue;
		const edits = editsOf(entry);
		drawn.set(id, { entry, edits, extent: extentOf(data, entry, edits !== undefined) });
	}
	return drawn;
}

/** Within so many twips around it. */
export function staysOnPage(
	{ slideWidth, slideHeight }: VectorPartData,
	drawn: ReadonlyMap<number, DrawnEntry>,
	slack: number,
): boolean {
	for (const { entry } of drawn.values()) {
		const box = boxOf(entry);
		if (!box) return false;
		const [left, top, right, bottom] = box;
		if (left < -slack || top < -slack || right > slideWidth + slack || bottom > slideHeight + slack)
			return false;
	}
	return true;
}

export function union(a: Extent, b: Extent): Extent {
	return [Math.min(a[0], b[0]), Math.min(a[1], b[1]), Math.max(a[2], b[2]), Math.max(a[3], b[3])];
}

export function overlap(a: Extent, b: Extent): boolean {
	return a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3];
}

/** Whether it is true of those that are drawn: they come as the server sent them, and some may be none. */
function isTrueOfAll(primitives: unknown, isTrue: (primitive: Primitive) => boolean): boolean {
	return !Array.isArray(primitives) || primitives.every((primitive) => !primitive?.type || isTrue(primitive));
}

/** Letters look the same however the canvas is clipped; a path at the edge may not. */
export function isPlainText(primitives: readonly Primitive[] = []): boolean {
	return isTrueOfAll(primitives, ({ type, children }) =>
		type === 'textSimplePortion' ? !children?.length : isPlainContainer(type) && isPlainText(children),
	);
}

const plainContainers = new Set(['group', 'objectInfo', 'exclusiveEditView']);

/** Draws what it holds where it is. Those with a colon hold what they look like. */
function isPlainContainer(type: string): boolean {
	return type.includes(':') || type.startsWith('textHierarchy') || plainContainers.has(type);
}

function boxOf({ x, y, width, height }: VectorEntry): Extent | undefined {
	if (x === undefined || y === undefined || width === undefined || height === undefined) return undefined;
	return [x, y, x + width, y + height];
}

/** With its letters, which may reach out of its box where text was typed here. */
export function extentOf(data: VectorPartData, entry: VectorEntry, withLetters: boolean): Extent | undefined {
	const box = boxOf(entry);
	if (!box || !withLetters) return box;
	return linesIn(data, entry)?.reduce(union, box);
}

/** Where its runs of text are; nothing where nobody knows that of one of them. */
export function linesIn(data: VectorPartData, entry: VectorEntry): Extent[] | undefined {
	const origin = VectorPartManagerBase.entryOrigin(data, entry);
	if (!origin) return undefined;
	const lines: Extent[] = [];
	const takeIn = (primitives: readonly Primitive[] | undefined, mayMove: boolean): boolean =>
		isTrueOfAll(primitives, (primitive) => {
			const { type, children } = primitive;
			const isRun = type === 'textSimplePortion' || type === 'textDecoratedPortion';
			if (isRun) {
				const line = mayMove ? undefined : lineOf(primitive, origin);
				if (!line) return false;
				lines.push(line);
			}
			return takeIn(children, mayMove || !(isRun || isPlainContainer(type)));
		});
	return takeIn(entry.primitives, false) ? lines : undefined;
}

function lineOf(run: RunPrimitive, origin: { x: number; y: number }): Extent | undefined {
	const { matrix, advances, lineAscent, lineHeight } = run;
	if (!matrix || matrix[1] || matrix[2] || !advances || !lineAscent || !lineHeight) return undefined;
	const [left, top] = [origin.x + matrix[4], origin.y + matrix[5] - lineAscent];
	return [left, top, left + advances.reduce((sum, advance) => sum + advance, 0), top + lineHeight];
}
