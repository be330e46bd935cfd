/** Brings each sheet back at the place that was last looked at. As yet every sheet begins at its cell cursor. */
export class SheetSwitchViewRestore {
	/** Whether the view is to scroll to the cell cursor. */
	tryRestore(notJump: boolean, _part: number): boolean {
		return !notJump;
	}

	/** The server shows this view the sheet. */
	gotSetPart(_part: number): void {}
}
