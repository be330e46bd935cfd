/** The bars and panes around the document, in the order in which they are made. Loaded behind the first picture. */

import type { DocumentType } from '../../protocol/session';
import '../jsdialog/moreWidgets';
import { createNotebookbar } from '../notebookbar/definitions';
import { CommandBars } from './CommandBars';
import type { UIManager } from './UIManager';

export async function addPageControls(ui: UIManager, docType: DocumentType): Promise<void> {
	if (window.mode.isInteractivePreview()) return;
	if (ui.getCurrentMode() === 'classic') {
		const { Menubar } = await import('../menubar/Menubar');
		ui._map!.menubar ??= new Menubar().addTo(ui._map!);
		return;
	}
	if (docType === 'spreadsheet') (await import('../menus/functions/functionMenus')).addFunctionMenus();
	if (ui.commandBars) return;
	const map = ui._map!;
	ui.notebookbar = createNotebookbar(map, docType);
	ui.commandBars = new CommandBars(map, ui.notebookbar);
}
