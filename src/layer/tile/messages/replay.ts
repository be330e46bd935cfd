/**
 * Carets and selections are drawn in pixels, so a zoom has to draw them anew. Their places in the document
 * are still the same, and the server doesn't repeat them: the last messages that named them are kept, and
 * after a zoom they run through the dispatch once more.
 */

import type { DocumentType } from '../../../protocol/session';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { MessageStore } from './MessageStore';

const otherViews = ['textviewselection', 'invalidateviewcursor', 'graphicviewselection', 'viewlock'];
const slides = { own: ['invalidatecursor', 'textselection', 'graphicselection'], others: otherViews };

/** What is kept, in the order of the replay: this view's own, and the other views'. */
const replayedKinds: Record<DocumentType, { own: string[]; others: string[] }> = {
	text: {
		own: ['invalidatecursor', 'textselection', 'graphicselection', 'contentcontrol'],
		others: otherViews,
	},
	presentation: slides,
	drawing: slides,
	spreadsheet: {
		own: [
			'referencemarks',
			'textselection',
			'invalidatecursor',
			'textselectionstart',
			'textselectionend',
			'graphicselection',
			// It has the last word on what the others have shown.
			'cellcursorstate',
		],
		others: [
			'cellviewcursor',
			'textviewselection',
			'cellviewselection',
			'invalidateviewcursor',
			'graphicviewselection',
		],
	},
};

export const replay = {
	/** Keeps the message when its kind is one to replay. Those of other views come with the view's id. */
	_saveMessageForReplay(this: CanvasTileLayer, textMsg: string, viewId?: number): void {
		const colon = textMsg.indexOf(':');
		if (colon < 0) return;
		const { own, others } = replayedKinds[this._docType];
		this._printTwipsMessagesForReplay ??= new MessageStore(own, others);
		this._printTwipsMessagesForReplay.save(textMsg.slice(0, colon), textMsg, viewId);
	},

	/** On another sheet or page, an object that was selected is no more. */
	_replayPrintTwipsMsgs(this: CanvasTileLayer, differentSheet = false): void {
		this._replay(() =>
			this._printTwipsMessagesForReplay?.forEach((textMsg) => {
				if (textMsg && !(differentSheet && textMsg.startsWith('graphicselection:'))) this._onMessage(textMsg);
			}),
		);
	},

	/** What all the other views last said of one kind. */
	_replayPrintTwipsMsgAllViews(this: CanvasTileLayer, msgType: string): void {
		this._replay(() => {
			for (const viewId of [...this._map._viewInfo.keys()].sort((a, b) => a - b)) {
				const textMsg = this._printTwipsMessagesForReplay?.get(msgType, viewId);
				if (textMsg) this._onMessage(textMsg);
			}
		});
	},

	_clearMsgReplayStore(this: CanvasTileLayer, notOtherMsg?: boolean): void {
		this._printTwipsMessagesForReplay?.clear(notOtherMsg);
	},

	_replay(this: CanvasTileLayer, run: () => void): void {
		this._isReplayingMessages = true;
		try {
			run();
		} finally {
			this._isReplayingMessages = false;
		}
	},
};
