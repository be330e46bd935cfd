/** What a card shows of its record. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { CommentLayoutStatus } from '../../../protocol/comments';
import type { Comment } from '../Comment';

export const content = {
	updateContent(this: Comment): void {
		const { author, date, caption, text, state, editText } = this.elements;
		const { data } = this;
		author.textContent = data.author;
		date.textContent = dateOf(data.dateTimeUtc ?? data.dateTime);
		caption.textContent = data.description ?? '';
		const isRemoved = data.layoutStatus === CommentLayoutStatus.DELETED;
		state.textContent = isRemoved ? _('Removed') : data.resolved ? _('Resolved') : '';
		for (const element of this.openBox === 'edit' ? [text] : [text, editText]) {
			if (data.html) element.innerHTML = app.QFUtil.sanitize(data.html);
			else element.textContent = data.text;
		}
		this.updateEditability();
		this.noteNewHeight();
	},

	updateEditability(this: Comment): void {
		this.elements.menuButton.hidden = !app.isCommentEditingAllowed() && !this.isAuthor();
	},
};

/** What is no date shows as it came. */
function dateOf(written: string): string {
	const date = new Date(written.replace(/,.*/, ''));
	if (Number.isNaN(date.getTime())) return written;
	return date.toLocaleString(document.documentElement.lang || undefined, {
		weekday: 'short',
		year: 'numeric',
		month: 'short',
		day: 'numeric',
		hour: 'numeric',
		minute: 'numeric',
	});
}
