/** What helps somebody who is typing a function: all that begin with the same letters, or how it is called. */

import { type SheetFunction, tavloFunctionList } from '../../../src/protocol/cells';
import { tooltip } from '../../../src/protocol/notices';
import { Translator } from '../../translation/Translator';
import { describeFunctions, nameIn } from '../formulas/functions';

export const noHint = tavloFunctionList.write(undefined);

const lists = new Map<string, Record<'own' | 'all', SheetFunction[]>>();

/**
 * As somebody is told of them: all by their `own` names, and by the English ones too. Their descriptions are translated on
 * their way.
 */
export function functionsFor(language: string) {
	let known = lists.get(language);
	if (!known) {
		const say = (name: string) => Translator.say(language, name);
		const own = describeFunctions(say, (name) => nameIn(language, name));
		const others = describeFunctions(say).filter(({ signature }, i) => signature !== own[i].signature);
		known = { own, all: [...own, ...others] };
		lists.set(language, known);
	}
	return known;
}

/** The message for the client when the caret stands between two parts of a text. */
export function hintBetween(before: string, after: string, language: string): string {
	if (!before.startsWith('=')) return noHint;
	// Neither in a text nor in the name of a sheet.
	const formula = before.replace(/"[^"]*"|'[^']*'/g, ' ');
	if (/["']/.test(formula)) return noHint;
	const { all: known } = functionsFor(language);
	const name = /(?<![\p{L}\p{N}_$.!])\p{L}[\p{L}\p{N}.]*$/u.exec(formula)?.[0].toUpperCase();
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
			return /\p{L}[\p{L}\p{N}.]*$/u.exec(formula.slice(0, at))?.[0].toUpperCase();
	}
	return undefined;
}
