/** The selected drawing objects. There are none yet. */
export class GraphicSelection {
	/** The object that is open in its place is a spreadsheet. */
	static readonly inPlaceTavlo: boolean = false;

	static hasActiveSelection(): boolean {
		return false;
	}

	/** A key goes down that may move or change them; true when it does. */
	static handleKeyboard(_event: KeyboardEvent): boolean {
		return false;
	}
}
