/**
 * Whether this view has selected text. The selection itself is drawn from the view's record in
 * `app.activeDocument`; handles to drag its ends with, for fingers, will be set up here.
 */
export class TextSelections {
	private static _active = false;

	static initiate(): void {
		TextSelections._active = false;
	}

	static dispose(): void {
		TextSelections._active = false;
	}

	static activate(): void {
		TextSelections._active = true;
	}

	static deactivate(): void {
		TextSelections._active = false;
	}

	static isActive(): boolean {
		return TextSelections._active;
	}
}
