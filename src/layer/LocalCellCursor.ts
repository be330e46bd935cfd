/** The cell cursor where the client moves it ahead of the server. There are no spreadsheets yet. */
export class LocalCellCursor {
	/** Whether a report is older than the client's own last move of the cell cursor. */
	static isStale(_inputSequence: number | undefined): boolean {
		return false;
	}
}
