/** The boxes of a card, in which people change a comment or answer it. One is open at a time. */

import type { Comment } from '../Comment';

export type OpenBox = 'edit' | 'reply';

export const editing = {
	edit(this: Comment): void {
		this._openBox('edit');
	},

	reply(this: Comment): void {
		this._openBox('reply');
	},

	_openBox(this: Comment, box: OpenBox | undefined): void {
		const { text, editBox, replyBox } = this.elements;
		this.openBox = box;
		text.hidden = box === 'edit';
		editBox.hidden = box !== 'edit';
		replyBox.hidden = box !== 'reply';
		this.noteNewHeight();
	},

	/** At the end of the text that is there. */
	focus(this: Comment): void {
		const { editText, replyText, text } = this.elements;
		const target = this.openBox === 'edit' ? editText : this.openBox === 'reply' ? replyText : text;
		target.focus({ preventScroll: true });
		document.getSelection()?.selectAllChildren(target);
		document.getSelection()?.collapseToEnd();
	},

	saveEdit(this: Comment): void {
		this.data = { ...this.data, ...writtenIn(this.elements.editText) };
		this._openBox(undefined);
		this.updateContent();
		this.list.save(this);
	},

	saveReply(this: Comment): void {
		const { replyText } = this.elements;
		const { text, html } = writtenIn(replyText);
		replyText.textContent = '';
		this._openBox(undefined);
		this.list.saveReply(this, text, html);
	},

	cancelEdit(this: Comment): void {
		this.elements.replyText.textContent = '';
		this._openBox(undefined);
		this.updateContent();
		this.list.cancel(this);
	},

	/** No key reaches the document from here. */
	onCommentKeyDown(this: Comment, event: KeyboardEvent): void {
		event.stopPropagation();
		if (!this.openBox) return;
		if (event.key === 'Escape') this.cancelEdit();
		else if (event.key === 'Enter' && event.ctrlKey) {
			if (this.openBox === 'edit') this.saveEdit();
			else this.saveReply();
		}
	},
};

function writtenIn(box: HTMLElement): { text: string; html: string } {
	// biome-ignore lint/performance/useDomNodeTextContent: only this has the lines as they show
	return { text: box.innerText, html: box.innerHTML };
}
