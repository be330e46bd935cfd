/** Paints the names of columns and rows, and the border that is dragged. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { Quad } from '../../../geometry/SimpleRectangle';
import type { Header } from './Header';
import type { HeaderEntry } from './HeaderInfo';
import type { BorderDrag } from './pointer';

/** So many digits surely have room. */
const LONGEST_NUMBER = 5;

export const painting = {
	/** One alone, with the font that `_takeFont` sets. */
	drawHeaderEntry(this: Header, entry: HeaderEntry): void {
		this._drawGround(entry);
		this._drawName(entry);
		this._drawLineBehind(entry);
	},

	_drawGround(this: Header, entry: HeaderEntry): void {
		const { context } = this;
		const area = this._areaOf(entry);
		const plain = entry.index === this._mouseOverIndex ? this._hoverColor : this._backgroundColor;
		context.fillStyle = isMarked(entry) ? this._selectionGradient(area) : plain;
		context.fillRect(...area);
		if (entry.isCurrent && entry.size > 2 * this.resizeHandleSize && !this._borderDrag) this._drawGrip(area);
	},

	_selectionGradient(this: Header, [x, y, , height]: Quad): CanvasGradient {
		const gradient = this.context.createLinearGradient(x, y, x, y + height);
		for (const [at, color] of this._selectionBackgroundGradient.slice(0, 3).entries()) {
			gradient.addColorStop(at / 2, color);
		}
		return gradient;
	},

	/** Two bars beside the border, where fingers can take hold of it. */
	_drawGrip(this: Header, [x, y, width, height]: Quad): void {
		const line = this.getLineWidth();
		const margin = 4 * line;
		const fromEnd = Math.round(this.resizeHandleSize / 2);
		this.context.fillStyle = themeColor('--color-sheet-header-grip');
		for (const bar of [-3 * line, line]) {
			const across = bar + (this._isMirrored() ? x + fromEnd : x + width - fromEnd);
			if (this._isColumn) this.context.fillRect(across, y + margin, 2 * line, height - 2 * margin);
			else this.context.fillRect(x + margin, y + height - fromEnd + bar, width - 2 * margin, 2 * line);
		}
	},

	/** In the middle of what is in sight. Where it has no room any more, it goes out of sight with its entry. */
	_drawName(this: Header, entry: HeaderEntry): void {
		const { context, _fontSize: fontSize } = this;
		const { index, size, origsize } = entry;
		const area = this._areaOf(entry);
		const [x, y, width, height] = area;
		const name = this.nameOf(index);
		const extent = this._isColumn ? name.length * fontSize : fontSize;
		if (extent > size) {
			context.save();
			context.beginPath();
			context.rect(...area);
			context.clip();
		}
		context.fillStyle = isMarked(entry) ? this._selectionTextColor : this._textColor;
		const passed = Math.max(0, Math.min(origsize, extent) - size) / 2;
		const [passedX, passedY] = this._isColumn ? [this._isMirrored() ? -passed : passed, 0] : [0, passed];
		context.fillText(
			name,
			x + width / 2 - passedX,
			// Letters stand a bit above the middle of their line.
			y + height / 2 - passedY + Math.floor(fontSize / 10),
			// The numbers of the last rows are wider than their header. Only those are measured: it takes long.
			this._isColumn || name.length <= LONGEST_NUMBER ? undefined : width - 4 * app.dpiScale,
		);
		if (extent > size) context.restore();
	},

	/** The line on which the entry ends goes on between the cells. */
	_drawLineBehind(this: Header, entry: HeaderEntry): void {
		const [x, y, width, height] = this._areaOf(entry);
		const line = this.getLineWidth();
		this.context.fillStyle = this._borderColor;
		if (!this._isColumn) this.context.fillRect(x, y + height - line, width, line);
		else this.context.fillRect(this._isMirrored() ? x : x + width - line, y, line, height);
	},

	/** Sections stand a line's width apart. */
	_drawEdge(this: Header): void {
		const [width, height] = this.size;
		const line = this.getLineWidth();
		this.context.fillStyle = this._borderColor;
		if (this._isColumn) this.context.fillRect(-line, height, width + line, line);
		else this.context.fillRect(width, -line, line, height + line);
	},

	/** Where the border would come to lie, across the cells. */
	_drawResizeLine(this: Header, { entry, distance = 0 }: BorderDrag): void {
		const { context, size, myTopLeft } = this;
		const line = this.getLineWidth();
		const place = entry.pos + distance - line;
		context.fillStyle = themeColor('--color-primary');
		if (this._isColumn) {
			const left = this._isMirrored() ? size[0] - place - line : place;
			context.fillRect(left, 0, line, context.canvas.height - myTopLeft[1]);
		} else {
			const left = this.isTavloRTL() ? -myTopLeft[0] : 0;
			context.fillRect(left, place, context.canvas.width, line);
		}
	},
};

function isMarked({ isCurrent, isHighlighted }: HeaderEntry): boolean {
	return isCurrent || isHighlighted;
}
