/**
 * What the views of a document are told. After each message that was handled, `tellViews` compares what every
 * view knows with how things stand, and sends the differences.
 */

import { stateChanged } from '../src/protocol/commands';
import {
	cursorVisible,
	invalidateCursor,
	invalidateViewCursor,
	textSelection,
	textSelectionEnd,
	textSelectionStart,
	textViewSelection,
	viewCursorVisible,
} from '../src/protocol/cursors';
import { writeRectangle, writeRectangles } from '../src/protocol/rectangles';
import { type DocumentStatus, statusUpdate, viewInfo } from '../src/protocol/session';
import { invalidateTiles } from '../src/protocol/tiles';
import { marksAtCaret } from './editing';
import { PAGE_WIDTH } from './layout/PageLayout';
import type { TextDocument } from './TextDocument';
import { Mark } from './text/TextModel';
import type { View } from './View';

/** Text documents are of one part, in one mode. */
const PART = '0';

/** The colours of the views, in turn. */
const colours = [0x116ade, 0xc0392b, 0x1e8449, 0x8e44ad, 0xca6f1e, 0x148f77, 0xb03a7a, 0x5d6d7e, 0x7d6608];

export function statusFor({ document, id }: View): DocumentStatus {
	const { pages, height } = document.layout;
	return {
		type: 'text',
		width: PAGE_WIDTH,
		height,
		viewid: id,
		partscount: 1,
		selectedpart: PART,
		pagerectangles: pages,
	};
}

/** Tells everybody who is here. */
export function tellOfViews(document: TextDocument): void {
	const everybody = viewInfo.write(
		[...document.views.values()].map(({ id, userName, isParked }) => ({
			id,
			userid: userName,
			username: userName,
			userextrainfo: {},
			color: colours[(id - 1) % colours.length],
			readonly: '0',
			parked: isParked ? 'true' : 'false',
		})),
	);
	for (const { client } of document.views.values()) client.send(everybody);
}

/** Tells a new view where the others are. */
export function tellOfOthers(view: View): void {
	for (const other of view.document.views.values()) {
		if (other === view) continue;
		view.client.send(viewCursor(other));
		view.client.send(viewCursorVisible.write({ viewId: other.id, visible: 'true' }));
		view.client.send(viewSelection(other));
	}
	view.client.send(cursorVisible.write(true));
}

/**
 * Tells all views what is new. `author` is the view whose message was handled; when that was numbered input,
 * its caret is reported even where it hasn't moved, as an answer that names the number.
 */
export function tellViews(document: TextDocument, author: View, wasInput: boolean): void {
	tellOfChange(document);
	for (const view of document.views.values()) {
		const { caret, anchor, chosenMarks, told } = view;
		const state = JSON.stringify([document.text.version, caret, anchor, chosenMarks]);
		// Long selections take a while to describe.
		if (state !== told.state) {
			told.state = state;
			tellOfSelection(view);
			tellOfFormat(view);
		}
		tellOfCaret(view, author, wasInput);
		tellOfModification(view);
	}
}

function tellOfChange(document: TextDocument): void {
	const { changedAreas, layout, toldPageCount, views } = document;
	for (const { left, right, top, bottom } of changedAreas.splice(0)) {
		const [width, height] = [right - left, bottom - top];
		const place = { part: PART, mode: 0, x: left, y: top, width, height };
		const invalidation = invalidateTiles.write({ ...place, wid: document.nextNumber() });
		for (const { client } of views.values()) client.send(invalidation);
	}
	if (layout.pageCount === toldPageCount) return;
	document.toldPageCount = layout.pageCount;
	for (const view of views.values()) view.client.send(statusUpdate.write(statusFor(view)));
}

function tellOfSelection(view: View): void {
	const rectangles = selectionOf(view);
	const selection = writeRectangles(rectangles);
	if (selection === view.told.selection) return;
	view.told.selection = selection;
	view.client.send(textSelectionStart.write({ rectangles: rectangles.slice(0, 1) }));
	view.client.send(textSelectionEnd.write({ rectangles: rectangles.slice(-1) }));
	view.client.send(textSelection.write({ rectangles }));
	tellOthers(view, viewSelection(view));
}

function tellOfCaret(view: View, author: View, wasInput: boolean): void {
	const rectangle = writeRectangle(view.document.layout.caretAt(view.caret));
	const moved = rectangle !== view.told.caret;
	if (!moved && !(wasInput && view === author)) return;
	view.told.caret = rectangle;
	const editorViewId = view === author ? undefined : author.id;
	const inputSequence = view.inputSequence || undefined;
	view.client.send(invalidateCursor.write({ viewId: view.id, editorViewId, rectangle, inputSequence }));
	if (moved) tellOthers(view, viewCursor(view, editorViewId));
}

/** Whoever opens a document takes it for unchanged. */
function tellOfModification({ document: { isModified }, told, client }: View): void {
	if (isModified === Boolean(told.modified)) return;
	told.modified = isModified;
	client.send(stateChanged.write({ commandName: '.vyx:ModifiedStatus', state: String(isModified) }));
}

function tellOfFormat(view: View): void {
	const marks = marksAtCaret(view);
	for (const [commandName, mark] of formatCommands) {
		if (view.told.marks !== undefined && (view.told.marks & mark) === (marks & mark)) continue;
		view.client.send(stateChanged.write({ commandName, state: String((marks & mark) !== 0) }));
	}
	view.told.marks = marks;
}

export const formatCommands = [
	['.vyx:Bold', Mark.bold],
	['.vyx:Italic', Mark.italic],
	['.vyx:Underline', Mark.underline],
] as const;

function selectionOf({ document, hasSelection, selection: { from, to } }: View) {
	return hasSelection ? document.layout.selectionBetween(from, to) : [];
}

function viewCursor({ id, document, caret }: View, editorViewId?: number): string {
	const rectangle = writeRectangle(document.layout.caretAt(caret));
	return invalidateViewCursor.write({ viewId: id, editorViewId, rectangle, part: PART, mode: 0 });
}

function viewSelection(view: View): string {
	return textViewSelection.write({
		viewId: view.id,
		selection: writeRectangles(selectionOf(view)),
		part: PART,
	});
}

function tellOthers(view: View, line: string): void {
	for (const other of view.document.views.values()) if (other !== view) other.client.send(line);
}
