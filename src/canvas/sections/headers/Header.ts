/**
 * What the headers of columns and of rows have in common. They stand beside the cells, name them, show which are
 * selected, and select and resize whole columns and rows.
 *
 * Both run along an axis: a place along it is the distance from the header's left or top edge, in core pixels.
 */

import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { Quad } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { headerSize } from './CornerHeader';
import { type HeaderEntry, HeaderInfo } from './HeaderInfo';
import { type HeaderMenu, menu } from './menu';
import { operations } from './operations';
import { painting } from './painting';
import { type BorderDrag, pointer } from './pointer';
import { modifierOf, type SelectingDrag, selecting } from './selecting';
import { styles } from './styles';

const topics = joinTopics(styles, painting, pointer, selecting, operations, menu);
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
	_borderDrag?: BorderDrag;
	_selectingDrag?: SelectingDrag;

	// --- The menu
	abstract readonly _headerMenuID: string;
	abstract readonly _menu: HeaderMenu;
	_isMenuOpen = false;
	_longPress?: ReturnType<typeof setTimeout>;

	override onInitialize(): void {
		this._headerInfo = new HeaderInfo(this._map, this._isColumn);
		this._map.on('sheetgeometrychanged splitposchanged', this._updateCanvas, this, this.signal);
		this._map.on('sheetgeometrychanged', this._closeMenu, this, this.signal);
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
		this._hover(this._placeOf(point));
	}

	override onMouseLeave(): void {
		this._hover();
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		const place = this._placeOf(point);
		this._hover(place);
		const hit = this._hitAt(place);
		if ('touches' in event) this._awaitLongPress(point, event.touches[0]);
		if (hit?.isOnBorder) this._borderDrag = { entry: hit.entry };
		else if (hit) this._selectingDrag = { from: hit.entry.index, modifier: modifierOf(event) };
	}

	override onMouseMove(point: SimplePoint, dragDistance: DragDistance | null): void {
		const place = this._placeOf(point);
		this._endLongPress();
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
		this._endLongPress();
		this.containerObject?.requestReDraw();
	}

	override onClick(point: SimplePoint, event: MouseEvent): void {
		const hit = this._hitAt(this._placeOf(point));
		if (hit && !hit.isOnBorder) this.selectIndex(hit.entry.index, modifierOf(event));
	}

	override onDoubleClick(point: SimplePoint): void {
		const hit = this._hitAt(this._placeOf(point));
		if (hit && this._map.isEditMode()) this.setOptimalSize(hit.entry.index);
	}

	override onContextMenu(point: SimplePoint, event: MouseEvent): void {
		event.preventDefault();
		this._openMenuAt(point, event);
	}

	_placeOf({ pX, pY }: SimplePoint): number {
		return this._isColumn ? pX : pY;
	}

	// Painting

	override onDraw(): void {
		if (this.containerObject?.isInZoomAnimation()) this._headerInfo.update(this);
		this._takeFont();
		// One colour after the other: changing it costs more than what is drawn with it.
		this._headerInfo.forEachElement((entry) => this._drawGround(entry));
		this._headerInfo.forEachElement((entry) => this._drawName(entry));
		this._headerInfo.forEachElement((entry) => this._drawLineBehind(entry));
		this._drawEdge();
		if (this._borderDrag?.distance !== undefined) this._drawResizeLine(this._borderDrag);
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
