/** Shows and hides the rows around the document, as the user or the host wants. */

import type { UIManager } from './UIManager';

/** The rows and panes around the document that a host shows and hides. */
export type HostBar = 'menubar' | 'ruler' | 'statusbar' | 'notebookbar';

export const bars = {
	showMenubar(this: UIManager): void {
		this._hiddenBars.delete('menubar');
	},
	hideMenubar(this: UIManager): void {
		this._hiddenBars.add('menubar');
	},
	showRuler(this: UIManager): void {
		this._hiddenBars.delete('ruler');
	},
	hideRuler(this: UIManager): void {
		this._hiddenBars.add('ruler');
	},
	showStatusBar(this: UIManager): void {
		this._hiddenBars.delete('statusbar');
	},
	hideStatusBar(this: UIManager): void {
		this._hiddenBars.add('statusbar');
	},
	isNotebookbarCollapsed(this: UIManager): boolean {
		return this._hiddenBars.has('notebookbar');
	},
	extendNotebookbar(this: UIManager): void {
		this._hiddenBars.delete('notebookbar');
	},
	collapseNotebookbar(this: UIManager): void {
		this._hiddenBars.add('notebookbar');
	},

	/** There is no navigator to show yet. */
	showNavigator(this: UIManager): void {},
};
