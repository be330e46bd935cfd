/** The borders of the selected cells. It stays open while people go on to other cells. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { restyle, WIDEST } from '../sheet/looks/borderCommands';
import type { SheetView } from '../sheet/SheetView';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';

const TWIPS_PER_POINT = 20;

/** They run commands of their own. */
export const lineColour: WidgetJSON = {
	type: 'colorlistbox',
	id: 'line-color',
	text: 'Line color',
	command: '.vyx:FrameLineColor',
};

export class CellBordersDialog extends DialogWindow<SheetView> {
	/**
	 * The width that the field was last given, undefined if the cells had no line. It is compared
	 * with the present one to tell whether the field is outdated.
	 */
	private shownWidth?: number;

	protected override describe(): DialogContent {
		// Has to come before `widthField`, which reads the remembered width and not the present
		// one.
		this.shownWidth = this.width;
		return dialogToClose('CellBordersDialog', 'Borders', [
			{ type: 'borderstyle', id: 'borders' },
			{
				type: 'container',
				id: 'line',
				children: [
					{ type: 'fixedtext', id: 'width-label', text: '~Width:', labelFor: 'width' },
					this.widthField(),
					lineColour,
				],
			},
		]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// The field counts in points and borders in twips: 0.75 becomes 15.
		if (id === 'width' && cmd === 'value') restyle(this.view, { outer: Number(data) * TWIPS_PER_POINT });
	}

	override onDocumentChange(): void {
		// Going on to cells with the same width sends nothing. Only a different one, or a line
		// that appears or is missing, renews the field.
		if (this.width === this.shownWidth) return;
		this.shownWidth = this.width;
		this.update(this.widthField());
	}

	/** Of the first line that the cells have. */
	private get width(): number | undefined {
		// Undefined where the cells have no line.
		return this.view.sheet.borders.describe(this.view.selection).line?.outer;
	}

	private widthField(): WidgetJSON {
		// Without a line the field shows 0 and can't be used.
		return {
			type: 'metricfield',
			id: 'width',
			labelledBy: 'width-label',
			value: (this.shownWidth ?? 0) / TWIPS_PER_POINT,
			enabled: this.shownWidth !== undefined,
			unit: 'pt',
			min: 0.05,
			max: WIDEST / TWIPS_PER_POINT,
			step: 0.25,
		};
	}
}
