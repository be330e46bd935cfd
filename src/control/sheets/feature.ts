/** What comes with a spreadsheet: its layer, and the row with the formula bar, which has its place from the start. */

import { app } from '../../core/app';
import { AddressInputField } from './AddressInputField';
import { FormulaBar } from './FormulaBar';

export { DocumentLayer } from '../../layer/tile/sheets/TavloTileLayer';

if (!window.mode.isInteractivePreview()) {
	app.map.formulabar = new FormulaBar(app.map);
	app.map.addressInputField = new AddressInputField(app.map);
}
