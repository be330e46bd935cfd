/**
 * What the headers of columns and of rows have in common. They stand beside the cells, name them, show which are
 * selected, and select and resize whole columns and rows.
 *
 * Both run along an axis: a place along it is the distance from the header's left or top edge, in core pixels.
 */

import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { themeColor } from '../../../dom/themeColor';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { Quad } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { headerSize } from './CornerHeader';
import { type HeaderEntry, HeaderInfo } from './HeaderInfo';
import { type BorderDrag, pointer } from './pointer';
import { modifierOf, type SelectingDrag, selecting } from './selecting';
import { styles } from './styles';

const topics = joinTopics(styles, pointer, selecting);
type Topics = typeof topics;

export interface Header extends Topics {}

export abstract class Header extends CanvasSectionObject {
	static {
		addTopics(Header, topics);
	}

	/** One of them grows with the canvas. */
	override size = headerSize();

	readonly _map = app.map;
	abstract readonly _isColumn: boolean;
	abstract readonly _resizeCommand: string;
	_headerInfo!: HeaderInfo;

	// --- Read from the page's styles (styles.ts)
	_textColor = '';
	_backgroundColor = '';
	_borderColor = '';
	_hoverColor = '';
	_selectionTextColor = '';
	/** From the start of a selected entry to its end. */
	_selectionBackgroundGradient = ['#3465A4', '#729FCF', '#004586'];
	_cursor = '';
	_resizeCursor = '';
	_fontFamily = '';
	/** In core pixels. */
	_fontSize = 0;
	_styledFor?: boolean;

	// --- The pointer (pointer.ts, selecting.ts)
	/** Where it is along the header; nothing while it is elsewhere. */
	_pointerPlace?: number;
	/** The column or row under it. */
	_mouseOverIndex?: number;
	/** The same, also after it has gone: the menu is about it. */
	_lastMouseOverIndex?: number;
	_borderDrag?: BorderDrag;
	_selectingDrag?: SelectingDrag;

	// --- The menu
	abstract readonly _headerMenuID: string;

	override onInitialize(): void {
		this._headerInfo = new HeaderInfo(this._map, this._isColumn);
		this._map.on('sheetgeometrychanged splitposchanged', this._updateCanvas, this, this.signal);
		this._map.on('darkmodechanged', this._readStyles, this, this.signal);
		this._map.on('statusupdated', this._followSheetKind, this, this.signal);
		this._map.on('commandresult', this._onCommandResult, this, this.signal);
		this._readStyles();
	}

	/** Other entries are in sight, or selected. */
	_updateCanvas(): void {
		this._headerInfo.update(this);
		if (this._selectingDrag?.to === undefined) this._findHovered();
		else this._dragSelection(this._selectingDrag, this._pointerPlace!);
		this.containerObject?.requestReDraw();
	}

	override onNewDocumentTopLeft(): void {
		this._updateCanvas();
	}

	/** The window may have another pixel ratio. */
	override onResize(): void {
		const across = this._isColumn ? 1 : 0;
		if (this.size[across] !== headerSize()[across]) {
			this.size[across] = headerSize()[across];
			this.containerObject?.reNewAllSections();
		}
		this._updateCanvas();
	}

	/** The letters of a column, or the number of a row. */
	abstract nameOf(index: number): string;

	/** Whether a drag from a place resizes the entry between `start` and `end`. */
	abstract isMouseOverResizeArea(
		start: number,
		end: number,
		position: number,
		entryIsCurrent: boolean,
	): boolean;

	/** In hundredths of a millimetre. */
	abstract resizeIndex(index: number, size: number): void;

	/** As large as its contents need. */
	abstract setOptimalSize(index: number): void;

	/** How far from its end an entry can be resized; the current one, and all on phones, from further away. */
	get borderResizeHandle(): number {
		return 3 * app.dpiScale;
	}
	get resizeHandleSize(): number {
		return 15 * app.dpiScale;
	}

	/** With the keys that are held: alone, up to there, or as well. */
	abstract selectIndex(index: number, modifier: number): void;

	/** Where an entry is on the page, in CSS pixels; without an index, the one under the pointer. */
	getHeaderEntryBoundingClientRect(index = this._mouseOverIndex): DOMRect | undefined {
		const entry = index === undefined ? undefined : this._headerInfo.getElementData(index);
		if (!entry || !this.containerObject) return undefined;
		const { left, top } = this.containerObject.getCanvasBoundingClientRect();
		const [x, y, width, height] = this._areaOf(entry).map((length) => length / app.dpiScale);
		const [ownLeft, ownTop] = this.myTopLeft.map((length) => length / app.dpiScale);
		return new DOMRect(left + ownLeft + x, top + ownTop + y, width, height);
	}

	// The pointer

	override onMouseEnter(point: SimplePoint): void {
		this._hover(this.placeOf(point));
	}

	override onMouseLeave(): void {
		this._hover();
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		const place = this.placeOf(point);
		this._hover(place);
		const hit = this._hitAt(place);
		if (hit?.isOnBorder) this._borderDrag = { entry: hit.entry };
		else if (hit) this._selectingDrag = { from: hit.entry.index, modifier: modifierOf(event) };
	}

	override onMouseMove(point: SimplePoint, dragDistance: DragDistance | null): void {
		const place = this.placeOf(point);
		if (!dragDistance) this._hover(place);
		else if (this._borderDrag) this._dragBorder(this._borderDrag, dragDistance);
		else if (this._selectingDrag) {
			this._pointerPlace = place;
			this._dragSelection(this._selectingDrag, place);
		}
	}

