/** The two forms of the bars above the document: a menu with a toolbar, or a ribbon of tabs. */

import { app } from '../../core/app';
import type { DocumentType } from '../../protocol/session';
import type { UIManager } from './UIManager';

export type UIMode = 'classic' | 'notebookbar';

export const modes = {
	getCurrentMode(this: UIManager): UIMode {
		const isRibbon = !window.mode.isSmallScreenDevice() && this.shouldUseNotebookbarMode();
		return isRibbon ? 'notebookbar' : 'classic';
	},

	/** What the user chose last, else what the server's page asks for. */
	shouldUseNotebookbarMode(): boolean {
		return !window.prefs.getBoolean('compactMode', window.userInterfaceMode === 'classic');
	},

	/** Who only reads has the menus, whichever form they have chosen for writing. */
	wantsNotebookbar(this: UIManager): boolean {
		const permission = app.map._permission ?? app.file.permission;
		return this.getCurrentMode() === 'notebookbar' && permission !== 'readonly';
	},

	/** Its room is there before it comes, or the document would have to move for it. */
	_makeSpaceForNotebookbar(this: UIManager): void {
		document.documentElement.classList.toggle('notebookbar-opened', this.wantsNotebookbar());
	},

	/** `force` builds the bars anew in any case. */
	onChangeUIMode(this: UIManager, { mode, force }: { mode: string; force?: boolean }): void {
		if (mode !== 'classic' && mode !== 'notebookbar') return;
		const isOther = mode !== this.getCurrentMode();
		if (window.mode.isSmallScreenDevice() || (!isOther && !force)) return;
		window.userInterfaceMode = mode;
		// The bars look at it while they are built.
		if (isOther) window.prefs.set('compactMode', mode === 'classic');
		document.body.dataset.userinterfacemode = mode;
		app.map.fire('postMessage', { msgId: 'Action_ChangeUIMode_Resp', args: { Mode: mode } });
		this._makeSpaceForNotebookbar();
		this.commandBars?.rebuild();
		this.notebookbar?.impl.reportFormulaTabShown();
	},

	/** The server has sent what the user chose last, which may have been elsewhere. */
	_followStoredMode(this: UIManager): void {
		const mode = this.getCurrentMode();
		if (mode !== document.body.dataset.userinterfacemode) this.onChangeUIMode({ mode, force: true });
		else this.refreshNotebookbarLayouts();
	},

	/** What the ribbon offers may have changed. */
	refreshNotebookbarLayouts(this: UIManager): void {
		this.commandBars?.refreshLayouts();
	},

	/** An object of another type is edited in its place in the document, or none any more. */
	showInPlaceNotebookbar(this: UIManager, objectType: DocumentType | null): void {
		this.commandBars?.showInPlaceNotebookbar(objectType);
	},
};
