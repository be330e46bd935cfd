/** The steps in which a document was changed, for somebody who wants it back as it was. */

export interface RepairStep {
	/** Grows with each step. */
	step: number;
	/** What was done, in words. */
	label: string;
	user: string;
	/** ISO 8601. */
	dateTime: string;
	/** It has been taken back, and can be brought back. */
	undone: boolean;
}

/** The newest first. Its values are what the window lists; as a command it goes back to the end of a step. */
export interface RepairSteps {
	steps: RepairStep[];
}

export const repairCommand = '.vyx:DocumentRepair';

/** The document as it was opened. */
export const FIRST_STEP = 0;

export const repairTo = (step: number) => ({ Step: { type: 'long', value: step } });
