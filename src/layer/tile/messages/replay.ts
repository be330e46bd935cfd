/**
 * Carets and selections are drawn in pixels, so a zoom has to draw them anew. Their places in the document
 * are still the same, and the server doesn't repeat them: the last messages that named them are kept, and
 * after a zoom they run through the dispatch once more.
 */

import type { CanvasTileLayer } from '../CanvasTileLayer';

/** The kinds of messages that are kept, in the order of the replay: this view's own, and the other views'. */
const ownKinds = ['invalidatecursor', 'textselection'];
const otherViewKinds = ['textviewselection', 'invalidateviewcursor'];

/** The last message of each kind, from this view and from every other one. */
export class MessageStore {
	private readonly _own = new Map<string, string>();
	private readonly _others = new Map<string, Map<number, string>>(
		otherViewKinds.map((kind) => [kind, new Map()]),
	);

	/** Without a view id the message is this view's. Other kinds are not kept. */
	save(textMsg: string, viewId?: number): void {
		const kind = textMsg.slice(0, textMsg.indexOf(':'));
		if (viewId !== undefined) this._others.get(kind)?.set(viewId, textMsg);
		else if (ownKinds.includes(kind)) this._own.set(kind, textMsg);
	}

	removeView(viewId: number): void {
		for (const messages of this._others.values()) messages.delete(viewId);
	}

	inOrder(): string[] {
		const own = ownKinds.map((kind) => this._own.get(kind)).filter((textMsg) => textMsg !== undefined);
		return [...own, ...[...this._others.values()].flatMap((messages) => [...messages.values()])];
	}
}

export const replay = {
	/** Keeps the message when its kind is one to replay. Those of other views come with the view's id. */
	_saveMessageForReplay(this: CanvasTileLayer, textMsg: string, viewId?: number): void {
		this._printTwipsMessagesForReplay ??= new MessageStore();
		this._printTwipsMessagesForReplay.save(textMsg, viewId);
	},

	_replayPrintTwipsMsgs(this: CanvasTileLayer): void {
		this._isReplayingMessages = true;
		try {
			for (const textMsg of this._printTwipsMessagesForReplay?.inOrder() ?? []) this._onMessage(textMsg);
		} finally {
			this._isReplayingMessages = false;
		}
	},
};