	override onMouseUp(_point: SimplePoint, event: PressEvent): void {
		// A painted dialog may be waiting for a column.
		if (!this._map.dialog?.hasOpenedDialog()) this._map.fire('closepopups');
		if (this._borderDrag) this._resizeAtBorder(this._borderDrag);
		this.onDragCancel();
		if (event.type === 'touchend') this._hover();
	}

	override onDragCancel(): void {
		if (this._selectingDrag?.to !== undefined) this._map.fire('scrollvelocity', { vx: 0, vy: 0 });
		this._borderDrag = this._selectingDrag = undefined;
		this.containerObject?.requestReDraw();
	}

	override onClick(point: SimplePoint, event: MouseEvent): void {
		const hit = this._hitAt(this.placeOf(point));
		if (hit && !hit.isOnBorder) this.selectIndex(hit.entry.index, modifierOf(event));
	}

	override onDoubleClick(point: SimplePoint): void {
		const hit = this._hitAt(this.placeOf(point));
		if (hit && this._map.isEditMode()) this.setOptimalSize(hit.entry.index);
	}

	private placeOf({ pX, pY }: SimplePoint): number {
		return this._isColumn ? pX : pY;
	}

	// Painting

	override onDraw(): void {
		if (this.containerObject?.isInZoomAnimation()) this._headerInfo.update(this);
		this._takeFont();
		this._headerInfo.forEachElement((entry) => this.drawHeaderEntry(entry));
		this.drawEdge();
		if (this._borderDrag?.distance !== undefined) this._drawResizeLine(this._borderDrag);
	}

	/** With the font that `_takeFont` sets. */
	drawHeaderEntry(entry: HeaderEntry): void {
		const { context } = this;
		const area = this._areaOf(entry);
		const isMarked = entry.isCurrent || entry.isHighlighted;
		const plain = entry.index === this._mouseOverIndex ? this._hoverColor : this._backgroundColor;
		context.fillStyle = isMarked ? this.selectionGradient(area) : plain;
		context.fillRect(...area);
		if (entry.isCurrent && entry.size > 2 * this.resizeHandleSize && !this._borderDrag) this.drawGrip(area);
		context.fillStyle = isMarked ? this._selectionTextColor : this._textColor;
		this.drawName(entry, area);
		this.drawLineBehind(area);
	}

	private selectionGradient([x, y, , height]: Quad): CanvasGradient {
		const gradient = this.context.createLinearGradient(x, y, x, y + height);
		for (const [at, color] of this._selectionBackgroundGradient.slice(0, 3).entries()) {
			gradient.addColorStop(at / 2, color);
		}
		return gradient;
	}

	/** Two bars beside the border, where fingers can take hold of it. */
	private drawGrip([x, y, width, height]: Quad): void {
		const line = this.getLineWidth();
		const margin = 4 * line;
		const fromEnd = Math.round(this.resizeHandleSize / 2);
		this.context.fillStyle = themeColor('--color-sheet-header-grip');
		for (const bar of [-3 * line, line]) {
			const across = bar + (this._isMirrored() ? x + fromEnd : x + width - fromEnd);
			if (this._isColumn) this.context.fillRect(across, y + margin, 2 * line, height - 2 * margin);
			else this.context.fillRect(x + margin, y + height - fromEnd + bar, width - 2 * margin, 2 * line);
		}
	}

	/** In the middle of what is in sight. Where it has no room any more, it goes out of sight with its entry. */
	private drawName({ index, size, origsize }: HeaderEntry, area: Quad): void {
		const { context, _fontSize: fontSize } = this;
		const [x, y, width, height] = area;
		const name = this.nameOf(index);
		const extent = this._isColumn ? name.length * fontSize : fontSize;
		if (extent > size) {
			context.save();
			context.beginPath();
			context.rect(...area);
			context.clip();
		}
		const passed = Math.max(0, Math.min(origsize, extent) - size) / 2;
		const [passedX, passedY] = this._isColumn ? [this._isMirrored() ? -passed : passed, 0] : [0, passed];
		context.fillText(
			name,
			x + width / 2 - passedX,
			y + height / 2 - passedY + app.roundedDpiScale,
			// The numbers of the last rows are wider than their header.
			this._isColumn ? undefined : width - 4 * app.dpiScale,
		);
		if (extent > size) context.restore();
	}

	/** The line on which the entry ends goes on between the cells. */
	private drawLineBehind([x, y, width, height]: Quad): void {
		const line = this.getLineWidth();
		this.context.fillStyle = this._borderColor;
		if (!this._isColumn) this.context.fillRect(x, y + height - line, width, line);
		else this.context.fillRect(this._isMirrored() ? x : x + width - line, y, line, height);
	}

	/** Sections stand a line's width apart. */
	private drawEdge(): void {
		const [width, height] = this.size;
		const line = this.getLineWidth();
		this.context.fillStyle = this._borderColor;
		if (this._isColumn) this.context.fillRect(-line, height, width + line, line);
		else this.context.fillRect(width, -line, line, height + line);
	}

	/** In the section. */
	_areaOf(entry: HeaderEntry): Quad {
		const [width, height] = this.size;
		const start = this._startOf(entry);
		return this._isColumn ? [start, 0, entry.size, height] : [0, start, width, entry.size];
	}

	_startOf({ pos, size }: HeaderEntry): number {
		return this._isMirrored() ? this.size[0] - pos : pos - size;
	}

	/** On a sheet that runs from right to left, only the columns do. */
	_isMirrored(): boolean {
		return this._isColumn && this.isTavloRTL();
	}
}
