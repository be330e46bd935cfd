/**
 * Who takes a key of the document before the engine gets it. Every feature lists its own in its `keys.ts`, also one
 * that is loaded later.
 */

/** Whether the key is done with. `key` is the engine's, with its modifiers. */
export type KeyTaker = (event: KeyboardEvent, key: number) => boolean;

/**
 * When they are asked: before the client's shortcuts; for keys that are no command; or for those that move the caret
 * or what is selected, where the client can do so ahead of the engine. Who moves brings the engine along.
 */
const turns = {
	beforeShortcuts: new Set<KeyTaker>(),
	plainKeys: new Set<KeyTaker>(),
	moves: new Set<KeyTaker>(),
};

export function addKeys(turn: keyof typeof turns, takers: KeyTaker[], signal?: AbortSignal): void {
	for (const taker of takers) turns[turn].add(taker);
	signal?.addEventListener('abort', () => {
		for (const taker of takers) turns[turn].delete(taker);
	});
}

export function takesKey(turn: keyof typeof turns, event: KeyboardEvent, key: number): boolean {
	for (const taker of turns[turn]) {
		if (!taker(event, key)) continue;
		event.preventDefault();
		return true;
	}
	return false;
}
