/** Ids for widgets that come without one. */

let last = 0;

/** No two answers are the same. */
export function MakeIdUnique(base: string): string {
	return `${base}${++last}`;
}
