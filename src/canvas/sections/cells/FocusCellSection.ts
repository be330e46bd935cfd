/** Marks the row and the column of the cell cursor, for people who have that switched on. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { CommandStatus } from '../../../map/handler/StateChanges';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/**
 * Tints the whole row and the whole column of the cell cursor in each pane of the sheet. The first
 * state of the switch is read when the section is initialised, later ones arrive through the
 * followed command status and ask for a redraw. Cursor and panes are read anew on each draw, so no
 * position is kept here.
 */
const STRENGTH = 0.12;

export class FocusCellSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor() {
		super(CSections.FocusCell.name, CSections.FocusCell);
	}

	override onInitialize(): void {
		this.setShowSection(app.map.uiManager.getHighlightMode());
		app.map.stateChangeHandler.follow(
			'columnrowhighlight',
			(status) => this.followSwitch(status),
			this.signal,
		);
	}

	/**
	 * A status without isOn counts as off.
	 */
	private followSwitch({ isOn = false }: CommandStatus): void {
		this.setShowSection(isOn);
		this.containerObject?.requestReDraw();
	}

	override onDraw(): void {
		const { visible, rectangle } = app.tavlo.cellCursor;
		if (!visible) return;
		const { context, myTopLeft } = this;
		const { pX1, pY1, pWidth, pHeight } = rectangle;
		this.mirrorOnRTLSheet();
		context.fillStyle = themeColor('--color-primary');
		// Set before save(), so the restore() that ends each pane keeps it.
		context.globalAlpha = STRENGTH;
		for (const { area, origin } of app.activeDocument.activeLayout.getPanes()) {
			const { min } = area;
			const { x: width, y: height } = area.getSize();
			context.save();
			context.translate(origin[0] - myTopLeft[0], origin[1] - myTopLeft[1]);
			context.beginPath();
			context.rect(min.x, min.y, width, height);
			// Without the clip, a strip could run on into the neighbouring pane.
			context.clip();
			context.beginPath();
			context.rect(min.x, pY1, width, pHeight);
			context.rect(pX1, min.y, pWidth, height);
			// The cell itself stays clear.
			context.fill('evenodd');
			context.restore();
		}
	}
}
