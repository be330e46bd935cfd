/** Stands for the dialogs of real documents, for what a plain one doesn't have. */

import type { View } from '../View';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';

/** What menus call it, where its command has other words. */
const titles = new Map([
	['.vyx:SetDocumentProperties', 'Properties'],
	['.vyx:PageNumberWizard', 'Page Number'],
	['.vyx:FormatColumns', 'Columns'],
	['.vyx:ContourDialog', 'Edit Contour'],
	['.vyx:TransformDialog', 'Position and Size'],
	['.vyx:AutoCorrectDlg', 'AutoCorrect Options'],
	['.vyx:EditRegion', 'Sections'],
	['.vyx:ChapterNumberingDialog', 'Heading Numbering'],
	['.vyx:GraphicDialog', 'Image Properties'],
	['.vyx:InsertFieldCtrl', 'Field'],
]);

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
		const title = titles.get(this.command) ?? words;
		return dialogToClose(this.command.slice('.vyx:'.length), title, [note], { has_default: true });
	}
}
