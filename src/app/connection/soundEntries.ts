/** Lists that the server sends: an entry that makes no sense gets a line in the log, and costs only itself. */

import { app } from '../../core/app';

/** `name` is that of an entry. */
export function soundEntries<Entry>(
	name: string,
	list: unknown,
	isSound: (entry: Partial<Entry>) => boolean,
): Entry[] {
	const skip = (value: unknown) =>
		app.console.warn(`Skipped what should be a ${name}: ${JSON.stringify(value)}`);
	if (!Array.isArray(list)) {
		// A state without a list is an empty text.
		if (list instanceof Object) skip(list);
		return [];
	}
	return list.filter((entry) => {
		if (entry instanceof Object && isSound(entry)) return true;
		skip(entry);
		return false;
	});
}
