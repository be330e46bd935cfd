/**
 * What a page was last told of its windows. Everything else is told anew to a page that comes back after a cut; a window
 * that has opened or closed meanwhile would be missing, or would stay for good.
 */

import { isAboutWindow } from '../../src/protocol/dialogs/windows';

/** More than come in the moments before a cut is noticed. */
const MOST_KEPT = 100;

export class WindowNews {
	/** All that there have been. */
	count = 0;
	private latest: string[] = [];

	/** Takes all lines, and keeps those about windows. */
	note(line: string): void {
		if (!isAboutWindow(line)) return;
		this.count++;
		this.latest.push(line);
		if (this.latest.length > MOST_KEPT) this.latest.shift();
	}

	/** What a page lacks that has handled so many. */
	since(handled: number): string[] {
		const missing = this.count - handled;
		return missing > 0 ? this.latest.slice(-missing) : [];
	}
}
