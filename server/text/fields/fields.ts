/**
 * What is more than text in a text. Web addresses are links, and text in brackets is a field: a date such as
 * [2024-02-29], a day of the week such as [Sunday], or a picture, which is [picture] until there is one.
 */

import type { ContentControl } from '../../../src/protocol/fields';
import { pictureCharacters } from '../pictures/pictures';
import { type Position, type Range, rangeIn, type TextModel } from '../TextModel';
import type { TextView } from '../TextView';
import { linkedTextAt, webAddresses } from './links';

export interface Field extends Pick<ContentControl, 'alias' | 'items' | 'selected' | 'date' | 'currentDate'> {
	/** What is between the brackets. */
	content: Range;
	isPicture?: boolean;
}

export const weekdays = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'];

const inBrackets = /(?<=\[)[^[\]]+(?=\])/g;

export function fieldAt(text: TextModel, place: Position): Field | undefined {
	const found = findAround(text, place, inBrackets);
	if (!found) return undefined;
	const { match, range: content } = found;
	if (isDate(match)) return { content, alias: 'Date', date: true, currentDate: `${match}T00:00:00Z` };
	if (weekdays.includes(match)) {
		return { content, alias: 'Day', items: weekdays, selected: weekdays.indexOf(match) };
	}
	return isPicture(match) ? { content, alias: 'Picture', isPicture: true } : undefined;
}

const isPicture = (content: string) => content === 'picture' || content.replace(pictureCharacters, '') === '';

/** What clients leave to the server when it is pressed, from left to right. */
export function pressedIn(text: string): { from: number; to: number; type: string }[] {
	const find = (pattern: RegExp, type: string) =>
		Array.from(text.matchAll(pattern), ({ 0: match, index }) => ({
			from: index,
			to: index + match.length,
			type,
			match,
		}));
	const fields = find(inBrackets, 'field').filter(
		({ match }) => isDate(match) || weekdays.includes(match) || isPicture(match),
	);
	return [...find(webAddresses, 'url'), ...fields].sort((a, b) => a.from - b.from);
}

/** The field that the caret is in. Slides have none. */
export function fieldOf({ document, text, caret }: TextView): Field | undefined {
	return document.type === 'text' ? fieldAt(text, caret) : undefined;
}

export function isDate(text: string): boolean {
	return /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(Date.parse(text));
}

/** Of the letters at a place, or written out there. */
export function linkAt(text: TextModel, place: Position): { link: string; range: Range } | undefined {
	const written = findAround(text, place, webAddresses);
	return linkedTextAt(text, place) ?? (written && { link: written.match, range: written.range });
}

function findAround(text: TextModel, { paragraph, offset }: Position, pattern: RegExp) {
	for (const { 0: match, index } of text.paragraphs[paragraph].text.matchAll(pattern)) {
		if (index <= offset && offset <= index + match.length) {
			return { match, range: rangeIn(paragraph, index, match.length) };
		}
	}
	return undefined;
}
