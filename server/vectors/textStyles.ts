/** Looks of text, each of which is sent only once: most cells of a sheet look the same. */

import type { RunPrimitive } from '../../src/protocol/vectors/primitives';
import type { CellPosition, TextStyles } from '../../src/protocol/vectors/sheets';

const keys = new Map<string, string>();
const styles: [key: string, style: object][] = [];

/** Runs differ in these. */
const own = new Set(['type', 'text', 'advances', 'decorationsInTextColor']);

/** The run, with the name of its look. It stands at a place in a cell. */
export function styled(run: RunPrimitive, x: CellPosition, y: CellPosition): RunPrimitive {
	const fields = Object.entries(run);
	const style = Object.fromEntries(fields.filter(([name]) => !own.has(name)));
	const description = JSON.stringify(style);
	let key = keys.get(description);
	if (!key) {
		key = String(styles.length);
		keys.set(description, key);
		styles.push([key, style]);
		textStyles.set(key, style);
	}
	const rest = Object.fromEntries(fields.filter(([name]) => own.has(name)));
	return { ...rest, style: key, x, y } as unknown as RunPrimitive;
}

/** All of them, for tiles. */
export const textStyles = new Map<string, object>();

/** Those that a view doesn't know that has heard of the first `known`. */
export function stylesSince(known: number): TextStyles {
	return Object.fromEntries(styles.slice(known));
}

export function countOfStyles(): number {
	return styles.length;
}
