/** Tells whoever writes in something that somebody else deletes or takes over where their words have gone. It takes no key from them. */

import type { View } from '../View';
import { type DialogContent, DialogWindow } from './DialogWindow';

const SHOWN_FOR = 8000;

export class LostWordsNotice extends DialogWindow {
	constructor(
		view: View,
		private readonly text = 'Somebody has deleted what you were writing in.',
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const { text } = this;
		return {
			type: 'snackbar',
			dialogid: 'LostWordsNotice',
			timeout: SHOWN_FOR,
			children: [{ id: 'reason', type: 'fixedtext', text }],
		};
	}
}
