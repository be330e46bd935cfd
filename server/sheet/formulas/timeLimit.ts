/** Ends work that would go on for ever, such as that of a function which counts up to whatever number it is given. */

import { createContext, Script } from 'node:vm';

let work: () => unknown;
const context = createContext({ work: () => work() });
const script = new Script('work()');

/** Gives `otherwise` when the time runs out, in milliseconds. */
export function runWithin<Result>(timeout: number, task: () => Result, otherwise: Result): Result {
	work = task;
	try {
		return script.runInContext(context, { timeout }) as Result;
	} catch (error) {
		if ((error as NodeJS.ErrnoException).code === 'ERR_SCRIPT_EXECUTION_TIMEOUT') return otherwise;
		throw error;
	}
}
