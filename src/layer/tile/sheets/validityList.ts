/** The arrow beside the cell cursor, where the cell offers a list of its valid values. */

import { CSections } from '../../../canvas/CSections';
import { ValidityDropDownSection } from '../../../canvas/sections/cells/ValidityDropDownSection';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { ValidityList } from '../../../protocol/cells';
import type { TavloTileLayer } from './TavloTileLayer';

const { name } = CSections.TavloValidityDropDown;

export const validityList = {
	/** "validitylistbutton:" */
	_onValidityListButtonMsg(this: TavloTileLayer, { column, row, shown }: ValidityList): void {
		const isHeld = this._validatedCellAddress?.equals([column, row]) ?? false;
		if (shown ? !isHeld : isHeld) {
			this._validatedCellAddress = undefined;
			this._removeCellDropDownArrow();
		}
		if (!shown) return;
		this._validatedCellAddress = new SimplePoint(column, row);
		this._addCellDropDownArrow();
	},

	/** Shows the arrow, or moves it, while the cursor stands on the cell. */
	_addCellDropDownArrow(this: TavloTileLayer): void {
		const { visible, address, rectangle } = app.tavlo.cellCursor;
		if (!visible || !this._validatedCellAddress?.equals(address.toArray())) return;
		const height = ValidityDropDownSection.dropDownArrowSize * app.dpiScale * app.pixelsToTwips;
		const place = new SimplePoint(rectangle.x2, rectangle.y2 - height);
		const arrow = app.sectionContainer.getSectionWithName(name);
		if (arrow) arrow.setPosition(place.pX, place.pY);
		else app.sectionContainer.addSection(new ValidityDropDownSection(place));
	},

	/** Unless the cursor stands on the cell that the server has named. */
	_removeCellDropDownArrow(this: TavloTileLayer): void {
		const { visible, address } = app.tavlo.cellCursor;
		if (visible && this._validatedCellAddress?.equals(address.toArray())) return;
		app.sectionContainer.removeSection(name);
	},
};
