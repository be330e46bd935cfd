import { app } from '../../core/app';
import { ClassicFormulaContext } from './ClassicFormulaContext';

/** A spreadsheet is open in its place: presses and keys are its cells'. */
export class ClassicSpreadsheetContext extends ClassicFormulaContext {
	override arrowKey(): boolean {
		return false;
	}

	/** The first one ends the writing in a cell. */
	override escape(): boolean {
		return !app.file.textCursor.visible && super.escape();
	}
}
