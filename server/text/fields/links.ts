/** Links in a text: the letters of a run may lead to an address, or to a heading by "#" and its name. */

import { lookOf, withLook } from '../looks/letterLooks';
import { type Paragraph, type Position, type Range, type Run, rangeIn, type TextModel } from '../TextModel';
import type { TextView } from '../TextView';

const LONGEST = 2000;
const safeSchemes = new Set(['http:', 'https:', 'mailto:', 'tel:']);

/** An address from a file or another page, if nothing but going there can come of it. */
export function safeAddress(address = ''): string | undefined {
	const plain = address.replace(/\p{Cc}/gu, '').trim();
	if (plain.length > LONGEST) return undefined;
	if (/^#./.test(plain)) return plain;
	return URL.canParse(plain) && safeSchemes.has(new URL(plain).protocol) ? plain : undefined;
}

/** The same as people write it: "example.org", or the address of a mailbox. */
export function readAddress(written: string): string | undefined {
	const address = written.trim();
	const known = safeAddress(address);
	if (known || /^[a-z][a-z\d+-]*:/i.test(address)) return known;
	if (/^[^\s@:/]+@[^\s@:/]+$/.test(address)) return safeAddress(`mailto:${address}`);
	return /^[\p{L}\d]/u.test(address) ? safeAddress(`https://${address}`) : undefined;
}

/** Also right behind a word, where somebody has put one in. */
export const webAddresses = /https?:\/\/[^\s<>"]*[^\s<>".,:;!?)\]’”]/g;

/** An address that is written out is a link by itself, also when people change it. */
export function withoutNeedlessLink(run: Run): Run {
	const { text, marks } = run;
	const isNeedless = text === linkOf(marks) && text.replace(webAddresses, '') === '';
	return isNeedless ? { text, marks: withLook(marks, { link: undefined }) } : run;
}

export const linkOf = (marks: number): string | undefined => lookOf(marks).link;

/** All letters around a place that lead to the same. Right before and behind them counts, too. */
export function linkedTextAt(
	text: TextModel,
	{ paragraph, offset }: Position,
): { link: string; range: Range } | undefined {
	let found: { link: string; start: number; end: number } | undefined;
	let start = 0;
	for (const run of text.paragraphs[paragraph].runs) {
		const end = start + run.text.length;
		const link = linkOf(run.marks);
		if (found && found.end === start && found.link === link) found.end = end;
		else if (found && offset <= found.end) break;
		else found = link === undefined ? undefined : { link, start, end };
		start = end;
	}
	if (!found || offset < found.start || offset > found.end) return undefined;
	return { link: found.link, range: rangeIn(paragraph, found.start, found.end - found.start) };
}

/** Addresses that letters lead to. Headings have none outside the document. */
export function linksIn(paragraphs: readonly Paragraph[]): { link: string; range: Range }[] {
	return paragraphs.flatMap(({ runs }, paragraph) => {
		let end = 0;
		return runs.flatMap(({ text, marks }) => {
			end += text.length;
			const link = linkOf(marks);
			const isAddress = link !== undefined && !link.startsWith('#');
			return isAddress ? [{ link, range: rangeIn(paragraph, end - text.length, text.length) }] : [];
		});
	});
}

/** Who writes right before or behind a link doesn't go on with it. */
export function isWithinLink(text: TextModel, place: Position): boolean {
	const { range } = linkedTextAt(text, place) ?? {};
	return range !== undefined && range.from.offset < place.offset && place.offset < range.to.offset;
}

/** The letters at the caret stay, and lead nowhere. */
export function removeLink({ text, selection, history }: TextView): boolean {
	const { range } = linkedTextAt(text, selection.from) ?? {};
	if (!range) return false;
	history.close();
	text.changeMarks(history.edit('link'), range.from, range.to, (marks) =>
		withLook(marks, { link: undefined }),
	);
	history.close();
	return true;
}
