/**
 * The boxes of a card, in which people change a comment or answer it. One is open at a time. Whoever leaves a box with
 * something new in it finds it saved: the box stays open, and "Delete" takes it back.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { Comment } from '../Comment';
import type { Words } from '../records/Words';

export interface Draft {
	box: 'edit' | 'reply';
	/** The box as it opened, or as its text was last sent. */
	known: string;
	/** Its text was sent as the writer left. Whoever takes it back has these words again, or no comment at all. */
	saved?: { before?: Words };
}

export const editing = {
	edit(this: Comment): void {
		this.showText(this.elements.editText, this.data);
		this._openBox('edit');
	},

	reply(this: Comment): void {
		this._openBox('reply');
	},

	/** Opens the box with words that nobody has saved, to go on with. */
	editAgain(this: Comment, words: Words): void {
		this.edit();
		this.showText(this.elements.editText, words);
		this.draft!.known = '';
		this.updateBoxes();
	},

	_openBox(this: Comment, box: Draft['box']): void {
		this.draft = { box, known: this._textBox(box).innerHTML };
		this.list.openCard = this;
		this.updateBoxes();
	},

	/** Counts the text as not saved: what was sent as the writer left has come to nothing. */
	forgetSaving(this: Comment): void {
		this.forgetSent();
		this.draft!.saved = undefined;
		this.draft!.known = '';
		this.updateBoxes();
	},

	/** No answer will come. What is saved from now on goes to where the comment belongs. */
	forgetSent(this: Comment): void {
		this.sent = undefined;
		this.afterAnswer = undefined;
		this.isElsewhere = this.isLocal;
	},

	closeBox(this: Comment): void {
		if (!this.draft) return;
		const textBox = this._textBox(this.draft.box);
		this.draft = undefined;
		textBox.textContent = '';
		delete textBox.dataset.shown;
		this.updateBoxes();
		this.list.onBoxClosed(this);
	},

	/** Puts the words of whoever has changed the comment elsewhere into the box. */
	refillBox(this: Comment): void {
		const { editText } = this.elements;
		this.showText(editText, this.data);
		this.draft!.known = editText.innerHTML;
	},

	/** Shows the box that is open, and what its buttons do now. */
	updateBoxes(this: Comment): void {
		const { container, text, editBox, replyBox, saveButton, cancelButton } = this.elements;
		const { box, saved } = this.draft ?? {};
		text.hidden = box === 'edit';
		editBox.hidden = box !== 'edit';
		replyBox.hidden = box !== 'reply';
		const isAtWork = container.contains(document.activeElement);
		const isSaved = Boolean(saved) && !isAtWork && !this.hasNewText();
		saveButton.textContent = isSaved ? _('Saved') : _('Save');
		cancelButton.textContent = saved ? _('Delete') : _('Cancel');
		this.noteNewHeight();
	},

	_textBox(this: Comment, box: Draft['box']): HTMLElement {
		return box === 'edit' ? this.elements.editText : this.elements.replyText;
	},

	/** Gives the card the keyboard, at the end of the text that is there. */
	focus(this: Comment): void {
		const target = this.draft ? this._textBox(this.draft.box) : this.elements.text;
		// The phone's dialog gives it the focus as soon as it stands.
		if (!target.isConnected) return;
		target.focus({ preventScroll: true });
		document.getSelection()?.selectAllChildren(target);
		document.getSelection()?.collapseToEnd();
	},

	hasNewText(this: Comment): boolean {
		if (!this.draft) return false;
		return withoutLastBreak(this._textBox(this.draft.box).innerHTML) !== withoutLastBreak(this.draft.known);
	},

	/** Those that nobody else has yet. */
	newWords(this: Comment): Words | undefined {
		return this.hasNewText() ? writtenIn(this._textBox(this.draft!.box)) : undefined;
	},

	/** Something would be lost or taken back by "Cancel". */
	hasUnsavedText(this: Comment): boolean {
		if (this.draft?.box === 'reply') return writtenIn(this.elements.replyText).text.trim() !== '';
		return Boolean(this.draft?.saved) || this.hasNewText();
	},

	/** "Save" and "Reply" */
	saveText(this: Comment): void {
		const { draft } = this;
		if (!draft) return;
		if (draft.box === 'edit') {
			if (this.isLocal && !writtenIn(this.elements.editText).text.trim()) {
				this.cancelEdit();
				return;
			}
			// The server tells nobody of what hasn't changed, not even who waits for it.
			if (this.hasNewText()) this._sendText();
			this.closeBox();
		} else this._sendReply();
		this.list.leaveCards();
	},

	_sendText(this: Comment): void {
		const { editText } = this.elements;
		this.setData({ ...this.data, ...writtenIn(editText) });
		this.draft!.known = editText.innerHTML;
		this.list.save(this);
	},

	_sendReply(this: Comment): Comment {
		const words = writtenIn(this.elements.replyText);
		this.closeBox();
		return this.list.saveReply(this, words);
	},

	/** "Cancel" and "Delete" */
	cancelEdit(this: Comment): void {
		const { saved } = this.draft ?? {};
		this.closeBox();
		if (saved?.before) {
			this.setData({ ...this.data, ...saved.before });
			this.list.save(this);
		} else if (saved || this.isLocal) this.list.takeBack(this);
		this.list.leaveCards();
	},

	/** Saves for who leaves. What interrupts a writer doesn't count: a notice, another window over an empty box. */
	onFocusOut(this: Comment, { relatedTarget }: FocusEvent): void {
		if (!this.draft || this.container.contains(relatedTarget as Node | null)) return;
		// There it is a dialog, which people close.
		if (window.mode.isSmallScreenDevice() && document.hasFocus()) return;
		const isInterrupted = (relatedTarget as Element | null)?.closest(
			'dialog, [role="dialog"].modalpopup, [role="alertdialog"]',
		);
		if (isInterrupted || app.map.uiManager.isUIBlocked() || !app.socket.connected()) return;
		this.leaveBox();
	},

	leaveBox(this: Comment): void {
		const { draft } = this;
		if (!draft) return;
		if (this.hasNewText()) this._saveByItself(draft);
		else if (!this._textBox(draft.box).textContent && document.hasFocus()) this.closeUnchanged();
	},

	/** Closes a box with nothing new in it. A new comment without a word goes with it. */
	closeUnchanged(this: Comment): void {
		const isUnsent = this.isLocal && !this.draft?.saved;
		this.closeBox();
		if (isUnsent) this.list.takeBack(this);
	},

	_saveByItself(this: Comment, draft: Draft): void {
		if (draft.box === 'reply') {
			const reply = this._sendReply();
			reply.edit();
			reply.draft!.saved = {};
			reply.updateBoxes();
			// The browser gives it back to who returns to the window.
			if (!document.hasFocus()) reply.focus();
			return;
		}
		const { text, html } = this.data;
		draft.saved ??= this.isLocal ? {} : { before: { text, html } };
		this._sendText();
		this.updateBoxes();
	},
};

function writtenIn(box: HTMLElement): Words {
	// biome-ignore lint/performance/useDomNodeTextContent: only this has the lines as they show
	return { text: box.innerText, html: withoutLastBreak(box.innerHTML) };
}

/** Some browsers put one behind all that is written. */
function withoutLastBreak(html: string): string {
	return html.replace(/<br>$/, '');
}
