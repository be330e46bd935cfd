/**
 * Puts items in the place of others, and gives the list. Letters change no list's length: a long one is copied only
 * when paragraphs or lines come or go.
 */
export function replaceItems<Item>(
	list: Item[],
	first: number,
	removed: number,
	added: readonly Item[],
): Item[] {
	if (added.length !== removed) return list.slice(0, first).concat(added, list.slice(first + removed));
	for (const [i, item] of added.entries()) list[first + i] = item;
	return list;
}
