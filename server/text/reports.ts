/** What is told of people in a text: their carets, what they have selected, and its format. */

import { stateChanged } from '../../src/protocol/commands';
import {
	cursorVisible,
	invalidateCursor,
	invalidateViewCursor,
	textSelection,
	textSelectionEnd,
	textSelectionStart,
	textViewSelection,
	viewCursorVisible,
} from '../../src/protocol/cursors';
import { contentControl } from '../../src/protocol/fields';
import { context } from '../../src/protocol/notices';
import { writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import type { View } from '../View';
import { fieldOf, linkAt } from './fields/fields';
import { alignmentStates } from './looks/alignment';
import { fontNameOf, fontSizeAt } from './looks/letterFormats';
import { colourOf, lookOf } from './looks/letterLooks';
import { listStates } from './looks/lists';
import { spacingStates } from './looks/spacing';
import { noteStates } from './notes/notes';
import { pictureOf } from './pictures/pictures';
import { tellOfParagraph } from './readOut';
import { Mark, textIn } from './TextModel';
import type { TextView } from './TextView';
import { tableLookStates } from './tables/tableLooks';
import { tableStates } from './tables/tables';
import { marksAtCaret } from './writing/editing';

/** The context of a place that has nothing special. */
export const PLAIN_TEXT = 'Text';

/**
 * The messages are returned, not sent, and no `editorViewId` goes with the caret, as nobody has
 * just moved it. `mode` is handed in because the caret and the selection are written with it;
 * whether the caret is visible is told without one.
 */
export function introduceTextView(view: TextView, mode: number): string[] {
	return [viewCursor(view, mode), viewVisible(view), viewSelection(view, mode)];
}

function viewVisible({ id, isWriting }: TextView): string {
	return viewCursorVisible.write({ viewId: id, visible: isWriting ? 'true' : 'false' });
}

/**
 * `told` remembers what this view last heard, and each step compares with it and updates it. The
 * descriptions of selection, context, format and field are skipped together when nothing they hang
 * on has changed; the caret is checked at every call, since the answer to someone's own input may
 * be due even then.
 */
export function tellOfText(view: TextView, author: View, wasInput: boolean): void {
	const { text, part, objectId, caret, anchor, chosenMarks, found, told } = view;
	// Both `caret` and `anchor` are in it, as extending a selection moves only one of them.
	// `chosenMarks` is there because the format can change while text and caret stay the same.
	const state = JSON.stringify([part, objectId, text.version, caret, anchor, chosenMarks, found.length]);
	// Long selections take a while to describe.
	if (state !== told.state) {
		told.state = state;
		tellOfSelection(view);
		tellOfContext(view);
		tellOfFormat(view);
		tellOfField(view);
	}
	// Also around a picture that is selected.
	if (view.isReadOut && (view.isWriting || view.pictures)) tellOfParagraph(view, wasInput && view === author);
	const { isWriting } = view;
	// Compared before the next line overwrites it. The news goes to the view's own client first,
	// and to the others only after the caret has been told.
	const isNews = told.isWriting !== isWriting;
	told.isWriting = isWriting;
	if (isNews) view.client.send(cursorVisible.write(isWriting));
	tellOfCaret(view, author, wasInput);
	// Others have to know of a caret to hide it.
	if (isNews) view.sendToOthers(viewVisible(view));
}

/**
 * The rectangles are compared as they are written, so a caret that moves with nothing selected
 * sends nothing here. When a selection goes away, the empty list differs from the last one and
 * clears it for everyone.
 */
function tellOfSelection(view: TextView): void {
	const rectangles = selectionOf(view);
	const selection = writeRectangles(rectangles);
	if (selection === view.told.selection) return;
	view.told.selection = selection;
	// Who has selected a picture sees its handles instead.
	const own = view.pictures?.picture ? [] : rectangles;
	// With `slice` an empty selection gives empty lists instead of an undefined rectangle. A
	// selection of one rectangle is both its own start and its own end.
	view.client.send(textSelectionStart.write({ rectangles: own.slice(0, 1) }));
	view.client.send(textSelectionEnd.write({ rectangles: own.slice(-1) }));
	view.client.send(textSelection.write({ rectangles: own }));
	// The others get all rectangles, also those of a picture, which the view's own client was just
	// spared.
	view.sendToOthers((mode) => viewSelection(view, mode));
}

/** Whoever opens a document takes it for a plain text. */
export function tellOfContext(view: TextView): void {
	const { context: place, told } = view;
	// Once something other than plain text has been told, `told.lines` has an entry for it, and
	// plain text must be sent too, or the client would stay in the old context.
	if (place.contexts[0] === PLAIN_TEXT && !told.lines?.has(context.prefix)) return;
	view.sendNews(context.write(place));
}

/** A picture that is selected by itself, and a table, have tabs of their own in the ribbon. */
export function contextInText({ text, selection, hasSelection }: TextView): string | undefined {
	// Only a selection within one paragraph can be a picture, so `others` must be empty. Without a
	// selection there is no paragraph, and `pictureOf` is asked about an empty text.
	const [paragraph, ...others] = hasSelection ? text.read(selection.from, selection.to) : [];
	const isPicture = !others.length && pictureOf(paragraph?.runs.map((run) => run.text).join('') ?? '');
	// Where the selection begins decides. One that starts in the line above a table and ends in a
	// row isn't in a table. A picture selected in a cell counts as a picture, as that is asked
	// first.
	const isTable = text.paragraphs[selection.from.paragraph].columns !== undefined;
	return isPicture ? 'Graphic' : isTable ? 'Table' : undefined;
}

/**
 * Sent for one of three reasons: the rectangle is another one, the place in `caretPlace` is, or
 * this view has just made an input. The last is answered even if the caret stays, with the
 * `inputSequence` of the view.
 */
function tellOfCaret(view: TextView, author: View, wasInput: boolean): void {
	const rectangle = writeRectangle(view.layout.caretAt(view.caret));
	const moved = rectangle !== view.told.caret;
	const inText = view.caretPlace;
	const place = JSON.stringify(inText);
	if (!moved && place === view.told.caretInText && !(wasInput && view === author)) return;
	view.told.caret = rectangle;
	view.told.caretInText = place;
	// Left out when people move their own caret, so its presence tells the client that somebody
	// else's change has moved it.
	const editorViewId = view === author ? undefined : author.id;
	const { inputSequence } = view;
	// Without a link at the caret both are undefined, and so is `hyperlink`.
	const { link, range } = linkAt(view.text, view.caret) ?? {};
	const hyperlink = link && range ? { link, text: textIn(view.text, range) } : undefined;
	view.client.send(
		invalidateCursor.write({
			viewId: view.id,
			editorViewId,
			rectangle,
			...inText,
			inputSequence,
			hyperlink,
		}),
	);
	// An answer to an input that moved nothing is of no use to the others, so only a new rectangle
	// reaches them.
	if (moved) view.sendToOthers((mode) => viewCursor(view, mode, editorViewId));
}

/** Of the text that the commands are for, which may stand in a window. */
export function tellOfFormat(view: TextView): void {
	// Only states that differ from the last ones are sent; at first there are none to compare
	// with, so all of them go out. What `formatOf` leaves out, as the table states outside of
	// tables, keeps its old value in `told.format` and isn't sent again until it differs.
	const { told } = view;
	const format = formatOf(view);
	for (const [commandName, state] of Object.entries(format)) {
		if (told.format?.[commandName] !== state) view.client.send(stateChanged.write({ commandName, state }));
	}
	// The styles of tables stay known.
	told.format = { ...told.format, ...format };
}

/**
 * Everything about the paragraph is read where the selection begins, so a selection over several
 * paragraphs shows the state of its first one.
 */
function formatOf(view: TextView): Record<string, string> {
	const marks = marksAtCaret(view);
	const paragraph = view.text.paragraphs[view.selection.from.paragraph];
	// Pairs of a command and whether it is on. They become the words true and false below.
	const switches = [
		...formatCommands.map(([name, mark]) => [name, (marks & mark) !== 0] as const),
		...alignmentStates(view),
		...spacingStates(paragraph),
		...listStates(paragraph),
		...tableStates(paragraph),
		...noteStates(paragraph),
	];
	// Colours that aren't set are told as -1. With `??` a colour of 0, which is black, stays 0.
	return {
		...Object.fromEntries(switches.map(([name, state]) => [name, String(state)])),
		...tableLookStates(view),
		'.vyx:FontColor': String(colourOf(marks)),
		'.vyx:CharBackColor': String(lookOf(marks).highlight ?? -1),
		'.vyx:BackgroundColor': String(paragraph.ground ?? -1),
		'.vyx:CharFontName': fontNameOf(marks),
		'.vyx:FontHeight': String(fontSizeAt(view, marks)),
		'.vyx:Spacing': String(lookOf(marks).spacing ?? 0),
	};
}

/** The field that the caret is in. Those who were in none before hear nothing of having left it. */
function tellOfField(view: TextView): void {
	// As with the context, `told.lines` shows whether a field was ever told of. Only then does
	// leaving one need a message to hide it.
	const { layout, told } = view;
	const field = fieldOf(view);
	if (!field && !told.lines?.has(contentControl.prefix)) return;
	if (!field) {
		view.sendNews(contentControl.write({ action: 'hide' }));
		return;
	}
	// `content` is used for the rectangles, and `isPicture` is taken out so that neither gets into
	// the message with the rest of the description.
	const { content, isPicture: _isPicture, ...description } = field;
	const rectangles = writeRectangles(layout.selectionBetween(content.from, content.to));
	view.sendNews(contentControl.write({ action: 'show', rectangles, ...description }));
}

/**
 * `formatOf` tests each mark as a bit in the marks at the caret, so several can be on at once.
 */
export const formatCommands = [
	['.vyx:Bold', Mark.bold],
	['.vyx:Italic', Mark.italic],
	['.vyx:Underline', Mark.underline],
	['.vyx:Strikeout', Mark.strikeout],
	['.vyx:SubScript', Mark.subscript],
	['.vyx:SuperScript', Mark.superscript],
] as const;

/**
 * Places that a search has marked come before the selection: while there are any, all of them are
 * shown as selected.
 */
function selectionOf({ layout, hasSelection, selection: { from, to }, found }: TextView) {
	if (found.length) return found.flatMap((place) => layout.selectionBetween(place.from, place.to));
	return hasSelection ? layout.selectionBetween(from, to) : [];
}

/**
 * `mode` belongs to whoever receives it, which is why `sendToOthers` is given a function that
 * calls this for each mode.
 */
function viewCursor({ id, layout, part, caret }: TextView, mode: number, editorViewId?: number): string {
	const rectangle = writeRectangle(layout.caretAt(caret));
	return invalidateViewCursor.write({ viewId: id, editorViewId, rectangle, part, mode });
}

/**
 * Also written when nothing is selected, as that is how the others learn that a selection has
 * gone.
 */
function viewSelection(view: TextView, mode: number): string {
	return textViewSelection.write({
		viewId: view.id,
		selection: writeRectangles(selectionOf(view)),
		part: view.part,
		mode,
	});
}
