/** How wide the selected columns are, or how high the selected rows. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { type Along, axisOf, resizeSelected } from '../sheet/axes/headerCommands';
import type { SheetView } from '../sheet/SheetView';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';
import { ownUnit, TWIPS_PER_INCH } from './ownUnit';

/**
 * Both kinds share one description, and only these words and the step of the field differ.
 */
const texts = {
	column: { name: 'ColumnWidthDialog', title: 'Column Width', label: '~Width:', step: 0.25 },
	row: { name: 'RowHeightDialog', title: 'Row Height', label: '~Height:', step: 0.05 },
};

/**
 * The size goes to the person's unit for the field and back to the sheet's on OK, both times
 * through the same converter.
 */
export class SizeDialog extends DialogWindow<SheetView> {
	/** In the person's own unit; nothing as long as it stays as it is. */
	private chosen?: number;

	/**
	 * Initializers run after super(), so the view is already there to be asked for its unit.
	 */
	private readonly own = ownUnit(this.view, TWIPS_PER_INCH);

	constructor(
		view: SheetView,
		private readonly along: Along,
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const { view, along } = this;
		const { name, title, label, step } = texts[along];
		// Several columns or rows may differ in size, and the field shows that of the first one
		// selected.
		const size = axisOf(view, along).sizeOf(view.selection.first[along]);
		const field = {
			type: 'metricfield',
			id: 'size',
			labelledBy: 'size-label',
			value: this.own.toShown(size),
			unit: this.own.unit,
			min: 0,
			max: 100,
			step,
		};
		return dialogWith([cancel, ok], name, title, [
			{
				type: 'container',
				id: 'fields',
				children: [{ type: 'fixedtext', id: 'size-label', text: label, labelFor: 'size' }, field],
			},
		]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// Only remembered here. The sheet changes with OK, and OK without a new value leaves
		// differing sizes as they are.
		if (id === 'size' && cmd === 'value') this.chosen = Number(data);
		else if (id === 'ok' && this.chosen !== undefined) {
			resizeSelected(this.view, this.along, this.own.fromShown(this.chosen));
		}
	}
}
