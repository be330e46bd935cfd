/** What stands in the cell of the cursor, how the cell is called, and what could complete a formula there. */

import { _ } from '../../../core/translate';
import type { FunctionList, SheetFunction } from '../../../protocol/cells';
import { LocalCellCursor } from '../../LocalCellCursor';
import { functionWizard, nameOf } from './functionWizard';
import type { TavloTileLayer } from './TavloTileLayer';
import { noteWholeLines, spansWholeColumns, spansWholeRows } from './wholeRows';

export const cellContents = {
	/** "cellformula:", also after each letter that is typed into the cell. */
	_onCellFormulaMsg(this: TavloTileLayer, formula: string): void {
		if (this._lastFormula) this._newFormulaDiffIndex = lastChange(this._lastFormula, formula);
		this._lastFormula = formula;
		this._map.fire('cellformula', { formula });
	},

	/**
	 * "celladdress:" follows the formula of a new cell. Only here the formula goes to the clipboard: in the middle
	 * of a composition, a change there would break it.
	 */
	_onCellAddressMsg(this: TavloTileLayer, address: string): void {
		if (LocalCellCursor.isStale()) return;
		if (this._lastFormula !== undefined && !this._map.wopi.DisableCopy) {
			this._map._clip.setTextSelectionText(this._lastFormula);
		}
		this._takeAddress(address);
	},

	/** Of the selected cells, also ahead of the server. */
	_takeAddress(this: TavloTileLayer, address: string): void {
		this._cellAddress = address;
		noteWholeLines(this._map, { columns: spansWholeColumns(address), rows: spansWholeRows(address) });
		this._refreshRowColumnHeaders();
		this._map.fire('celladdress', { address });
	},

	/** The cells of a formula are looked for on another sheet than its own. */
	_isWritingElsewhere(this: TavloTileLayer): boolean {
		return this._writtenSheet !== undefined && this._writtenSheet !== this._sheetId(this._selectedPart);
	},

	/** "tavlofunctionlist:" */
	_onTavloFunctionListMsg(this: TavloTileLayer, list: FunctionList | undefined): void {
		if (!list) {
			this._map.fire('closepopup');
		} else if (window.mode.isSmallScreenDevice() && !Array.isArray(list)) {
			// A short list of what is being typed would cover it there.
			this._map.fire('closemobilewizard');
			const data = functionWizard(list);
			if ('wholeList' in list && list.wholeList) this._map._functionWizardData = data;
			this._map.fire('mobilewizard', { data });
		} else {
			this._map.fire('sendformulatext', { data: Array.isArray(list) ? list.map(completion) : [] });
		}
	},
};

function completion({ signature, description = '', namedRange }: SheetFunction) {
	return namedRange
		? { name: signature, description: _('Named Range'), namedRange }
		: { name: nameOf(signature), description, namedRange };
}

/** The index of the first character that has changed, or of the last one where the shorter text is all there. */
function lastChange(before: string, now: string): number {
	const common = Math.min(before.length, now.length);
	for (let at = 0; at < common; at++) if (before[at] !== now[at]) return at;
	return now.length - 1;
}
