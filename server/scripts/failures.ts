/** Why a script can fail through no fault of its own. People read it in their language, in the extension's panel. */
export const failures = {
	readOnly: 'This document can only be read',
	inUse: 'Somebody else is writing there',
	tooLong: 'The script took too long',
	noText: 'Nothing is selected in which text could stand',
} as const;

const known = new Set<unknown>(Object.values(failures));

/** What scripts throw themselves is in their own words. */
export const isOurs = (error: unknown): error is string => known.has(error);
