/**
 * Keeps back the server's reports of the selected text that are older than a caret move which the client made
 * itself. It makes none yet: every report is handled as it arrives.
 */
export class LocalCaret {
	/** True when the message is kept; it comes out again with `takeHeld` or `release`. */
	static hold(_textMsg: string): boolean {
		return false;
	}

	/** The server's caret has caught up: what was kept, in the order in which it came. */
	static takeHeld(): string[] {
		return [];
	}

	/** The server has hidden the caret: the same. */
	static release(): string[] {
		return [];
	}
}
