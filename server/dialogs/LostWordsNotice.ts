/** Tells who writes in a cell or on a slide that somebody else deletes where their words have gone. It takes no key from them. */

import { type DialogContent, DialogWindow } from './DialogWindow';

const SHOWN_FOR = 8000;

export class LostWordsNotice extends DialogWindow {
	protected override describe(): DialogContent {
		const text = 'Somebody has deleted what you were writing in.';
		return {
			type: 'snackbar',
			dialogid: 'LostWordsNotice',
			timeout: SHOWN_FOR,
			children: [{ id: 'reason', type: 'fixedtext', text }],
		};
	}
}
