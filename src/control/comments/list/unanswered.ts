/**
 * What people write is shown at once, and belongs to the comment that the server makes of it. Until then it is kept: if
 * the connection is lost meanwhile and the next session doesn't have it, its box opens again.
 */

import { app } from '../../../core/app';
import { changesCommand, commentsCommand } from '../../../protocol/comments';
import { commandValuesRequest } from '../../../protocol/input';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import type { CommentData } from '../records/CommentData';
import { isSameText } from '../records/Words';

const savingCommands = ['InsertAnnotation', 'InsertThreadedComment', 'EditAnnotation', 'ReplyComment'].map(
	(name) => `.vyx:${name}`,
);

export const unanswered = {
	_followConnection(this: CommentSection): void {
		const { map, signal } = this;
		const onStatus = ({ statusType }: { statusType: string }) => {
			if (statusType === 'reconnected') this._mayHaveLost = true;
		};
		map.on('statusindicator', onStatus, signal);
		// By then all that is sent again is on its way.
		map.on('unblockUI', () => this._mayHaveLost && this._askForLists(), signal);
		map.on('commandresult', (result) => this._onResult(result), signal);
	},

	/** Refused, as on a protected sheet: commands are answered in their order. */
	_onResult(this: CommentSection, result: { commandName: string; success?: boolean }): void {
		if (result.success !== false || !savingCommands.includes(result.commandName)) return;
		const refused = [...this.cardsById.values()].find(({ sent }) => sent);
		if (refused?.draft) refused.forgetSaving();
		else if (refused) this._lostCards.push(refused);
		this._openLostCard();
	},

	_askForLists(this: CommentSection): void {
		// What is saved from now on, the lists may not have yet.
		this._unsureCards = this.commentList.filter(({ sent }) => sent);
		for (const command of [commentsCommand, changesCommand]) {
			app.socket.sendMessage(commandValuesRequest.write({ command }));
		}
	},

	/** The card whose words the server now tells as a comment. */
	_findAnswered(this: CommentSection, data: CommentData): Comment | undefined {
		return this.commentList.find(
			({ isLocal, sent, data: { author, parent } }) =>
				isLocal && sent && author === data.author && parent === data.parent && isSameText(sent, data),
		);
	},

	/** Whoever writes in the card goes on writing. */
	_adopt(this: CommentSection, card: Comment, data: CommentData): void {
		card.isLocal = false;
		card.sent = undefined;
		this.rename(card, data.id);
		card.setData(data);
		const { afterAnswer } = card;
		card.afterAnswer = undefined;
		afterAnswer?.();
	},

	/** The list of the next session has come: whatever it lacks was lost on the way. */
	_findLost(this: CommentSection): void {
		if (!this._mayHaveLost) return;
		this._mayHaveLost = false;
		this._lostCards = this._unsureCards.filter(({ sent }) => sent);
		this._openLostCard();
	},

	/** One after the other, as one box is open at a time. */
	_openLostCard(this: CommentSection): void {
		if (this.openCard) return;
		const card = this._lostCards.shift();
		if (!card?.sent) return;
		const { sent } = card;
		card.sent = undefined;
		card.isElsewhere = card.isLocal;
		card.editAgain(sent);
	},
};
