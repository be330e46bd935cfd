/**
 * A bar of the groups into which people fold the columns or the rows of a sheet. Each group has a box, with a minus
 * while it is open and a plus once it is folded, and a line along what it holds. Beside the corner of the headers,
 * numbered boxes fold whole levels at once.
 *
 * Both bars run along an axis. Places along it count from the bar's start, places across it from its outer edge; all in
 * core pixels.
 */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { Quad } from '../../../geometry/SimpleRectangle';
import type { GroupData } from '../../../geometry/sheet/SheetDimension';
import { outlineState } from '../../../protocol/cells';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { headerSize } from '../headers/CornerHeader';
import { readStyle } from '../headers/styles';

interface ShownGroup extends GroupData {
	/** Where its box begins along the bar, and its line ends. */
	place: number;
	end: number;
	/** It hasn't been scrolled away. */
	hasBox: boolean;
}

/** Of a box, in CSS pixels. */
const BOX = 12;

export abstract class GroupBase extends CanvasSectionObject {
	abstract readonly _isColumn: boolean;

	private groups: ShownGroup[] = [];
	private levels = 0;
	private textColor = '';
	private fontFamily = '';

	override onInitialize(): void {
		app.map.on('sheetgeometrychanged splitposchanged', this.update, this, this.signal);
		app.map.on('darkmodechanged', this.readColors, this, this.signal);
		this.readColors();
		this.update();
	}

	override onNewDocumentTopLeft(): void {
		this.update();
	}

	private readColors(): void {
		readStyle('spreadsheet-header-row', (style) => {
			this.backgroundColor = style.backgroundColor;
			this.textColor = style.color;
			this.fontFamily = style.fontFamily;
		});
	}

	/** For one more than there are levels: the last number opens them all. */
	static thicknessFor(levels: number): number {
		return app.roundedDpiScale + (boxSize() + app.roundedDpiScale) * (levels + 1);
	}

	// Where the groups are

	update(): void {
		const { sheetGeometry: geometry } = app.map._docLayer;
		if (!geometry) return;
		const axis = this._isColumn ? geometry.getColumnsGeometry() : geometry.getRowsGeometry();
		this.levels = axis.getGroupLevels();
		const groups = axis.getGroupsDataInView();
		const folded = groups.filter(({ hidden }) => hidden);
		const isInFolded = ({ level, start, end }: GroupData) =>
			folded.some((outer) => outer.level < level && outer.start <= start && outer.end >= end);
		this.groups = groups.filter((group) => !isInFolded(group)).map((group) => this.placeGroup(group, folded));
		this.containerObject?.requestReDraw();
	}

	private placeGroup(group: GroupData, folded: readonly GroupData[]): ShownGroup {
		const { level, start, startPos, endPos, hidden } = group;
		// A folded neighbour takes no room but that of its box.
		const isBehindFolded = folded.some((other) => other.level === level && other.end === start - 1);
		const place = this.placeOf(startPos) + (isBehindFolded && !hidden ? boxSize() : 0);
		return { ...group, place, end: this.placeOf(endPos), hasBox: this.isScrolledTo(startPos) };
	}

	/** What stays in place is where it is in the document. The rest scrolls, and stops at the split. */
	private placeOf(position: number): number {
		const { origin, split, start } = this.view;
		return start + (position < split ? position : Math.max(position - origin, split));
	}

	private isScrolledTo(position: number): boolean {
		const { origin, split } = this.view;
		return position < split || position - origin >= split;
	}

	private get view(): { origin: number; split: number; start: number } {
		const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
		const { x, y } = app.map._docLayer.getSplitPanesContext()?.getSplitPos() ?? { x: 0, y: 0 };
		return {
			origin: this._isColumn ? pX1 : pY1,
			split: Math.round((this._isColumn ? x : y) * app.dpiScale),
			start: this.cornerLength + app.roundedDpiScale,
		};
	}

	/** Of the part beside the corner of the headers, where the numbers are. */
	private get cornerLength(): number {
		return headerSize()[this._isColumn ? 0 : 1];
	}

	/** A rectangle of the section. On a sheet that runs from right to left, both bars are mirrored. */
	private rectangle(along: number, across: number, length: number, breadth: number): Quad {
		const [x, y, width, height] = this._isColumn
			? [along, across, length, breadth]
			: [across, along, breadth, length];
		return [this.isTavloRTL() ? this.size[0] - x - width : x, y, width, height];
	}

