/**
 * What people do to comments goes to the server as a command. The cards follow its answer; only boxes open and close
 * at once.
 */

import { app } from '../../../core/app';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NEW, NO_PARENT } from '../records/CommentData';
import type { Words } from '../records/Words';

type Arguments = Record<string, { type: string; value: string | number }>;

/** How many comments this page has made, for the names that they have until the server's answer. */
let madeComments = 0;

const text = (value: string) => ({ type: 'string', value });
const whole = (value: number) => ({ type: 'int32', value: Math.round(value) });

export const commands = {
	/** Sends what the card's record says now. */
	save(this: CommentSection, card: Comment): void {
		const { data } = card;
		if (card.isLocal && card.sent) {
			const { text, html } = data;
			card.afterAnswer = () => {
				// The answer has the words that were sent before.
				card.setData({ ...card.data, text, html });
				this.save(card);
			};
			return;
		}
		card.sent = { text: data.text, html: data.html };
		if (data.trackchange) {
			const number = { type: 'long', value: data.index! };
			const args = { ChangeTrackingId: number, Text: text(data.text) };
			this.map.sendVyxCommand('.vyx:CommentChangeTracking', args, true);
		} else if (card.isLocal) {
			this._insert(card);
		} else {
			const args = { Id: text(data.id), Author: text(data.author), ...this._contentOf(data) };
			this.map.sendVyxCommand('.vyx:EditAnnotation', args, true);
		}
	},

	/** Sends a new comment under a name of its own: the next one may be begun before the server has answered. */
	_insert(this: CommentSection, card: Comment): void {
		this.threads.rename(card, `made-${++madeComments}`);
		const { data } = card;
		// Somebody may have removed what it was to answer.
		if (!this.threads.parentOf(card)) data.parent = NO_PARENT;
		const content = this._contentOf(data);
		if (data.parent !== NO_PARENT) {
			const command = this.map._docLayer.isSlidra() ? '.vyx:ReplyToAnnotation' : '.vyx:ReplyComment';
			this.map.sendVyxCommand(command, { Id: text(data.parent), ...content }, true);
			return;
		}
		if (card.isElsewhere) this._goToPlaceOf(data);
		const place = this.map.isPresentationOrDrawing() ? placeOnSlide(data) : {};
		const command = data.threaded ? '.vyx:InsertThreadedComment' : '.vyx:InsertAnnotation';
		this._onItsPage(data, () =>
			this.map.sendVyxCommand(command, { Author: text(data.author), ...content, ...place }, true),
		);
		if (card.isElsewhere) this._leavePlaceOf(data);
	},

	/** Sends where its marker was dragged. */
	sendPlace(this: CommentSection, { data }: Comment): void {
		const { PositionX, PositionY } = placeOnSlide(data);
		this._onItsPage(data, () =>
			this.map.sendVyxCommand('.vyx:EditAnnotation', { Id: text(data.id), PositionX, PositionY }, true),
		);
	},

	/** Sends an answer, and shows its card at once. */
	saveReply(this: CommentSection, { data }: Comment, words: Words): Comment {
		const own = { id: NEW, parent: data.id, author: this.userName(), dateTime: new Date().toISOString() };
		const reply = this.add({ ...data, ...own, dateTimeUtc: undefined, resolved: false, ...words });
		this.save(reply);
		return reply;
	},

	/**
	 * Sends something for a comment's page. Where all pages lie below each other, the server takes it for the one that
	 * was chosen last.
	 */
	_onItsPage(this: CommentSection, { part }: CommentData, send: () => void): void {
		const page = app.file.fileBasedView && part ? app.slidra.getIndexFromPart(part) : undefined;
		const inView = this.map._docLayer._selectedPart;
		if (page !== undefined) this.map.setPart(page, false);
		send();
		if (page !== undefined) this.map.setPart(inView, false);
	},

	/** The arguments for what was written: with its formats only in texts. */
	_contentOf(this: CommentSection, words: Words): Arguments {
		return this.map.isText() && words.html ? { Html: text(words.html) } : { Text: text(words.text) };
	},

	/** Opens a card for writing, or leads back to the one that is open. */
	modify(this: CommentSection, card: Comment): void {
		if (card !== this.openCard) this.closeSavedBox();
		const open = this.openCard;
		if (!open && !card.isAuthor()) return;
		if (!open) card.edit();
		this._leadTo(open ?? card);
	},

	/** Closes a box whose text was saved as its writer left, or that shows no more, once they turn to another comment. */
	closeSavedBox(this: CommentSection): void {
		const { openCard } = this;
		if (!openCard || openCard.hasNewText()) return;
		if (openCard.draft?.saved || !this.isCardShown(openCard)) openCard.closeUnchanged();
	},

	reply(this: CommentSection, card: Comment): void {
		this.closeSavedBox();
		const open = this.openCard;
		if (!open) card.reply();
		this._leadTo(open ?? card);
	},

	/** Gives a card the keyboard at once, or the next letter would go into the document. */
	_leadTo(this: CommentSection, card: Comment): void {
		this.select(card);
		this.scrollCommentIntoView(card);
		card.focus();
	},

	/** Removes what its writer doesn't want after all. The server may be about to answer it. */
	takeBack(this: CommentSection, card: Comment): void {
		if (!card.isLocal) this.remove(card);
		else if (card.sent) {
			card.isRemovedHere = true;
			card.afterAnswer = () => this.remove(card);
		} else this.removeItem(card.data.id);
	},

	onBoxClosed(this: CommentSection, card: Comment): void {
		if (this.openCard === card) this.openCard = undefined;
		this.unanswered.openLost();
	},

	remove(this: CommentSection, card: Comment): void {
		if (!card.canRemove()) return;
		card.isRemovedHere = true;
		if (this.map.isText()) this.ignoreCursorUntilUserInput();
		this._onItsPage(card.data, () => this._send(this.removalCommand(), card));
		this.leaveCards();
	},

	/** Each type of document has its own. */
	removalCommand(this: CommentSection): string {
		if (this.map.isText()) return '.vyx:DeleteComment';
		return this.map._docLayer.isTavlo() ? '.vyx:DeleteNote' : '.vyx:DeleteAnnotation';
	},

	removeThread(this: CommentSection, root: Comment): void {
		if (!root.canRemove()) return;
		for (const card of this.threads.threadOf(root)) card.isRemovedHere = true;
		this.ignoreCursorUntilUserInput();
		this._send('.vyx:DeleteCommentThread', root);
		this.leaveCards();
	},

	resolve(this: CommentSection, card: Comment): void {
		if (card.canModerate()) this._send('.vyx:ResolveComment', card);
	},

	resolveThread(this: CommentSection, root: Comment): void {
		if (root.canModerate()) this._send('.vyx:ResolveCommentThread', root);
	},

	/** Makes a reply a thread of its own. */
	promote(this: CommentSection, card: Comment): void {
		if (card.isAuthor() && card.data.parent !== NO_PARENT) this._send('.vyx:PromoteComment', card);
	},

	/** Accepts or rejects a recorded change. Who does it by keys goes on at the next card, once this one has gone. */
	settleChange(this: CommentSection, { data }: Comment, accepts: boolean, isByKey: boolean): void {
		const name = accepts ? 'AcceptTrackedChange' : 'RejectTrackedChange';
		this.map.sendVyxCommand(`.vyx:${name}`, {
			[name]: { type: 'unsigned short', value: String(data.index) },
		});
		if (!isByKey) this.leaveCards();
	},

	_send(this: CommentSection, command: string, { data }: Comment): void {
		this.map.sendVyxCommand(command, { Id: text(data.id) }, true);
	},

	/** Takes people back into the document. */
	leaveCards(this: CommentSection): void {
		// They are back in the list.
		if (window.mode.isSmallScreenDevice()) return;
		this.unselect();
		app.map.focus();
	},
};

function placeOnSlide({ rectangles, hasArea }: CommentData): Arguments {
	const [x, y, width, height] = rectangles[0].map(whole);
	const place = { PositionX: x, PositionY: y };
	return hasArea ? { ...place, Width: width, Height: height } : place;
}
