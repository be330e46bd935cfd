/** What every renderer shares: the moment from which the document shows something. */

/** Milliseconds in which the first picture of the document gets to the screen once it is there. */
export const FIRST_PICTURE = 50;

export abstract class RenderManagerBase {
	/** Set once for the page's life, whatever renderer follows. */
	private static _visualsReady = false;
	private static _afterVisualsReady: (() => void)[] = [];

	/** Runs the callback once the document shows something, at once when it does. */
	static appendAfterVisualsReady(callback: () => void): void {
		if (RenderManagerBase._visualsReady) callback();
		else RenderManagerBase._afterVisualsReady.push(callback);
	}

	/** The renderer calls it when it has the first content to show, and may go on calling it. */
	setVisualsReady(): void {
		if (RenderManagerBase._visualsReady) return;
		RenderManagerBase._visualsReady = true;
		for (const callback of RenderManagerBase._afterVisualsReady.splice(0)) callback();
	}
}
