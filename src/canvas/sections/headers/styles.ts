/** How the headers look: the canvas takes it from the page's style classes. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import type { Header } from './Header';
import './headers.css';

/** Below these zooms, as a share of the usual one, names are smaller. In CSS pixels. */
const smallFonts = [
	{ below: 0.68, size: 8 },
	{ below: 0.8, size: 10 },
];
const FONT_SIZE = 12;
/** Far out, rows are lower than any of them. So much room they have at the usual zoom. */
const ROOM_IN_ROWS = 15;

export const styles = {
	/** The theme has changed, or another kind of sheet is shown. */
	_readStyles(this: Header): void {
		const axis = this._isColumn ? 'column' : 'row';
		this._styledFor = app.tavlo.isSelectedPartSheetView();
		const name = `spreadsheet-header-${this._styledFor ? 'sheetview-' : ''}${axis}`;
		readStyle(name, (style) => {
			this._textColor = style.color;
			this._backgroundColor = style.backgroundColor;
			this._borderColor = style.borderTopColor;
			this._fontFamily = style.fontFamily;
			this._cursor = style.cursor;
		});
		readStyle(`${name}-hover`, (style) => {
			this._hoverColor = style.backgroundColor;
		});
		readStyle(`${name}-selected`, (style) => {
			this._selectionTextColor = style.color;
			const colors = style.backgroundImage.match(/rgba?\([^)]*\)/g);
			if (colors) this._selectionBackgroundGradient = colors;
		});
		readStyle(`spreadsheet-header-${axis}-resize`, (style) => {
			this._resizeCursor = style.cursor;
		});
		this.containerObject?.requestReDraw();
	},

	/** Each status may name another sheet. */
	_followSheetKind(this: Header): void {
		if (this._styledFor !== app.tavlo.isSelectedPartSheetView()) this._readStyles();
	},

	/** Names are smaller where the cells are. */
	_takeFont(this: Header): void {
		const { context, _map: map } = this;
		const level = app.activeDocument.getZoomScale(map.getZoom(), map.options.defaultZoom);
		const scale = level * (map.getTileSectionMgr()?.zoomFrameScale() ?? 1);
		const size = smallFonts.find(({ below }) => scale < below)?.size ?? FONT_SIZE;
		const largest = this._isColumn ? size : ROOM_IN_ROWS * scale;
		this._fontSize = Math.round(Math.min(size, largest) * app.dpiScale);
		context.font = `${this._fontSize}px ${this._fontFamily}`;
		context.textAlign = 'center';
		context.textBaseline = 'middle';
	},
};

/** The styles of a class are known only of an element on the page. */
export function readStyle(className: string, read: (style: CSSStyleDeclaration) => void): void {
	const element = DomUtil.create('div', className, document.body);
	read(getComputedStyle(element));
	element.remove();
}
