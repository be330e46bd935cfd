/** The selected drawing objects. There are none yet. */
export class GraphicSelection {
	static hasActiveSelection(): boolean {
		return false;
	}
}
