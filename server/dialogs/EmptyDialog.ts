/** Stands for the dialogs of real documents, for what a plain one doesn't have. */

import type { View } from '../View';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';

export class EmptyDialog extends DialogWindow {
	/** ".vyx:TitlePageDialog" */
	constructor(
		view: View,
		private readonly command: string,
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const words = this.command
			.replace(/^\.vyx:|(Dialog|Dlg|Ctrl)$/g, '')
			.replace(/(?<=[a-z])(?=[A-Z])/g, ' ');
		const text = 'There is nothing to set here: the documents of this server are plain.';
		const note = { type: 'fixedtext', id: 'note', text };
		return dialogToClose(this.command.slice('.vyx:'.length), words, [note], { has_default: true });
	}
}
