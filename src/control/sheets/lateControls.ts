/** What comes to a spreadsheet behind the first picture. */

import type { DocumentView } from '../../map/DocumentView';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import { FillPreview } from './FillPreview';
import { FormulaAutoCompletePopup } from './FormulaAutoCompletePopup';
import { FormulaUsagePopup } from './FormulaUsagePopup';
import { functionWidgets } from './functionPanel';

export { formulaButtons } from './formulaButtons';

export function addFormulaPopups(map: DocumentView): void {
	if (window.mode.isSmallScreenDevice()) addWidgets(functionWidgets);
	// Needs `formulabar-row` in the page already, since the popups append themselves to it. Nobody
	// keeps these objects: their listeners on the map hold them until its signal aborts.
	new FormulaAutoCompletePopup(map);
	new FormulaUsagePopup(map);
	new FillPreview(map);
}
