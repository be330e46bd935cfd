/** What comes with a spreadsheet: its layer, and the formula bar above it, which has its place from the start. */

import { app } from '../../core/app';
import { FormulaBar } from '../editable/formulaField/FormulaBar';

export { DocumentLayer } from '../../layer/tile/sheets/TavloTileLayer';

if (!window.mode.isInteractivePreview()) app.map.formulabar = new FormulaBar(app.map);
