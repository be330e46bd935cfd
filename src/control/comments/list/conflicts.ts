/** Others change or remove the very comment that somebody is writing in. Nothing that is written goes. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { generateModalId, showInfoModalWithOptions } from '../../jsdialog/host/localModals';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NEW, NO_PARENT } from '../records/CommentData';
import { isSameText } from '../records/Words';

const MODAL = 'comments-update';

export const conflicts = {
	/** Gives a card what the server has of its comment now. */
	_changeCard(this: CommentSection, card: Comment, data: CommentData): void {
		if (card.isLocal) {
			this.unanswered.adopt(card, data);
			return;
		}
		const { sent } = card;
		if (sent && isSameText(sent, data)) card.sent = undefined;
		const isRewritten = !sent && !isSameText(card.data, data);
		// What is on its way to the server comes after this.
		card.setData(card.sent ? { ...data, ...card.sent } : data);
		if (!isRewritten || card.draft?.box !== 'edit') return;
		if (card.hasNewText()) this._askWhichText(card);
		else card.refillBox();
	},

	/** Asks whose text is to stay. By the answer there may be yet another one: the newest counts. */
	_askWhichText(this: CommentSection, card: Comment): void {
		const { uiManager } = this.map;
		if (document.getElementById(generateModalId(MODAL))) return;
		uiManager.showYesNoButton(
			MODAL,
			_('Comments Updated'),
			_('Another user has updated the comment. Would you like to overwrite those changes?'),
			_('Overwrite'),
			_('Update'),
			() => app.layoutingService.appendLayoutingTask(() => card.focus()),
			() => {
				card.closeBox();
				this.leaveCards();
			},
			false,
			// Whoever writes on without looking loses nothing by it.
			`${generateModalId(MODAL)}-yesbutton`,
		);
	},

	/** Takes a card away. What somebody writes in it becomes a new comment at the same place. */
	_endComment(this: CommentSection, card: Comment): void {
		const words = card.isRemovedHere ? undefined : card.newWords();
		const isWriting = card.elements.container.contains(document.activeElement);
		this.takeCard(card);
		this.map.fire('deleteannotation');
		if (!words) return;
		const rest = this.add({
			...card.data,
			...{ id: NEW, parent: NO_PARENT, author: this.userName(), text: '', html: '', resolved: false },
			...{ layoutStatus: undefined, trackchange: false, description: undefined },
		});
		rest.isElsewhere = true;
		rest.editAgain(words);
		this.map.uiManager.closeModal(generateModalId(MODAL));
		if (isWriting) {
			// At once, or the next letter would go into the document.
			this.layout();
			rest.focus();
		}
		// The closing modal gives the focus back first.
		const callback = () => void app.layoutingService.appendLayoutingTask(() => rest.focus());
		showInfoModalWithOptions(MODAL, {
			title: _('Comments Updated'),
			messages: [_('Another user has removed this comment.')],
			buttons: [{ text: _('OK'), callback }],
		});
	},
};
