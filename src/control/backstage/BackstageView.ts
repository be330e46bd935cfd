/**
 * The File view of the desktop apps, which covers the document, and is all there is while there is none; `map.backstageView`.
 * Its views come with the first opening.
 */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import type { BackstageView as BackstageControl } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import type { BackstageShell } from './shell';

export class BackstageView implements BackstageControl {
	/** Key of the cloud accounts in local storage. */
	static readonly CLOUD_PROVIDERS_KEY = 'druv.cloudAccounts';

	private shell?: BackstageShell;
	private isShown = false;

	constructor(private readonly map: DocumentView) {}

	isOpen(): boolean {
		return this.isShown;
	}

	toggle(): void {
		if (this.isShown) this.hide();
		else this.show();
	}

	show(view?: string): void {
		this.isShown = true;
		this.map.fire('backstageshow', {});
		this.open(view).catch((error) => {
			app.console.error(error);
			this.hide();
		});
	}

	private async open(view?: string): Promise<void> {
		const { BackstageShell } = await loadPart(() => import('./shell'));
		this.shell ??= new BackstageShell(this.map, this);
		if (this.isShown) this.shell.open(view);
	}

	hide(): void {
		if (!this.isShown) return;
		this.isShown = false;
		this.shell?.close();
		this.map.fire('backstagehide', {});
		this.map.focus();
	}
}
