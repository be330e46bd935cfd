/** What has to hold for an effect to go on. Who runs effects catches what is thrown here, and goes on with the others. */

import { console } from '../../core/console';

export function assert(condition: unknown, message: string): asserts condition {
	if (condition) return;
	throw new Error(message);
}

/** One effect that fails costs only itself. */
export function guarded<Result>(run: () => Result): Result | undefined {
	try {
		return run();
	} catch (error) {
		console.error('An effect failed:', error);
		return undefined;
	}
}
