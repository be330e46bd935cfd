/**
 * The cell cursor where the client has moved it ahead of the server. What the server reported before it heard of
 * the move would pull the cursor back.
 */
export class LocalCellCursor {
	/** The number of the newest such move, until a report reflects it. */
	private static ahead?: number;

	/** The client has moved the cursor, and has sent the move with this number. */
	static moved(inputSequence: number): void {
		LocalCellCursor.ahead = inputSequence;
	}

	/** Whether a report is older than the client's own last move. `inputSequence` is the newest input that it knows. */
	static isStale(inputSequence = 0): boolean {
		if (LocalCellCursor.ahead === undefined) return false;
		if (inputSequence < LocalCellCursor.ahead) return true;
		LocalCellCursor.ahead = undefined;
		return false;
	}
}
