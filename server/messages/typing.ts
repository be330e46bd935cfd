/** Typed text, deletions and keys. */

import { textForm } from '../../src/protocol/forms';
import { key, removeTextContext, resetSelection, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { KEY_MASK, VYXModifier } from '../../src/protocol/modifiers';
import { FindInText } from '../dialogs/FindInText';
import { openContextMenu } from '../text/contextMenu';
import { readPlain } from '../text/copying/html';
import { moveInList } from '../text/looks/lists';
import {
	nextCharacter,
	nextWord,
	nextWordStart,
	passHidden,
	previousCharacter,
	previousWord,
} from '../text/movement';
import { endOfText } from '../text/notes/notes';
import { Mark, type Position, type TextModel } from '../text/TextModel';
import type { TextView as View } from '../text/TextView';
import { goToNextCell, goToNextRow } from '../text/tables/tables';
import {
	breakParagraph,
	removeBefore,
	removeSelection,
	removeTo,
	toggleMark,
	type,
} from '../text/writing/editing';
import { openField } from './fields';
import { on } from './handler';

export const typing = [
	on(textInput, (view: View, { text }) => type(view, readPlain(text))),

	on(removeTextContext, removeAround),

	on(key, (view: View, message) => {
		// The result is dropped here. `keysAndShortcuts` uses it to decide whether a command gets
		// the key.
		if (message.type === 'input') pressKey(view, message.key);
	}),

	on(textForm(resetSelection), (view: View) => view.moveTo(view.selection.to)),
];

/** Characters on both sides of the caret, or what is selected. */
export function removeAround(view: View, { before, after }: { before: number; after: number }): void {
	// With a selection both counts are ignored: Backspace and Delete, which come here with a count
	// of 1, remove just the selection.
	if (view.hasSelection) removeSelection(view);
	else {
		if (before) {
			passHidden(view, previousCharacter);
			removeBefore(view, repeat(previousCharacter, view, before));
		}
		// The target is worked out only now, from the caret and the text as the first removal left
		// them. Positions found before it could be out of date.
		if (after) {
			passHidden(view, nextCharacter);
			removeTo(view, repeat(nextCharacter, view, after), 'delete');
		}
	}
}

/** `pressed` is the key's code with the bits of the modifiers that are held. False for one that does nothing here. */
export function pressKey(view: View, pressed: number): boolean {
	const held = (modifier: number) => (pressed & modifier) !== 0;
	const code = pressed & KEY_MASK;
	const ctrl = held(VYXModifier.CTRL);
	const way = wayOf(view, code);
	// With Ctrl, a key that has no move of its own falls back to the plain one, so Ctrl+Up still
	// goes up a line. `press` has no such fallback: Ctrl+Enter finds nothing and gives false.
	const move = (ctrl && ctrlMoves.get(way)) || moves.get(way);
	const press = (ctrl ? ctrlKeys : keys).get(code);
	// Must come before the moves, as Down has one too and would move the caret instead.
	if (code === VYXKey.DOWN && held(VYXModifier.ALT)) openField(view);
	else if (move) move(view, held(VYXModifier.SHIFT));
	else press?.(view, held(VYXModifier.SHIFT));
	// Says whether the key has a use here, not whether anything changed: Left at the very start of
	// the text still gives true, and no shortcut is tried.
	return move !== undefined || press !== undefined;
}

/** Left leads on in a text that is read from the right. */
function wayOf({ text, caret }: View, code: number): number {
	// The paragraph with the caret decides. Only moves are looked up by the swapped key, while
	// `press` goes by the real one.
	if (!text.paragraphs[caret.paragraph].isRightToLeft) return code;
	return code === VYXKey.LEFT ? VYXKey.RIGHT : code === VYXKey.RIGHT ? VYXKey.LEFT : code;
}

/** More than any input method takes back at a time. */
const MOST_REMOVED = 10_000;

/**
 * A step only works out a place, and a move acts on the view. The functions below turn the first
 * into the second.
 */
type Step = (text: TextModel, from: Position) => Position;
type Move = (view: View, extendSelection: boolean) => void;

function repeat(step: Step, { text, caret }: View, times: number): Position {
	let place: Position = { ...caret };
	// A step that stays where it is ends the loop, so a count may be larger than the text: 5 back
	// from offset 2 of the first paragraph stops at offset 0. The limit keeps a huge count from a
	// client from running long.
	for (let i = 0; i < Math.min(times, MOST_REMOVED); i++) {
		const next = step(text, place);
		if (next.paragraph === place.paragraph && next.offset === place.offset) break;
		place = next;
	}
	return place;
}

const by =
	(step: Step): Move =>
	(view, extend) =>
		view.moveTo(step(view.text, view.caret), extend);

/** Left and Right end a selection at its side. */
const sideways =
	(step: Step, side: 'from' | 'to'): Move =>
	(view, extend) => {
		// With offsets 2 to 5 selected, Left goes to 2 and Right to 5, without a further step.
		// With Shift the caret steps on and the selection grows or shrinks.
		const isEnding = view.hasSelection && !extend;
		if (!isEnding) passHidden(view, step);
		view.moveTo(isEnding ? view.selection[side] : step(view.text, view.caret), extend);
	};

/** Up and Down keep to the column where they began. */
const vertically =
	(target: (view: View, column: number) => Position): Move =>
	(view, extend) => {
		// The first press takes the column from the caret, later ones reuse it, so passing through
		// a short line doesn't lose it. It is stored after `moveTo` so that this value is the one
		// that stays.
		const column = view.column ?? view.layout.caretAt(view.caret)[0];
		view.moveTo(target(view, column), extend);
		view.column = column;
	};

const byLine = (step: -1 | 1) =>
	vertically(({ layout, caret }, column) => layout.positionInNextLine(caret, column, step));

const byScreen = (step: -1 | 1) =>
	vertically(({ layout, caret, tiles: { visible } }, column) => {
		const [, top, , height] = layout.caretAt(caret);
		// A little of what was in sight stays there.
		const distance = Math.max(height, (visible.bottom - visible.top) * 0.9);
		// Measured from the middle of the line: with top 1000, height 300 and 10000 in sight, Page
		// Down looks at 1150 + 9000 = 10150.
		return layout.positionAt(column, top + height / 2 + step * distance);
	});

const moves = new Map<number, Move>([
	[VYXKey.LEFT, sideways(previousCharacter, 'from')],
	[VYXKey.RIGHT, sideways(nextCharacter, 'to')],
	[VYXKey.UP, byLine(-1)],
	[VYXKey.DOWN, byLine(1)],
	[VYXKey.PAGEUP, byScreen(-1)],
	[VYXKey.PAGEDOWN, byScreen(1)],
	[VYXKey.HOME, (view, extend) => view.moveTo(view.layout.endsOfLineAt(view.caret).start, extend)],
	[VYXKey.END, (view, extend) => view.moveTo(view.layout.endsOfLineAt(view.caret).end, extend)],
]);

const ctrlMoves = new Map<number, Move>([
	[VYXKey.LEFT, by(previousWord)],
	[VYXKey.RIGHT, by(nextWordStart)],
	[VYXKey.HOME, by(() => ({ paragraph: 0, offset: 0 }))],
	[VYXKey.END, by(endOfText)],
]);

/** At the start of an item it leads deeper into the list, and with Shift out again. */
function pressTab(view: View, isBack: boolean): void {
	// The order matters: a list item is moved first, then a table's next cell is tried, and only
	// then is a tab typed. Shift+Tab that finds neither does nothing, but still counts as used.
	const isAtStart = !view.hasSelection && view.caret.offset === 0;
	if ((isAtStart && moveInList(view, isBack ? -1 : 1)) || goToNextCell(view, isBack)) return;
	if (!isBack) type(view, readPlain('\t'));
}

/**
 * Looked up only without Ctrl. For Enter, a new paragraph is made only if `goToNextRow` gives
 * something falsy.
 */
const keys = new Map<number, (view: View, isShiftHeld: boolean) => void>([
	[VYXKey.CONTEXTMENU, openContextMenu],
	[VYXKey.RETURN, (view) => goToNextRow(view) || breakParagraph(view)],
	[VYXKey.TAB, pressTab],
	[
		VYXKey.ESCAPE,
		(view) => {
			view.brush = undefined;
			view.pictures?.letGo();
		},
	],
	[VYXKey.BACKSPACE, (view) => removeAround(view, { before: 1, after: 0 })],
	[VYXKey.DELETE, (view) => removeAround(view, { before: 0, after: 1 })],
	[
		VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH,
		(view) => removeTo(view, { paragraph: view.caret.paragraph, offset: 0 }, 'to start'),
	],
]);

/** Notes go along with their numbers, but don't take part in what the text becomes, such as a list. */
export function selectAll(view: View): void {
	view.select({ from: { paragraph: 0, offset: 0 }, to: endOfText(view.text) });
}

/**
 * These go before the shortcuts of commands, and Shift makes no difference: Ctrl+Shift+B toggles
 * bold as well. A key added here is therefore lost to every shortcut that has it together with
 * Ctrl.
 */
const ctrlKeys = new Map<number, (view: View) => void>([
	[VYXKey.A, selectAll],
	[VYXKey.H, (view) => new FindInText(view).show()],
	[VYXKey.B, (view) => toggleMark(view, Mark.bold)],
	[VYXKey.I, (view) => toggleMark(view, Mark.italic)],
	[VYXKey.U, (view) => toggleMark(view, Mark.underline)],
	[VYXKey.BACKSPACE, (view) => removeTo(view, previousWord(view.text, view.caret), 'word back')],
	[VYXKey.DELETE, (view) => removeTo(view, nextWord(view.text, view.caret), 'word')],
]);
