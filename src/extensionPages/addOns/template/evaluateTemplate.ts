/** Pages of add-ons may be templates: markup with code between `<?` and `?>`. Here they become markup. */

import { type PrintContext, printValue } from './printValue';
import { type Part, Tracker } from './Tracker';

/** `values` are what the add-on has set on the template. */
export function evaluateTemplate(html: string, values: object): string {
	const print = (value: unknown, context?: PrintContext) =>
		context ? printValue(value, context) : String(value);
	// It is the add-on's own code, in its own page, and shares the names of the values.
	return new Function('__values', '__print', codeOf(partsOf(html)))(values, print);
}

function partsOf(html: string): Part[] {
	const parts: Part[] = [];
	const tracker = new Tracker(parts);
	let end = 0;
	for (const { 0: whole, 1: form, 2: body, index } of html.matchAll(
		/<\?(!?=)?([\s\S]*?)(?:\?>|$(?![\s\S]))/g,
	)) {
		tracker.text(html.slice(end, index));
		end = index + whole.length;
		if (!form) {
			parts.push({ code: body });
			continue;
		}
		// First, as it may add to the parts.
		const context = tracker.context(form === '=');
		parts.push(form === '=' ? { print: body, context } : { raw: body });
		tracker.printed();
	}
	tracker.text(html.slice(end));
	tracker.finish();
	return parts;
}

function codeOf(parts: readonly Part[]): string {
	const lines = parts.map((part) => {
		if ('text' in part) return `__out += ${JSON.stringify(part.text)};`;
		if ('print' in part) return `__out += __print((${part.print}), ${JSON.stringify(part.context)});`;
		if ('raw' in part) return `__out += __print((${part.raw}));`;
		return `${part.code}\n;\n`;
	});
	return `with (__values) { var __out = ''; ${lines.join('')} return __out; }`;
}
