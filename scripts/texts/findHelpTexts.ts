/** The texts of the help, which have tables of their own: their markup is part of them. */

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Parser } from 'htmlparser2';
import { root, type Text } from './findTexts.ts';

const textElements = new Set(['h1', 'h2', 'h3', 'h4', 'p', 'li']);
const textClasses = new Set(['function', 'scroll-button']);

/** Letters and numbers are the same on all keyboards, and what people hold with them has its names elsewhere. */
const sameEverywhere = /^(.|F\d+|Ctrl|Shift|Alt|Fn)$/;

interface Open {
	isText: boolean;
	isKey: boolean;
	start: number;
	/** Its blocks are texts, and not the whole. */
	hasTexts: boolean;
}

export function findHelpTexts(): Text[] {
	const page = readFileSync(join(root, 'public/help/vexa-help.html'), 'utf8');
	const found = new Map<string, Text>();
	const open: Open[] = [];
	let heading = '';
	const parser = new Parser({
		onopentag(name, attributes) {
			const isText = textElements.has(name) || textClasses.has(attributes.class);
			const isKey = name === 'kbd' && !open.some((around) => around.isText);
			if (isText) for (const around of open) around.hasTexts = true;
			open.push({ isText, isKey, start: parser.endIndex + 1, hasTexts: false });
		},
		onclosetag(name) {
			const { isText, isKey, start, hasTexts } = open.pop()!;
			const key = page.slice(start, parser.startIndex).trim();
			if (!key || hasTexts || !(isText || (isKey && !sameEverywhere.test(key)))) return;
			const place = isKey ? 'a key' : `${name}${heading && ` under "${heading}"`}`;
			if (!found.has(key)) found.set(key, { key, places: [place] });
			if (/^h\d$/.test(name)) heading = key.replace(/<[^>]+>/g, '');
		},
	});
	parser.end(page);
	return [...found.values()];
}
