/**
 * One view at a time writes in the text of an object. "viewlock:" says who; this is what views want of each other then.
 */

import { stateChanged } from '../commands';

/** ← It comes as the state of a command, and is none. */
export const TEXT_EDIT_LOCKED = '.vyx:TextEditLocked';

/**
 * "refused": that view has the text in which this one tried to write. "requested": it asks for the text that this one
 * has, which may answer with "rejected". "takenover": it has taken the text from this view. "returned": and gives it back.
 */
export type TextEditReason = 'refused' | 'requested' | 'rejected' | 'takenover' | 'returned';

export const writeTextEditNotice = (viewId: number, reason: TextEditReason): string =>
	stateChanged.write({ commandName: TEXT_EDIT_LOCKED, state: { viewId: String(viewId), reason } });

/** → Each names the other view, and all but the rejection the object. */
export const textEditCommands = {
	request: '.vyx:RequestTextEdit',
	reject: '.vyx:RejectTextEditRequest',
	takeOver: '.vyx:TakeOverTextEdit',
	giveBack: '.vyx:ReturnTextEdit',
} as const;

export const textEditArguments = (viewId: number, objectId?: string) => ({
	ViewId: { type: 'long', value: viewId },
	...(objectId !== undefined && { ObjectId: { type: 'string', value: objectId } }),
});
