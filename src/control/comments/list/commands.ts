/**
 * What people do to comments goes to the server as a command. The cards follow its answer; only boxes open and close
 * at once.
 */

import { app } from '../../../core/app';
import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NEW, NO_PARENT } from '../records/CommentData';

type Arguments = Record<string, { type: string; value: string | number }>;

const text = (value: string) => ({ type: 'string', value });
const whole = (value: number) => ({ type: 'int32', value: Math.round(value) });

export const commands = {
	/** The card has put what was written into its record. */
	save(this: CommentSection, card: Comment): void {
		const { data } = card;
		const content = this._contentOf(data.text, data.html);
		if (data.trackchange) {
			const number = { type: 'long', value: data.index! };
			this.map.sendVyxCommand('.vyx:CommentChangeTracking', {
				ChangeTrackingId: number,
				Text: text(data.text),
			});
		} else if (data.id === NEW) {
			const command = data.threaded ? '.vyx:InsertThreadedComment' : '.vyx:InsertAnnotation';
			this.map.sendVyxCommand(command, { Author: text(data.author), ...content, ...placeOf(data) });
			this.removeItem(NEW);
		} else {
			const args = { Id: text(data.id), Author: text(data.author), ...content };
			this.map.sendVyxCommand('.vyx:EditAnnotation', args);
		}
		this.leaveCards();
	},

	saveReply(this: CommentSection, { data }: Comment, reply: string, html: string): void {
		const command = this.map._docLayer.isSlidra() ? '.vyx:ReplyToAnnotation' : '.vyx:ReplyComment';
		this.map.sendVyxCommand(command, { Id: text(data.id), ...this._contentOf(reply, html) });
		this.leaveCards();
	},

	/** With its formats only in texts. */
	_contentOf(this: CommentSection, plain: string, html: string): Arguments {
		return this.map.isText() && html ? { Html: text(html) } : { Text: text(plain) };
	},

	/** Opens a card for writing, or leads back to the one that is open. */
	modify(this: CommentSection, card: Comment): void {
		const open = Comment.isAnyEdit();
		if (!open && !card.isAuthor()) return;
		if (!open) card.edit();
		this._leadTo(open ?? card);
	},

	reply(this: CommentSection, card: Comment): void {
		const open = Comment.isAnyEdit();
		if (!open) card.reply();
		this._leadTo(open ?? card);
	},

	/** At once, or the next letter would go into the document. A card takes the focus only where it has its place. */
	_leadTo(this: CommentSection, card: Comment): void {
		this.select(card);
		this.layout();
		card.focus();
	},

	cancel(this: CommentSection, card: Comment): void {
		if (card.data.id === NEW) this.removeItem(NEW);
		this.leaveCards();
		this.askForPendingList();
	},

	remove(this: CommentSection, card: Comment): void {
		if (!card.canRemove()) return;
		const layer = this.map._docLayer;
		const ofPage = layer.isTavlo() ? '.vyx:DeleteNote' : '.vyx:DeleteAnnotation';
		this._send(this.map.isText() ? '.vyx:DeleteComment' : ofPage, card);
		this.leaveCards();
	},

	removeThread(this: CommentSection, root: Comment): void {
		if (!root.canRemove()) return;
		this._send('.vyx:DeleteCommentThread', root);
		this.leaveCards();
	},

	resolve(this: CommentSection, card: Comment): void {
		if (card.canModerate()) this._send('.vyx:ResolveComment', card);
	},

	resolveThread(this: CommentSection, root: Comment): void {
		if (root.canModerate()) this._send('.vyx:ResolveCommentThread', root);
	},

	/** A reply becomes a thread of its own. */
	promote(this: CommentSection, card: Comment): void {
		if (card.isAuthor() && card.data.parent !== NO_PARENT) this._send('.vyx:PromoteComment', card);
	},

	settleChange(this: CommentSection, { data }: Comment, accepts: boolean): void {
		const name = accepts ? 'AcceptTrackedChange' : 'RejectTrackedChange';
		this.map.sendVyxCommand(`.vyx:${name}`, {
			[name]: { type: 'unsigned short', value: String(data.index) },
		});
		this.leaveCards();
	},

	_send(this: CommentSection, command: string, { data }: Comment): void {
		this.map.sendVyxCommand(command, { Id: text(data.id) });
	},

	/** People go on in the document. */
	leaveCards(this: CommentSection): void {
		this.unselect();
		app.map.focus();
	},
};

function placeOf({ position, size }: CommentData): Arguments {
	if (!position) return {};
	const place = { PositionX: whole(position[0]), PositionY: whole(position[1]) };
	return size ? { ...place, Width: whole(size[0]), Height: whole(size[1]) } : place;
}
