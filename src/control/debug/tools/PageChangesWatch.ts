/** Finds what changes the page outside the tasks that are there for it, and so has the browser lay it out more than once a frame. */

import { app } from '../../../core/app';

export class PageChangesWatch {
	/** Each finding stops in the browser's debugger. */
	static stopsAtFindings = false;

	private readonly observer = new MutationObserver(() => {
		app.console.error('DOM Modification outside LayoutingTask or RAF');
		// biome-ignore lint/suspicious/noDebugger: this is what the tool is for.
		if (PageChangesWatch.stopsAtFindings) debugger;
	});

	constructor() {
		this.goOn();
	}

	goOn(): void {
		this.observer.observe(app.map.getContainer(), { attributes: true, childList: true, subtree: true });
	}

	/** What has changed and wasn't reported yet is forgotten. */
	pause(): void {
		this.observer.disconnect();
	}
}
