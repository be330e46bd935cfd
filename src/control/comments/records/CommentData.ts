/** A comment, a reply or a tracked change as its card has it. */

import { app } from '../../../core/app';
import type { Quad } from '../../../geometry/SimpleRectangle';
import type { ChangeReport, CommentReport } from '../../../protocol/comments';
import { readRectangles } from '../../../protocol/rectangles';

/** Of the one comment that only this page knows, as it is still being written. */
export const NEW = 'new';
/** The parent of whatever answers nothing. */
export const NO_PARENT = '0';

export interface CommentData {
	/** "change-" and its number, for a tracked change. */
	id: string;
	parent: string;
	author: string;
	dateTime: string;
	dateTimeUtc?: string;
	text: string;
	/** The text with its formats, or nothing. Outside markup: it must be sanitized. */
	html: string;
	resolved: boolean;
	threaded: boolean;
	/** One of `CommentLayoutStatus`. */
	layoutStatus?: number;

	/** Of a tracked change: its number, and what it did. */
	trackchange: boolean;
	index?: number;
	description?: string;

	/** What it is about, in twips: lines of a text, or the marker on a slide. In a sheet the cells tell. */
	rectangles: Quad[];
	/** The rectangle is an area that somebody has chosen. */
	hasArea: boolean;
	part?: string;
	tab?: number;
	/** First column and row, last column and row. */
	cellRange?: Quad;

	/** What somebody has chosen for a new one on a slide, before it has its rectangle. */
	position?: [x: number, y: number];
	size?: [width: number, height: number];
}

/** Nothing when it has no place: that is said in the log. */
export function readComment(report: CommentReport): CommentData | undefined {
	const { parentId, parent, tab, layoutStatus, cellRange } = report;
	const places = report.textRange || report.anchorPos || report.rectangle || '';
	const rectangles = readRectangles(places);
	const cells = cellRange?.match(/\d+/g)?.map(Number);
	if (!rectangles.length && cells?.length !== 4) {
		app.console.error('Found no rectangles in comment!', report.id);
		return undefined;
	}
	return {
		id: String(report.id),
		parent: String((Number(parentId) !== 0 && parentId) || parent || NO_PARENT),
		author: report.author ?? '',
		dateTime: report.dateTime ?? '',
		dateTimeUtc: report.dateTimeUtc,
		text: report.text ?? '',
		html: report.html ?? '',
		resolved: report.resolved === 'true',
		threaded: report.threaded === 'true',
		layoutStatus: layoutStatus === undefined ? undefined : Number.parseInt(layoutStatus, 10),
		trackchange: false,
		rectangles,
		hasArea: Boolean(report.hasArea),
		part: report.part,
		tab: tab === undefined ? undefined : Number(tab),
		cellRange: cells as Quad | undefined,
	};
}

export function readChange(report: ChangeReport): CommentData | undefined {
	const rectangles = readRectangles(report.textRange ?? '');
	if (!rectangles.length) {
		app.console.warn('Redline received has invalid textRange', report.index);
		return undefined;
	}
	return {
		id: `change-${report.index}`,
		parent: NO_PARENT,
		author: report.author ?? '',
		dateTime: report.dateTime ?? '',
		text: report.comment ?? '',
		html: '',
		resolved: false,
		threaded: false,
		trackchange: true,
		index: report.index,
		description: report.description,
		rectangles,
		hasArea: false,
	};
}

/** What a card shows of its record, and nothing of its place. */
const shownMembers = [
	'id',
	'author',
	'dateTime',
	'dateTimeUtc',
	'text',
	'html',
	'resolved',
	'layoutStatus',
	'description',
] as const;

export function showsTheSame(a: CommentData, b: CommentData): boolean {
	return shownMembers.every((name) => a[name] === b[name]);
}

/** Around all that it is about, in twips. */
export function anchorOf({ rectangles, cellRange }: CommentData): Quad {
	const { sheetGeometry } = app.map._docLayer;
	if (cellRange) {
		const [x1, y1, x2, y2] = cellRange;
		return sheetGeometry?.getCellsArea({ x: x1, y: y1 }, { x: x2, y: y2 }, 'tiletwips') ?? [0, 0, 0, 0];
	}
	const left = Math.min(...rectangles.map(([x]) => x));
	const top = Math.min(...rectangles.map(([, y]) => y));
	const right = Math.max(...rectangles.map(([x, , width]) => x + width));
	const bottom = Math.max(...rectangles.map(([, y, , height]) => y + height));
	return [left, top, right - left, bottom - top];
}
