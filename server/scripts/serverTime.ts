/** What the server itself does for scripts. However much they ask, others go on working meanwhile. */

import { setTimeout as rest, setImmediate as yieldToOthers } from 'node:timers/promises';
import { Turns } from './Turns';

const turns = new Turns(1);
/** Milliseconds. */
const SHORT = 5;

/** One task at a time. Then others have as long as it took, so that nobody waits for more than one. */
export function workFor<Result>(task: () => Result): Promise<{ result: Result }> {
	return turns.take(async () => {
		const start = performance.now();
		try {
			// In a record, as a promise would be waited for here, and by all other scripts.
			return { result: task() };
		} finally {
			const time = performance.now() - start;
			await (time < SHORT ? yieldToOthers() : rest(time));
		}
	});
}
