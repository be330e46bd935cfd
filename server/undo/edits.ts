/** What people did, one thing at a time. Whatever they can take back remembers which edits have made it what it is. */

/** What one person did at a time. It is undone and done again as a whole. */
export interface Edit {
	undone?: boolean;
	/** Nobody can undo it any more, or do it again. */
	isFinal?: boolean;
	/** What was done, in a word. */
	readonly kind?: string;
}

/** Stands for all final edits that count. */
export const longAgo: Edit = { isFinal: true };

/** Those that count for good, as far as none stands before them that may still be undone; and the others. */
export function splitFinal<Change extends { edit: Edit }>(changes: readonly Change[]): [Change[], Change[]] {
	const left = changes.filter(({ edit }) => !(edit.isFinal && edit.undone));
	const open = left.findIndex(({ edit }) => !edit.isFinal);
	const count = open < 0 ? left.length : open;
	return [left.slice(0, count), left.slice(count)];
}

/** What is left of changes when some edits have become final. `join` gives one for two, if that can be. */
export function joinFinal<Change extends { edit: Edit }>(
	changes: readonly Change[],
	join: (before: Change, change: Change) => Change | undefined,
): Change[] {
	const [final, open] = splitFinal(changes);
	const left: Change[] = [];
	for (const change of final) {
		const both = left.length ? join(left.at(-1)!, change) : undefined;
		if (both) left[left.length - 1] = both;
		else left.push(change);
	}
	return [...left, ...open];
}
