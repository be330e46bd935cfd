/** The selected drawing objects. There are none yet. */
export class GraphicSelection {
	/** The object that is open in its place is a spreadsheet. */
	static readonly inPlaceTavlo: boolean = false;

	static hasActiveSelection(): boolean {
		return false;
	}
}
