/**
 * What the document layer asks of the classes for drawing objects. They aren't there yet. What keys and presses mean
 * for objects they will say in tables of their own, a `KeyTaker` and a `PressTaker`.
 */
export interface ObjectClasses {
	ClassicTableContext: {
		/** The user has pressed something: what the server says of cells until it has answered is old. */
		noteInputSent(): void;
		/** Whether this report of selected text names cells that aren't selected any more; [-1] stands for several. */
		outdatedCellReport(cells: readonly number[] | undefined): boolean;
	};
}
