/**
 * The File view of the desktop apps, which covers the document, and is all there is on their start screen;
 * `map.backstageView`. What it shows comes with the first opening (`shell.tsx`).
 */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import type { BackstageView as BackstageControl } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { noteRecentDocument } from './recentDocuments';
import type { BackstageShell } from './shell';

export class BackstageView implements BackstageControl {
	/** There is no document to go back to. */
	readonly isStarterMode = Boolean(window.vexaParams.get('starterMode'));
	private shell?: BackstageShell;
	private isShown = false;

	constructor(private readonly map: DocumentView) {
		map.on('docloaded', ({ status }) => status && noteRecentDocument(map), map.signal);
		// It may have got another name.
		map.on('wopiprops', () => map._docLoaded && noteRecentDocument(map), map.signal);
	}

	isOpen(): boolean {
		return this.isShown;
	}

	toggle(): void {
		if (this.isShown) this.hide();
		else this.show();
	}

	/** `view` is the id of a tab. */
	show(view?: string): void {
		if (!this.isShown) {
			this.isShown = true;
			this.map.fire('backstageshow', {});
		}
		this.open(view).catch((error) => {
			app.console.error(error);
			this.hide();
		});
	}

	private async open(view?: string): Promise<void> {
		const { BackstageShell, loadIcons } = await loadPart(() => import('./shell'));
		await loadIcons();
		if (!this.isShown) return;
		this.shell ??= new BackstageShell(this.map, this);
		this.shell.open(view);
	}

	hide(): void {
		if (!this.isShown || this.isStarterMode) return;
		this.isShown = false;
		this.shell?.close();
		this.map.fire('backstagehide', {});
		this.map.focus();
	}
}
