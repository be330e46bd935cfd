/** The words in which people with a screen reader hear what they can't see, beside the text itself. */

import { _ } from '../../core/translate';
import type { CommentAnchor, Stretch, TableSize } from '../../protocol/accessibility';
import type { ContentControl } from '../../protocol/fields';
import type { InlineElements } from '../tile/notices/inlineElements';

/** As `setA11yComments` gets it from the list of comments. */
export interface ReadableComment {
	id: string;
	author: string;
	text: string;
	anchorPos: unknown;
}

/** "Recorded change, Link" where the caret stands in both, and nothing in plain text. */
export function describePlace(
	{ links, changes, contentControls, comments, errors }: InlineElements,
	position: number,
	commentsById: ReadonlyMap<string, ReadableComment>,
): string {
	const around = <Item extends Stretch>(elements: unknown) =>
		listOf<Item>(elements).filter(({ start, end }) => Number(start) <= position && position < Number(end));
	const commented = listOf<CommentAnchor>(comments).filter(
		({ anchor = 0, end }) => anchor <= position && position < end,
	);
	return sentence([
		...around(links).map(() => _('Link')),
		...around(changes).map(() => _('Recorded change')),
		...around<Stretch & ContentControl>(contentControls).map(({ alias }) => alias || _('Field')),
		...commented.map(({ id }) => describeComment(commentsById.get(id))),
		...around(errors).map(() => _('Misspelled')),
	]);
}

export function describeComment(comment: ReadableComment | undefined): string {
	return comment ? `${_('Comment')}: ${comment.author}, ${comment.text}` : _('Comment');
}

/** "1240 B3" for a cell, "455 B3:B5 selected" for several, "Harbour selected" for an object. */
export function describeSelection(
	isCell: boolean,
	action: string | undefined,
	name: string | undefined,
	text: string | undefined,
	contentControl: ContentControl | undefined,
): string {
	const what = [text, name, contentControl?.alias].filter(Boolean).join(' ');
	if (!what || (isCell && action === 'create')) return what;
	const words = action === 'remove' || action === 'delete' ? _('%1 not selected') : _('%1 selected');
	return words.replace('%1', () => what);
}

/** What has changed on the way from one table cell to another. Rows and columns count from 0. */
export function describeTableCell(
	outCount: number,
	entered: TableSize[],
	[row, column]: [number, number],
	[rowSpan, columnSpan]: [number, number],
	text: string | undefined,
): string {
	const span = (first: number, count: number) =>
		count > 1 ? `${first + 1}–${first + count}` : String(first + 1);
	const sizes = entered.map(({ rows, columns }) =>
		_('Table with %1 rows and %2 columns').replace('%1', String(rows)).replace('%2', String(columns)),
	);
	return sentence([
		outCount > 0 && _('Out of table'),
		...sizes,
		_('Row %1, column %2').replace('%1', span(row, rowSpan)).replace('%2', span(column, columnSpan)),
		text,
	]);
}

export function sentence(parts: (string | false | undefined)[]): string {
	return parts.filter(Boolean).join(', ');
}

/** Reports come from outside, and may leave a list out. */
export function listOf<Item>(value: unknown): Item[] {
	return Array.isArray(value) ? [...value] : [];
}
