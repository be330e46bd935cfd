/**
 * A sheet that runs from right to left is drawn mirrored. Its text is written backwards beforehand, so that it can be
 * read then.
 */

import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';

const textRuns = new Set(['textSimplePortion', 'textDecoratedPortion']);

export function isTextRun({ type }: Primitive): boolean {
	return textRuns.has(type);
}

/** In place. The run covers the same stretch, from its end to its beginning. */
export function mirrorTextRun(run: { -readonly [Key in keyof RunPrimitive]: RunPrimitive[Key] }): void {
	const { matrix, advances = [], text, textPosition = 0 } = run;
	if (matrix?.length !== 6) return;
	const [a, b, c, d, e, f] = matrix;
	const length = Math.hypot(a, b);
	if (!(length > 0)) return;
	const count = run.textLength ?? (text === undefined ? advances.length : text.length - textPosition);
	let width = 0;
	if (advances.length >= count) for (let i = 0; i < count; i++) width += advances[i];
	run.matrix = [0 - a, 0 - b, c, d, e + (width * a) / length, f + (width * b) / length];
}

/** Copies, in which every run is mirrored. */
export function tavloMirroredTextRuns(primitives: readonly Primitive[]): Primitive[] {
	return primitives.map((primitive) => {
		const copy: { -readonly [Key in keyof Primitive]: Primitive[Key] } = { ...primitive };
		if (isTextRun(primitive)) mirrorTextRun(copy);
		if (copy.children) copy.children = tavloMirroredTextRuns(copy.children);
		return copy;
	});
}
