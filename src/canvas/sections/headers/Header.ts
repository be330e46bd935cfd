/**
 * What the headers of columns and of rows have in common. They stand beside the cells, name them, show which are
 * selected, and select and resize whole columns and rows.
 *
 * Both run along an axis: a place along it is the distance from the header's left or top edge, in core pixels.
 */

import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { Quad } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { headerSize } from './CornerHeader';
import { type HeaderEntry, HeaderInfo } from './HeaderInfo';
import { styles } from './styles';

const topics = joinTopics(styles);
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

	// --- The pointer (pointer.ts)
	/** The entry under the pointer. */
	_mouseOverEntry?: HeaderEntry;
	/** The column or row that the menu is about. */
	_lastMouseOverIndex?: number;

	// --- The menu
	abstract readonly _headerMenuID: string;

	override onInitialize(): void {
		this._headerInfo = new HeaderInfo(this._map, this._isColumn);
		this._map.on('sheetgeometrychanged splitposchanged', this._updateCanvas, this, this.signal);
		this._map.on('darkmodechanged', this._readStyles, this, this.signal);
		this._map.on('statusupdated', this._followSheetKind, this, this.signal);
		this._readStyles();
	}

	/** Other entries are in sight, or selected. */
	_updateCanvas(): void {
		this._headerInfo.update(this);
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
	protected abstract nameOf(index: number): string;

	/** Where an entry is on the page, in CSS pixels; without an index, the one under the pointer. */
	getHeaderEntryBoundingClientRect(index?: number): DOMRect | undefined {
		const entry = index === undefined ? this._mouseOverEntry : this._headerInfo.getElementData(index);
		if (!entry || !this.containerObject) return undefined;
		const { left, top } = this.containerObject.getCanvasBoundingClientRect();
		const [x, y, width, height] = this._areaOf(entry).map((length) => length / app.dpiScale);
		const [ownLeft, ownTop] = this.myTopLeft.map((length) => length / app.dpiScale);
		return new DOMRect(left + ownLeft + x, top + ownTop + y, width, height);
	}

	// Painting

	override onDraw(): void {
		if (this.containerObject?.isInZoomAnimation()) this._headerInfo.update(this);
		this._takeFont();
		this._headerInfo.forEachElement((entry) => this.drawHeaderEntry(entry));
		this.drawEdge();
	}

	/** With the font that `_takeFont` sets. */
	drawHeaderEntry(entry: HeaderEntry): void {
		const { context } = this;
		const area = this._areaOf(entry);
		const isMarked = entry.isCurrent || entry.isHighlighted;
		const plain = entry.isOver ? this._hoverColor : this._backgroundColor;
		context.fillStyle = isMarked ? this.selectionGradient(area) : plain;
		context.fillRect(...area);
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
		const [passedX, passedY] = this._isColumn ? [this.isTavloRTL() ? -passed : passed, 0] : [0, passed];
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
		else this.context.fillRect(this.isTavloRTL() ? x : x + width - line, y, line, height);
	}

	/** Sections stand a line's width apart. */
	private drawEdge(): void {
		const [width, height] = this.size;
		const line = this.getLineWidth();
		this.context.fillStyle = this._borderColor;
		if (this._isColumn) this.context.fillRect(-line, height, width + line, line);
		else this.context.fillRect(width, -line, line, height + line);
	}

	/** In the section. Only columns turn round on a sheet that runs from right to left. */
	_areaOf({ pos, size }: HeaderEntry): Quad {
		const [width, height] = this.size;
		if (!this._isColumn) return [0, pos - size, width, size];
		return [this.isTavloRTL() ? width - pos : pos - size, 0, size, height];
	}
}
