/** What presses and keys mean for the objects on a page, where the client selects them itself. It doesn't yet. */
export class Interaction {
	/** Whoever was about to draw a new object does something else. */
	static leaveMode(): void {}
}
