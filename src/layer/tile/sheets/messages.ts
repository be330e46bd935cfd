/** What the server says of cells. Those of tables on pages and slides are reported by the same messages. */

import { type MessageRow, on } from '../../../app/connection/messageTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import {
	cellAddress,
	cellAutoFillArea,
	cellCursor,
	cellFormula,
	cellRanges,
	cellSelectionArea,
	referenceClear,
	referenceMarks,
	tavloFunctionList,
	validityInputHelp,
	validityListButton,
} from '../../../protocol/cells';
import type { MessageForm } from '../../../protocol/forms';
import type { TavloTileLayer } from './TavloTileLayer';

export const sheetMessages = [
	on(cellCursor, (layer, report) => {
		if (!layer.isTavlo()) {
			layer._onInPlaceCellCursorMsg(report);
			return;
		}
		try {
			layer._onCellCursorMsg(report);
		} finally {
			// As a text answers with its caret.
			app.socket._onInputAnswered(report.inputSequence ?? 0);
			RenderManager.inputAnswered(report.inputSequence ?? 0);
		}
	}),
	on(cellSelectionArea, (layer, report) => {
		if (layer.isTavlo()) layer._onCellSelectionAreaMsg(report);
		else layer._onTableSelectionAreaMsg(report);
	}),
	inSheets(cellAutoFillArea, (layer, report) => layer._onCellAutoFillAreaMsg(report)),
	inSheets(cellRanges, (layer, report) => layer._onCellRangesMsg(report)),
	inSheets(cellAddress, (layer, address) => layer._onCellAddressMsg(address)),
	inSheets(cellFormula, (layer, formula) => layer._onCellFormulaMsg(formula)),
	inSheets(referenceMarks, (layer, { marks }) => layer._onReferencesMsg(marks)),
	inSheets(referenceClear, (layer) => layer._onReferencesMsg([])),
	inSheets(tavloFunctionList, (layer, list) => layer._onTavloFunctionListMsg(list)),
	inSheets(validityListButton, (layer, report) => layer._onValidityListButtonMsg(report)),
	inSheets(validityInputHelp, (layer, help) => layer._onValidityInputHelpMsg(help)),
];

/** A spreadsheet that is open in its place on a page has no bars of its own, and is passed over. */
function inSheets<Fields>(
	form: MessageForm<Fields>,
	handle: (layer: TavloTileLayer, fields: Fields) => void,
): MessageRow {
	return on(form, (layer, fields) => {
		if (layer.isTavlo()) handle(layer, fields);
	});
}
