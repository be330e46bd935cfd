/** The debug panel of the document view, `map._debug`. There is none yet: every tool is off. */

import type { DocumentView } from '../../map/DocumentView';

export class DebugManager {
	/** It marks what is on its way from the server. */
	debugOn = false;
	logKeyboardEvents = false;
	/** The caret is red where the next letter would show at once. */
	predictedCaretOn = false;
	/** The pages of a text that are drawn from their objects are drawn anew in each frame. */
	vectorCacheOff = false;

	constructor(readonly _map: DocumentView) {}

	toggle(): void {}

	/** The server has answered a ping with the number of tiles that it has drawn. */
	reportPong(_tiles: number): void {}

	/** `map._serverLoadTimings` has come. */
	dumpServerLoadTimings(): void {}

	/** Bracket what changes the page in an animation frame, for the tool that looks for changes elsewhere. */
	enterRAF(): void {}
	exitRAF(): void {}
}
