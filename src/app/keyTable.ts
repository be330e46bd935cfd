/**
 * Who takes a key of the document before the engine gets it. Every feature lists its own in its `keys.ts`, also one
 * that is loaded later.
 */

/** Whether the key is done with. */
export type KeyTaker = (event: KeyboardEvent) => boolean;

/** When they are asked: before the client's shortcuts, or for keys that are no command. */
const turns = { beforeShortcuts: new Set<KeyTaker>(), plainKeys: new Set<KeyTaker>() };

export function addKeys(turn: keyof typeof turns, takers: KeyTaker[], signal?: AbortSignal): void {
	for (const taker of takers) turns[turn].add(taker);
	signal?.addEventListener('abort', () => {
		for (const taker of takers) turns[turn].delete(taker);
	});
}

export function takesKey(turn: keyof typeof turns, event: KeyboardEvent): boolean {
	for (const taker of turns[turn]) {
		if (!taker(event)) continue;
		event.preventDefault();
		return true;
	}
	return false;
}
