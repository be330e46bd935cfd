/** Says why nothing happens when somebody writes on a protected sheet. */

import { type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

export class ProtectedSheetNotice extends DialogWindow {
	protected override describe(): DialogContent {
		const text = 'This sheet is protected. The menu of its tab ends that.';
		return dialogWith([ok], 'ProtectedSheetNotice', 'Protected Sheet', [
			{ id: 'reason', type: 'fixedtext', text },
		]);
	}
}
