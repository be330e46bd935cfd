/**
 * How far the server has followed the cell cursor. The client moves it itself where it can, so what the server
 * reported before it heard of the last such move would pull the cursor back.
 */
export class LocalCellCursor {
	/** The number of the last move that the client has made itself. */
	private static lastMove = 0;
	/** The number of the last input that has taken the cursor where only the server knows. */
	private static lastOfServer = 0;
	/** The newest input that a report has named. */
	private static reported = 0;

	/** The client has moved the cursor, and has sent the move with this number. */
	static moved(inputSequence: number): void {
		LocalCellCursor.lastMove = inputSequence;
	}

	/** What has been sent with this number may move the cursor, and the client can't say where to. */
	static leftToServer(inputSequence: number): void {
		LocalCellCursor.lastOfServer = inputSequence;
	}

	/** Whether the cursor stands where the client shows it. */
	static isKnown(): boolean {
		return LocalCellCursor.lastOfServer <= Math.max(LocalCellCursor.reported, LocalCellCursor.lastMove);
	}

	/** Whether the client was the last to move the cursor: nothing has led into the text of a cell since. */
	static isOwnMove(): boolean {
		return LocalCellCursor.lastOfServer <= LocalCellCursor.lastMove;
	}

	/**
	 * Whether a report is older than the client's own last move. `inputSequence` is the newest input that it knows;
	 * a report that names none is as old as the one before it.
	 */
	static isStale(inputSequence: number = LocalCellCursor.reported): boolean {
		return inputSequence < LocalCellCursor.lastMove;
	}

	/**
	 * The server has told where the cursor stands. False when that is out of date. Reports of selections don't count:
	 * they come ahead of the cursor's, and each of them tells only a part.
	 */
	static takeReport(inputSequence: number = LocalCellCursor.reported): boolean {
		if (LocalCellCursor.isStale(inputSequence)) return false;
		LocalCellCursor.reported = Math.max(LocalCellCursor.reported, inputSequence);
		return true;
	}
}
