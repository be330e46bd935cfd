/** What can be done to whole sheets, and how they may be called. */

/**
 * → Each names its sheet by the hash, as the argument `Sheet`. An inserted or moved one comes to the index `Position`,
 * a colour is a number, or -1 for none. ← A status.
 */
export const sheetCommand = {
	insert: '.vyx:InsertPage',
	delete: '.vyx:DeletePage',
	rename: '.vyx:RenameSheet',
	move: '.vyx:MoveSheet',
	color: '.vyx:ColorSheet',
	hide: '.vyx:HideSheet',
	show: '.vyx:ShowSheet',
	duplicate: '.vyx:DuplicateSheet',
	/** Ends the protection of one that is protected. */
	protect: '.vyx:Protect',
	/** Its first column stands at the right, or at the left again. */
	turn: '.vyx:SheetRightToLeft',
} as const;

/** Formulas name sheets, so these signs and two of the same name would confuse them. */
const FORBIDDEN = /[[\]*?:/\\\p{Cc}]|^'|'$/u;

export function isSheetName(name: string, others: readonly string[]): boolean {
	const plain = name.toLowerCase();
	return (
		name.trim() !== '' && !FORBIDDEN.test(name) && !others.some((other) => other.toLowerCase() === plain)
	);
}
