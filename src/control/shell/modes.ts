/** The two forms of the bars above the document: a menu with a toolbar, or a ribbon of tabs. */

import { app } from '../../core/app';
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

	onChangeUIMode(this: UIManager, { mode, force }: { mode: string; force?: boolean }): void {
		if (mode !== 'classic' && mode !== 'notebookbar') return;
		if (window.mode.isSmallScreenDevice() || (mode === this.getCurrentMode() && !force)) return;
		document.body.dataset.userinterfacemode = mode;
		app.map.fire('postMessage', { msgId: 'Action_ChangeUIMode_Resp', args: { Mode: mode } });
		window.prefs.set('compactMode', mode === 'classic');
	},
};
