/** What helps somebody who is typing a function: all that begin with the same letters, or how it is called. */

import { tavloFunctionList } from '../../src/protocol/cells';
import { tooltip } from '../../src/protocol/notices';
import { functionListIn } from './functions';

export const noHint = tavloFunctionList.write(undefined);

/** The message for the client when the caret stands between two parts of a text. */
export function hintBetween(before: string, after: string, language: string): string {
	if (!before.startsWith('=')) return noHint;
	// Neither in a text nor in the name of a sheet.
	const formula = before.replace(/"[^"]*"|'[^']*'/g, ' ');
	if (/["']/.test(formula)) return noHint;
	const known = functionListIn(language);
	const name = /(?<![\p{L}\p{N}_$.!])[a-z][a-z0-9.]*$/iu.exec(formula)?.[0].toUpperCase();
	if (name && !/^[\p{L}\p{N}_.(]/u.test(after)) {
		const functions = known.filter(({ signature }) => signature.startsWith(name));
		if (functions.length) return tavloFunctionList.write(functions);
	}
	const called = functionAround(formula);
	const signature = called && known.find(({ signature }) => signature.startsWith(`${called}(`))?.signature;
	return signature ? tooltip.write({ type: 'formulausage', text: signature }) : noHint;
}

/** The name before the last bracket that is still open. */
function functionAround(formula: string): string | undefined {
	let closed = 0;
	for (let at = formula.length - 1; at >= 0; at--) {
		if (formula[at] === ')') closed++;
		if (formula[at] === '(' && closed-- === 0)
			return /[a-z][a-z0-9.]*$/i.exec(formula.slice(0, at))?.[0].toUpperCase();
	}
	return undefined;
}
