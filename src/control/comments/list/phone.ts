/** Where phones show comments: in their wizard, as there is no room beside the document. */

import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { PhoneComments } from '../phone/PhoneComments';

export const phone = {
	/** False on larger screens. */
	layOutOnPhone(this: CommentSection): boolean {
		if (!window.mode.isSmallScreenDevice()) return false;
		this._onPhone ??= new PhoneComments(this);
		this._onPhone.update();
		return true;
	},

	toggleCommentWizard(this: CommentSection): void {
		this._onPhone?.toggleList();
	},

	/** At the thread of a card, if one is given. */
	openCommentWizard(this: CommentSection, card?: Comment): void {
		if (!this.openCard) this._onPhone?.openList(card);
	},
};
