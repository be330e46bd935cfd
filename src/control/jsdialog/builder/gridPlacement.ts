/** Where a widget stands in its grid. Descriptions count columns and rows from 0, style sheets from 1. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from './JSDialogBuilder';

type Placed = Pick<WidgetJSON, 'left' | 'top' | 'width' | 'height' | 'hexpand' | 'vexpand' | 'valign'>;

export const gridPlacement = {
	_getGridRows(this: JSDialogBuilder, children: Placed[]): number {
		return tracks(children, 'top', 'height');
	},

	_getGridColumns(this: JSDialogBuilder, children: Placed[]): number {
		return tracks(children, 'left', 'width');
	},

	_setGridStyles(this: JSDialogBuilder, element: HTMLElement, data: Placed): void {
		const { style } = element;
		style.gridColumn = this._composeGridStyle(data.left, data.width);
		style.gridRow = this._composeGridStyle(data.top, data.height);
		if (data.hexpand && this.kind !== 'mobile-wizard') style.width = '100%';
		if (data.vexpand) element.classList.add('jsdialog-vexpand');
		if (data.valign) style.alignSelf = data.valign;
	},

	/** Empty when there is no place. */
	_composeGridStyle(this: JSDialogBuilder, start?: number | string, span?: number | string): string {
		const first = trackOf(start);
		return first === undefined ? '' : `${first + 1} / span ${Math.max(trackOf(span) ?? 1, 1)}`;
	},
};

/** More than any window has; browsers take minutes for millions. */
const MOST_TRACKS = 1000;

/** "2" and 2 are the third column or row. */
export function trackOf(place?: number | string): number | undefined {
	const track = Number.parseInt(String(place), 10);
	return Math.abs(track) < MOST_TRACKS ? track : undefined;
}

function tracks(children: Placed[], start: 'left' | 'top', span: 'width' | 'height'): number {
	const ends = children.map((child) => (trackOf(child[start]) ?? 0) + Math.max(trackOf(child[span]) ?? 1, 1));
	return Math.max(0, ...ends);
}
