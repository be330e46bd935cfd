import { ClassicContext } from './ClassicContext';

/** A table is selected, or some of its cells. */
export class ClassicTableContext extends ClassicContext {
	constructor(
		readonly table: number,
		groupStoodIn?: number,
	) {
		super(groupStoodIn);
	}

	/** The user has pressed something: what the server says of cells until it has answered is old. */
	static noteInputSent(): void {}

	/** Whether this report of selected text names cells that aren't selected any more; [-1] stands for several. */
	static outdatedCellReport(_cells: readonly number[] | undefined): boolean {
		return false;
	}
}
