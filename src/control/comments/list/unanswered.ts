/**
 * What people write is shown at once, and belongs to the comment that the server makes of it. Until then it is kept: if
 * the connection is lost meanwhile and the next session doesn't have it, its box opens again.
 */

import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import type { CommentData } from '../records/CommentData';
import { isSameText } from '../records/Words';

const savingCommands = [
	'InsertAnnotation',
	'InsertThreadedComment',
	'EditAnnotation',
	'ReplyComment',
	'ReplyToAnnotation',
	'CommentChangeTracking',
].map((name) => `.vyx:${name}`);

export class Unanswered {
	/** The connection was lost: some of what was sent may not have arrived. */
	private mayHaveLost = false;
	/** What was on its way when the lists were asked for last. */
	private unsure: Comment[] = [];
	private lost: Comment[] = [];

	constructor(private readonly list: CommentSection) {}

	followConnection(): void {
		const { map, signal } = this.list;
		const onStatus = ({ statusType }: { statusType: string }) => {
			if (statusType === 'reconnected') this.mayHaveLost = true;
		};
		map.on('statusindicator', onStatus, signal);
		// By then all that is sent again is on its way.
		map.on('unblockUI', () => this.mayHaveLost && this.list.askForLists(), signal);
		map.on('commandresult', (result) => this.onResult(result), signal);
	}

	/** Reopens what was refused, as on a protected sheet: commands are answered in their order. */
	private onResult({ commandName, success }: { commandName: string; success?: boolean }): void {
		if (success !== false || !savingCommands.includes(commandName)) return;
		const refused = [...this.list.threads.all].find(({ sent }) => sent);
		if (refused?.draft) refused.forgetSaving();
		else if (refused) this.lost.push(refused);
		this.openLost();
	}

	/** The lists may not have what is saved from now on. */
	onListsAsked(): void {
		this.unsure = this.list.commentList.filter(({ sent }) => sent);
	}

	/** Finds what the lists of the next session lack: it was lost on the way. */
	onListed(): void {
		if (!this.mayHaveLost) return;
		this.mayHaveLost = false;
		this.lost = this.unsure.filter(({ sent }) => sent);
		this.openLost();
	}

	/** Opens the boxes of lost words one after the other, as one is open at a time. */
	openLost(): void {
		while (!this.list.openCard && this.lost.length) {
			const card = this.lost.shift()!;
			if (!card.sent) continue;
			card.forgetSent();
			if (!card.isRemovedHere) card.editAgain(card.data);
			else if (card.isLocal) this.list.removeItem(card.data.id);
		}
	}

	/** The card whose words the server now tells as a comment. One that was begun as the line came back names nobody yet. */
	find(data: CommentData): Comment | undefined {
		if (data.author !== this.list.userName()) return undefined;
		return [...this.list.threads.all].find(
			({ isLocal, sent, data: { parent } }) =>
				isLocal && sent && parent === data.parent && isSameText(sent, data),
		);
	}

	/** Gives the card the server's record. Whoever writes in it goes on writing. */
	adopt(card: Comment, data: CommentData): void {
		card.isLocal = false;
		card.sent = undefined;
		this.list.threads.rename(card, data.id);
		card.setData(data);
		const { afterAnswer } = card;
		card.afterAnswer = undefined;
		afterAnswer?.();
	}
}
