/** In which font a run of text is drawn, as CSS names it. */

import type { RunPrimitive } from '../../protocol/vectors/primitives';
import type { TextOverride } from '../VectorPrimitiveRenderer';

const GENERIC = 'sans-serif';
export const DEFAULT_SIZE = 12;

/** By the engine's scale, on which 0 is a weight that it doesn't know. */
const weights = [400, 100, 200, 300, 350, 400, 500, 600, 700, 800, 900];
const NORMAL = 400;
const BOLD = 700;

function weightOf(weight = 5): number {
	return weights[weight] ?? NORMAL;
}

/** The page gives the engine's font files this name. */
export function engineFamily(fontId: string): string {
	return `vecfont-${fontId}`;
}

/** The engine's own font once it has loaded, until then one with the same name. */
export function resolveFontFamily(run: RunPrimitive, fontLoaded?: (fontId: string) => boolean): string {
	if (run.fontId && fontLoaded?.(run.fontId)) return engineFamily(run.fontId);
	return run.familyname || GENERIC;
}

/** A pixel is a unit of the canvas. */
export function cssFont(run: RunPrimitive, family: string, override?: TextOverride): string {
	const { fontId, fontSize = DEFAULT_SIZE, syntheticItalic, syntheticBold } = run;
	let isItalic = run.italic;
	let weight = weightOf(run.weight);
	// That file is the right cut already.
	if (fontId && family === engineFamily(fontId)) {
		isItalic = syntheticItalic;
		weight = syntheticBold ? BOLD : NORMAL;
	}
	isItalic = override?.italic ?? isItalic;
	if (override?.weight !== undefined) weight = weightOf(override.weight);
	return `${isItalic ? 'italic' : 'normal'} ${weight} ${fontSize}px ${quoted(family)}`;
}

function quoted(family: string): string {
	if (family === GENERIC) return family;
	return `"${family.replace(/["\\]/g, '\\$&').replace(/[\n\f\r]/g, ' ')}"`;
}
