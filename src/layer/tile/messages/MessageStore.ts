/** The last message of each kind, from this view and from every other one. The document layer replays them. */

import { textSelection, textSelectionEnd, textSelectionStart } from '../../../protocol/cursors';

export class MessageStore {
	private readonly _own: Map<string, string>;
	private readonly _others: Map<string, Map<number, string>>;

	/** The kinds that are kept, in the order of a replay. The kind of a message is what stands before its colon. */
	constructor(ownViewTypes: readonly string[], otherViewTypes: readonly string[]) {
		this._own = new Map(ownViewTypes.map((type) => [type, '']));
		this._others = new Map(otherViewTypes.map((type) => [type, new Map()]));
	}

	/** Without a view id the message is this view's. Other kinds are not kept. */
	save(msgType: string, textMsg: string, viewId?: number): void {
		if (viewId !== undefined) this._others.get(msgType)?.set(viewId, textMsg);
		else if (this._own.has(msgType)) this._own.set(msgType, textMsg);
	}

	get(msgType: string, viewId?: number): string | undefined {
		return viewId === undefined ? this._own.get(msgType) : this._others.get(msgType)?.get(viewId);
	}

	clear(notOtherMsg = false): void {
		for (const type of this._own.keys()) this._own.set(type, '');
		if (!notOtherMsg) for (const messages of this._others.values()) messages.clear();
	}

	removeView(viewId: number): void {
		for (const messages of this._others.values()) messages.delete(viewId);
	}

	/** First this view's messages, then kind by kind those of the others, by their ids. A missing one is empty. */
	forEach(callback: (textMsg: string) => void): void {
		this._cleanUpSelectionMessages();
		// A replayed message is saved again.
		for (const textMsg of [...this._own.values()]) callback(textMsg);
		for (const messages of this._others.values()) {
			for (const [, textMsg] of [...messages].sort(([a], [b]) => a - b)) callback(textMsg);
		}
	}

	/** Without a selection there are no ends of one. */
	private _cleanUpSelectionMessages(): void {
		const selection = this._own.get('textselection');
		if (selection && textSelection.read(selection).rectangles.length) return;
		this._own.set('textselectionstart', textSelectionStart.write({ rectangles: [] }));
		this._own.set('textselectionend', textSelectionEnd.write({ rectangles: [] }));
	}
}
