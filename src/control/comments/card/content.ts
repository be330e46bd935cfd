/** What a card shows of its record. */

import { markLinks } from '../../../app/interface/links';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { CommentLayoutStatus } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import type { CommentData } from '../records/CommentData';
import type { Words } from '../records/Words';
import { nameElements } from './elements';

export const content = {
	updateContent(this: Comment): void {
		const { author, date, caption, text, state } = this.elements;
		const { data } = this;
		nameElements(this.elements, data.id);
		author.textContent = data.author;
		date.textContent = dateOf(data);
		caption.textContent = data.description ?? '';
		const isRemoved = data.layoutStatus === CommentLayoutStatus.DELETED;
		state.textContent = isRemoved ? _('Removed') : data.resolved ? _('Resolved') : '';
		this.showText(text, data);
		// With the keyboard people come to the text first.
		text.ariaDescription = [data.author, this._replyLabel(), state.textContent].filter(Boolean).join(', ');
		this.updateEditability();
		this.noteNewHeight();
	},

	_replyLabel(this: Comment): string {
		const parent = this.list.threads.parentOf(this);
		return parent ? _('Reply to {0}').replace('{0}', () => parent.data.author) : '';
	},

	/** Shows a text, unless the element has it: most comments only move, as their words do while people type. */
	showText(this: Comment, element: HTMLElement, { text, html }: Words): void {
		const written = html || text;
		if (element.dataset.shown === written) return;
		element.dataset.shown = written;
		if (html) element.innerHTML = app.QFUtil.sanitize(html);
		else element.textContent = text;
		void markLinks(element).then(() => this.noteNewHeight());
	},

	/** Offers what people may do with it, as long as they don't only read. */
	updateEditability(this: Comment): void {
		const { menuButton, editButton, changeTools } = this.elements;
		const { uiManager, wopi } = app.map;
		const mayChange = app.isCommentEditingAllowed() || this.isAuthor();
		// Until the server knows the comment, there is nothing to choose for it.
		menuButton.hidden = !mayChange || this.isLocal;
		const mayEdit = this.isAuthor() && uiManager.isCommandVisible('.vyx:EditAnnotation');
		editButton.hidden = !mayEdit || this.isLocal;
		const maySettle = app.isRedlineManagementAllowed() && !wopi.HideChangeTrackingControls;
		changeTools.hidden = !maySettle || app.map.isReadOnlyMode();
	},
};

/** On the reader's clock. What is no date shows as it came. */
export function dateOf({ dateTime, dateTimeUtc }: CommentData): string {
	const date = new Date(dateTimeUtc ? `${dateTimeUtc.replace(/[,Z].*/, '')}Z` : dateTime.replace(/,.*/, ''));
	if (Number.isNaN(date.getTime())) return dateTime;
	return date.toLocaleString(document.documentElement.lang || undefined, {
		year: 'numeric',
		month: 'short',
		day: 'numeric',
		hour: 'numeric',
		minute: 'numeric',
	});
}
