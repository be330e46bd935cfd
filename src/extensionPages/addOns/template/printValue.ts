/** Writes values into the pages of add-ons so that none can leave the place where it stands. */

export type PrintKind =
	| 'text'
	| 'attr'
	| 'attrName'
	/** Comments: nothing is printed. */
	| 'drop'
	/** At the beginning of an address, before its "?", and behind that. */
	| 'url'
	| 'urlPath'
	| 'urlQuery'
	| 'jsBare'
	| 'jsString'
	| 'jsRegex'
	| 'cssName'
	| 'cssValue'
	/** A page within an attribute. */
	| 'page';

export interface PrintContext {
	kind: PrintKind;
	/** Of the attribute; empty in text. What has none stands in a script, a style or a tag. */
	quote?: '' | '"' | "'";
}

/** In place of what isn't allowed there. */
const HARMLESS = 'ZautoescZ';

const htmlEscapes: Record<string, string> = {
	'\0': '\ufffd',
	'"': '&#34;',
	'&': '&amp;',
	"'": '&#39;',
	'+': '&#43;',
	'<': '&lt;',
	'>': '&gt;',
	'`': '&#96;',
};

const jsEscapes: Record<string, string> = {
	'\0': '\\0',
	'\t': '\\t',
	'\n': '\\n',
	'\v': '\\x0b',
	'\f': '\\f',
	'\r': '\\r',
	'"': '\\x22',
	$: '\\x24',
	'&': '\\x26',
	"'": '\\x27',
	'(': '\\(',
	')': '\\)',
	'+': '\\x2b',
	'/': '\\/',
	'<': '\\x3c',
	'>': '\\x3e',
	'\\': '\\\\',
	'`': '\\x60',
	'\u2028': '\\u2028',
	'\u2029': '\\u2029',
};

const pathSet = /[\w\-.~:/?#[\]@!$&*+,;=%]/;
const querySet = /[\w\-.~]/;

export function escapeHtml(text: string, quote: PrintContext['quote']): string {
	const other = quote === '"' ? "'" : quote === "'" ? '"' : undefined;
	return text.replace(/[\0"&'+<>`]/g, (letter) => (letter === other ? letter : htmlEscapes[letter]));
}

export function escapeJs(text: string, isRegex = false): string {
	return Array.from(text, (letter) => {
		if (Object.hasOwn(jsEscapes, letter)) return jsEscapes[letter];
		return isRegex && '.*?[]{}^|'.includes(letter) ? `\\${letter}` : letter;
	}).join('');
}

function percentEncode(text: string, keep: RegExp): string {
	const encoder = new TextEncoder();
	const encode = (letter: string) =>
		Array.from(encoder.encode(letter), (byte) => `%${byte.toString(16).padStart(2, '0')}`).join('');
	return Array.from(text, (letter) => (keep.test(letter) ? letter : encode(letter))).join('');
}

function filterUrl(text: string): string {
	const [, scheme] = /^([^:/?#]*):/.exec(text) ?? [];
	const isKnown = scheme === undefined || /^(https?|mailto)$/i.test(scheme);
	return isKnown ? percentEncode(text, pathSet) : `#${HARMLESS}`;
}

const writers: Record<PrintKind, (text: string) => string> = {
	text: (text) => text,
	attr: (text) => text,
	page: (text) => escapeHtml(text, ''),
	attrName: () => HARMLESS,
	drop: () => '',
	url: filterUrl,
	urlPath: (text) => percentEncode(text, pathSet),
	urlQuery: (text) => percentEncode(text, querySet),
	jsBare: (text) => `'${escapeJs(text)}'`,
	jsString: (text) => escapeJs(text),
	jsRegex: (text) => escapeJs(text, true),
	cssName: (text) => (/^[A-Za-z_-][\w-]*$/.test(text) ? text : HARMLESS),
	cssValue: (text) => (/^[A-Za-z0-9 #.%!_-]*$/.test(text) ? text : HARMLESS),
};

export function printValue(value: unknown, { kind, quote }: PrintContext): string {
	if (value === null || value === undefined) return '';
	const text = writers[kind](String(value));
	return quote === undefined ? text : escapeHtml(text, quote);
}