	private boxOf({ place, level }: ShownGroup): Quad {
		return this.rectangle(place, acrossOf(level), boxSize(), boxSize());
	}

	private numberBoxOf(level: number): Quad {
		return this.rectangle(
			Math.round((this.cornerLength - boxSize()) / 2),
			acrossOf(level),
			boxSize(),
			boxSize(),
		);
	}

	// Painting

	override onDraw(): void {
		const { context } = this;
		context.strokeStyle = context.fillStyle = this.textColor;
		context.lineWidth = this.getLineWidth();
		context.font = `${Math.round(boxSize() * 0.8)}px ${this.fontFamily}`;
		context.textAlign = 'center';
		context.textBaseline = 'middle';
		for (const group of this.groups) {
			if (!group.hidden) this.drawTail(group);
			if (group.hasBox) this.drawSign(this.boxOf(group), group.hidden);
		}
		for (let level = 0; level <= this.levels; level++) {
			const box = this.numberBoxOf(level);
			this.strokeBox(box);
			context.fillText(String(level + 1), box[0] + box[2] / 2, box[1] + box[3] / 1.9);
		}
	}

	private strokeBox([x, y, width, height]: Quad): void {
		const line = this.getLineWidth();
		this.context.strokeRect(x + line / 2, y + line / 2, width - line, height - line);
	}

	private drawSign(box: Quad, isPlus: boolean): void {
		const [x, y, side] = box;
		const line = this.getLineWidth();
		const [from, middle] = [Math.round(side / 4), Math.floor((side - line) / 2)];
		this.strokeBox(box);
		this.context.fillRect(x + from, y + middle, side - 2 * from, line);
		if (isPlus) this.context.fillRect(x + middle, y + from, line, side - 2 * from);
	}

	/** From the box to the end of the last element, with a foot towards the headers. */
	private drawTail(group: ShownGroup): void {
		const line = this.getLineWidth();
		const from = Math.max(group.place, this.view.start) + (group.hasBox ? boxSize() : 0);
		const length = group.end - line - from;
		if (length <= 0) return;
		const middle = acrossOf(group.level) + Math.floor((boxSize() - line) / 2);
		this.context.fillRect(...this.rectangle(from, middle, length, line));
		this.context.fillRect(...this.rectangle(from + length - line, middle, line, boxSize() / 2));
	}

	// The pointer

	private groupAt(point: SimplePoint): ShownGroup | undefined {
		return this.groups.find((group) => group.hasBox && isIn(this.boxOf(group), point));
	}

	/** -1 for none. */
	private levelAt(point: SimplePoint): number {
		return Array.from({ length: this.levels + 1 }, (_, level) => this.numberBoxOf(level)).findIndex((box) =>
			isIn(box, point),
		);
	}

	override onMouseMove(point: SimplePoint): void {
		const isOnBox = this.levelAt(point) >= 0 || this.groupAt(point);
		this.containerObject!.getCanvasStyle().cursor = isOnBox ? 'pointer' : 'default';
	}

	override onMouseLeave(): void {
		this.containerObject!.getCanvasStyle().cursor = 'default';
	}

	override onClick(point: SimplePoint): void {
		const level = this.levelAt(point);
		const group = this.groupAt(point);
		if (level >= 0) this.send(level, -1, true);
		else if (group) this.send(group.level, group.index, !group.hidden);
	}

	/** The line of a group stands for it, too. */
	override onDoubleClick(point: SimplePoint): void {
		const group = this.groups.find(({ hidden, place, end, level }) => {
			const line = this.rectangle(place + boxSize(), acrossOf(level), end - place - boxSize(), boxSize());
			return !hidden && isIn(line, point);
		});
		if (group) this.send(group.level, group.index, true);
	}

	private send(level: number, index: number, folds: boolean): void {
		const type = this._isColumn ? 'column' : 'row';
		const state = folds ? 'hidden' : 'visible';
		app.socket.sendMessage(outlineState.write({ type, level, index, state }));
	}
}

/** Even, so that the signs have a middle. */
function boxSize(): number {
	return 2 * Math.round((BOX * app.dpiScale) / 2);
}

function acrossOf(level: number): number {
	return app.roundedDpiScale + (boxSize() + app.roundedDpiScale) * level;
}

function isIn([x, y, width, height]: Quad, { pX, pY }: SimplePoint): boolean {
	return pX >= x && pX < x + width && pY >= y && pY < y + height;
}
