/** Keys in a card: they lead through it and to its neighbours, and none of them reaches the document. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { keyboardShortcuts } from '../../../map/commands/Shortcuts';
import { GetTabStops } from '../../jsdialog/focus/focusables';
import type { Comment } from '../Comment';

/** Where the focus goes in a card: to the ends of what Tab goes through, or to what the comment says. */
export type CardStop = 'first' | 'last' | 'body';

/** Milliseconds: screen readers tell of a text that has changed, so the same one must first have been away. */
const SILENCE = 100;

export const keys = {
	// _takeKey tells whether the card used the key: then the browser must not act on it too. What
	// it leaves goes on to the shortcuts.
	onCommentKeyDown(this: Comment, event: KeyboardEvent): void {
		event.stopPropagation();
		// While an input method composes, Enter confirms its letters and must not save or open
		// anything.
		if (event.isComposing) return;
		if (event.key !== 'Escape') this.clearHint();
		if (this._takeKey(event)) event.preventDefault();
		// Commands would change the document.
		else if (!event.getModifierState('AltGraph')) {
			// Windows reports AltGr as Ctrl and Alt together, so a typed character could pass for
			// a shortcut.
			keyboardShortcuts.processEvent(app.UI.language.fromURL, event, false);
		}
	},

	_takeKey(this: Comment, event: KeyboardEvent): boolean {
		const { key, ctrlKey, altKey, metaKey, shiftKey } = event;
		// Comes before the return for modifiers below, which would otherwise let Ctrl + Enter go
		// by.
		if (key === 'Enter' && ctrlKey && this.draft) {
			this.saveText();
			return true;
		}
		if (key === 'F12' && altKey && !ctrlKey && !metaKey && !shiftKey) {
			app.map.focus();
			return true;
		}
		if (ctrlKey || altKey || metaKey) return false;
		if (key === 'Escape') {
			this._onEscape();
			return true;
		}
		// Goes by where the focus is and not by the draft: with a box open, people may still be on
		// the card's text or buttons.
		const isInBox = (event.target as Element).closest('.vexa-annotation-edit') !== null;
		return isInBox ? this._takeKeyInBox(event) : this._takeKeyOnCard(event);
	},

	/** Escape leaves the comment, but never loses what is written. */
	_onEscape(this: Comment): void {
		// The open box may belong to another card. Then that one is closed or, with unsaved text,
		// people are led back to it.
		const card = this.draft ? this : this.list.openCard;
		if (!card) this.list.leaveCards();
		else if (!card.hasUnsavedText()) card.cancelEdit();
		else this.list.navigateAndFocusComment(card);
	},

	_takeKeyInBox(this: Comment, { key, shiftKey, target }: KeyboardEvent): boolean {
		const box = (target as Element).closest('.vexa-annotation-edit')!;
		if (key === 'Tab') {
			const stops = GetTabStops(box);
			// Tab goes round within the box. With three stops, forward from the last gives 3 % 3 =
			// 0, the first; back from the first gives -1, which at() reads as the last.
			const at = stops.indexOf(target as HTMLElement) + (shiftKey ? -1 : 1);
			stops.at(at % stops.length)?.focus({ preventScroll: true });
			return true;
		}
		if (key !== 'PageUp' && key !== 'PageDown') return false;
		const isText = (target as HTMLElement).isContentEditable;
		if (isText) moveCaretToEnd(target as HTMLElement, key === 'PageUp', shiftKey);
		return true;
	},

	_takeKeyOnCard(this: Comment, { key, shiftKey, target }: KeyboardEvent): boolean {
		const { text } = this.elements;
		const isOnText = target === text;
		if (key === 'Tab') {
			this._moveByTab(target as HTMLElement, shiftKey ? -1 : 1);
			return true;
		}
		if (shiftKey) return false;
		// On a button Enter falls through, so that the browser presses it.
		if (key === 'Enter' && isOnText) {
			this.writeOn();
			return true;
		}
		const isForward = key === 'ArrowDown' || key === 'PageDown';
		if (!isForward && key !== 'ArrowUp' && key !== 'PageUp') return false;
		// A long text scrolls first; only at its end does the arrow go on to the next comment.
		if (isOnText && key.startsWith('Arrow') && canScroll(text, isForward)) return false;
		const direction = isForward ? 1 : -1;
		const next = key.startsWith('Page')
			? this.list.getAdjacentThread(this, direction)
			: this.list.getAdjacentComment(this, direction);
		if (next) this.list.focusComment(next, 'body');
		else this.list.focusNextPart(direction);
		return true;
	},

	/** From the last card on into the document. */
	_moveByTab(this: Comment, from: HTMLElement, direction: 1 | -1): void {
		const stops = GetTabStops(this.container);
		// A plain index, since at(-1) would wrap to the last stop. Before the first and behind the
		// last there must be nothing, which leads to the neighbour.
		const stop = stops[stops.indexOf(from) + direction];
		if (stop) {
			this._focusStop(stop);
			return;
		}
		const next = this.list.getAdjacentComment(this, direction);
		if (next) this.list.focusComment(next, direction === 1 ? 'first' : 'last');
		else app.map.focus();
	},

	focusTabStop(this: Comment, stop: CardStop): void {
		const stops = GetTabStops(this.container);
		const { text } = this.elements;
		const target = stop === 'body' && stops.includes(text) ? text : stops.at(stop === 'last' ? -1 : 0);
		if (target) this._focusStop(target);
	},

	_focusStop(this: Comment, stop: HTMLElement): void {
		stop.focus({ preventScroll: true });
		if (!this.list.map._docLayer.isTavlo()) this.list.scrollDocumentToShow(stop.getBoundingClientRect());
	},

	/** How to go on from a box with something unsaved in it. */
	showHint(this: Comment): void {
		this.clearHint();
		const { editBox, replyBox } = this.elements;
		const box = this.draft?.box === 'reply' ? replyBox : editBox;
		// The first button is the cancel one; its label may be "Delete" by now.
		const discard = box.querySelector('button')!.textContent;
		const hint = _('Press Ctrl + Enter to post, or %1 to discard').replace('%1', () => discard);
		this.hintTimer = window.setTimeout(() => {
			box.querySelector('[role="status"]')!.textContent = hint;
			this.noteNewHeight();
		}, SILENCE);
	},

	clearHint(this: Comment): void {
		// A hint still waiting must go as well, or it would appear after the writer has gone on.
		clearTimeout(this.hintTimer);
		for (const hint of this.container.querySelectorAll('[role="status"]:not(:empty)')) {
			hint.textContent = '';
			this.noteNewHeight();
		}
	},
};

function canScroll({ scrollTop, clientHeight, scrollHeight }: HTMLElement, isForward: boolean): boolean {
	// scrollTop may be a fraction while the other two are rounded: 60.4 + 40 < 101 - 1 is false,
	// so less than a pixel left counts as the end.
	return isForward ? scrollTop + clientHeight < scrollHeight - 1 : scrollTop > 0;
}

/** Of the text in a box. */
function moveCaretToEnd(text: HTMLElement, toStart: boolean, selects: boolean): void {
	const selection = document.getSelection();
	if (!selection) return;
	// Counts child nodes, not letters: 0 is before the first, the length behind the last.
	const offset = toStart ? 0 : text.childNodes.length;
	if (selects) selection.extend(text, offset);
	else selection.collapse(text, offset);
}
