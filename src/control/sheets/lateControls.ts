/** What comes to a spreadsheet behind the first picture. */

import type { DocumentView } from '../../map/DocumentView';
import { FormulaAutoCompletePopup } from './FormulaAutoCompletePopup';
import { FormulaUsagePopup } from './FormulaUsagePopup';

export { formulaButtons } from './formulaButtons';

export function addFormulaPopups(map: DocumentView): void {
	if (window.mode.isSmallScreenDevice()) return;
	new FormulaAutoCompletePopup(map);
	new FormulaUsagePopup(map);
}
