/** The server's reports of this view's selected objects. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { URLPopUpSection } from '../../canvas/sections/URLPopUpSection';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import {
	renderShapeSelection,
	type SelectionInfo,
	type SelectionReport,
} from '../../protocol/objects/selection';
import type { RawRectangle } from '../../protocol/rectangles';
import type { GraphicSelection } from '../GraphicSelection';
import { objectOf } from '../objects/page';

type InPlaceReport = Extract<SelectionReport, { state: 'inPlace' }>;
type SelectedReport = Extract<SelectionReport, { state: 'selected' }>;

export const reports = {
	takeReport(this: GraphicSelection, report: SelectionReport): void {
		URLPopUpSection.closeURLPopUp();
		const justLeft = this.leftInPlace;
		if (report.state !== 'left') this.leftInPlace = undefined;
		if (!this._takeUp(report, justLeft)) return;
		// In a text the caret is back, perhaps for a while: reports wait until the code for objects is there.
		if (report.state === 'none' && app.map.isText()) app.map._clip.clearSelection();
		// What is selected can't be copied as text, unless the server says otherwise.
		else app.map._clip.onComplexSelection('');
		this.updateGraphicSelection();
		const { info } = report as SelectedReport;
		if (info && isMedia(info)) this.onEmbeddedVideoContent(info);
		this.checkDiagramData();
	},

	/** False where everything stays as it shows. */
	_takeUp(this: GraphicSelection, report: SelectionReport, justLeft: number | undefined): boolean {
		switch (report.state) {
			case 'none':
				return this._takeEmpty(justLeft);
			case 'left':
				this.endInPlace();
				return true;
			case 'inPlace':
				return this._takeInPlace(report);
			default:
				return this._isInsideTheOpenObject(report) ? this._takeInside(report) : this._takeSelected(report);
		}
	},

	_takeEmpty(this: GraphicSelection, justLeft: number | undefined): boolean {
		const isVector = RenderManager.drawsSlidesFromVectors();
		if (this.inPlaceArea && this.inPlaceActive && isVector) {
			// Only a part of it isn't selected any more.
			this.showInPlaceFrame();
			return false;
		}
		const { pressedOutside } = this;
		if (justLeft !== undefined && pressedOutside !== undefined && isVector) {
			// For the press that has ended it the server selects nothing.
			this.pressedOutside = undefined;
			this.selectObjects([pressedOutside ?? justLeft]);
			this.updateSelectionSection();
			return false;
		}
		if (this.outdatedReport([])) return false;
		this.resetSelectionRanges();
		if (this.inPlaceArea) this.showInPlaceFrame();
		return true;
	},

	_takeInPlace(this: GraphicSelection, { rectangle, info }: InPlaceReport): boolean {
		const isVector = RenderManager.drawsSlidesFromVectors();
		// Somebody may have gone on to another object before this one was open.
		if (info?.uniqueIds?.length && this.outdatedReport(info.uniqueIds)) return false;
		if (rectangle && info?.isMathObject && !app.map._docLayer.isPennar() && !isVector) {
			// What is dark around it shows it; it has no frame of its own.
			this.inPlaceArea = undefined;
			this.inPlaceActive = false;
			this.inPlaceObject = undefined;
			this.placeReport(rectangle);
		} else if (rectangle) this.beginInPlace(rectangle, info);
		if (this.rectangle) this.renderDarkOverlay(this.rectangle);
		if (!this.inPlaceArea) this.rectangle = undefined;
		if (isVector) this.updateSelectionSection();
		return true;
	},

	/** Whether the report selects the open object, or something that only that one knows of. */
	_isInsideTheOpenObject(this: GraphicSelection, { rectangle, info }: SelectedReport): boolean {
		const { inPlaceArea: area } = this;
		if (!area) return false;
		if (this.inPlaceActive && RenderManager.drawsSlidesFromVectors()) return true;
		return info !== undefined && (info.isChartPage || rectangle.every((value, at) => value === area[at]));
	},

	_takeInside(this: GraphicSelection, { rectangle, info }: SelectedReport): boolean {
		const isVector = RenderManager.drawsSlidesFromVectors();
		// A formula grows as it is written.
		if (this.inPlaceMath && isVector) this.inPlaceArea = rectangle;
		if (this.inPlaceActive && isVector) {
			const parts = (info?.uniqueIds ?? []).filter((id) => id !== this.inPlaceObject && objectOf(id));
			if (parts.length) {
				this.outdatedReport(parts);
				this.selectedObjectIDs = parts;
				this.updateSelectionSection();
				this.tellTheStates();
				return false;
			}
		}
		this.showInPlaceFrame();
		if (!this.inPlaceMath && !this.inPlaceTavlo) askForThePicture();
		return true;
	},

	_takeSelected(this: GraphicSelection, { rectangle, angle = 0, info }: SelectedReport): boolean {
		const ids = info?.uniqueIds ?? [];
		if (this.outdatedReport(ids)) return false;
		this.inPlaceActive = false;
		this.inPlaceObject = undefined;
		this.placeReport(rectangle, info);
		this.selectionAngle = angle;
		const hasChanged = this.selectionChanged(ids);
		if (this.hasDarkOverlay()) {
			this.renderDarkOverlay((info?.isMathObject ? undefined : this.darkOverlayRectangle) ?? this.rectangle!);
		}
		if (info) {
			for (const right of ['isDraggable', 'isResizable', 'isRotatable'] as const) info[right] ??= true;
			readPieSegment(info);
			const wantsPicture = info.isDraggable && info.svg === undefined;
			if (wantsPicture && !RenderManager.drawsFromObjects()) askForThePicture();
		}
		this.scrollToReport(hasChanged);
		return true;
	},

	/** Where the report has it, as the tiles show it. */
	placeReport(
		this: GraphicSelection,
		[left, y, reportedWidth, height]: RawRectangle,
		info?: SelectionInfo,
	): void {
		const layer = app.map._docLayer;
		const width = Math.abs(reportedWidth);
		const x = layer.isTavloRTL() && left < 0 ? -left - width : left;
		const { gridOffsetX = 0, gridOffsetY = 0 } = info ?? {};
		const isInside = this.inPlaceArea !== undefined && info?.id !== 'inplace';
		if (gridOffsetX || gridOffsetY) this.tileTwipsOffset = [gridOffsetX, gridOffsetY];
		else if (!layer.isTavlo()) this.tileTwipsOffset = [0, 0];
		else if (isInside) this.tileTwipsOffset = this.inPlaceTileOffset;
		else {
			const [tileX, tileY] = layer._convertToTileTwips([x, y, width, height]);
			this.tileTwipsOffset = [tileX - x, tileY - y];
		}
		const [offsetX, offsetY] = this.tileTwipsOffset;
		this.rectangle = new SimpleRectangle(x + offsetX, y + offsetY, width, height);
		this.extraInfo = info;
	},
};

export const isMedia = ({ mimeType = '' }: Partial<SelectionInfo> = {}) => /^(video|audio)\//.test(mimeType);

/** To show it while it is dragged over tiles. */
function askForThePicture(): void {
	if (!window.ThisIsTheiOSApp)
		app.socket.sendMessage(renderShapeSelection.write({ mimetype: 'image/svg+xml' }));
}

/** Notes the drag of a pie's segment, which can only be pulled out of the pie. */
function readPieSegment({ dragInfo }: SelectionInfo): void {
	if (dragInfo?.dragMethod !== 'PieSegmentDragging' || !Array.isArray(dragInfo.dragDirection)) return;
	const [x, y] = dragInfo.dragDirection.map((way) => (way * app.twipsToPixels) / app.dpiScale);
	dragInfo.initialOffset = (dragInfo.initialOffset ?? 0) / 100;
	dragInfo.dragDirection = { x, y };
	dragInfo.range2 = x * x + y * y;
}
