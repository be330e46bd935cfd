/**
 * Keeps a row of groups within the room of the bar: where it is too narrow, galleries show fewer columns, and then
 * groups fold into buttons, the last one first. How it looks follows from the room alone, and only what changes is
 * touched, so that an open popup stays.
 */

import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { GalleryElement } from '../gallery/notebookbarGallery';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { OverflowGroup, type OverflowGroupElement } from './overflowGroup';
import { ScrollArrows } from './ScrollArrows';

interface Widths {
	/** As it last stood open, with one column where it is a gallery. */
	open: number;
	folded: number;
	gallery?: GalleryWidths;
}

interface GalleryWidths {
	element: GalleryElement;
	/** With one column. */
	least: number;
	/** As the style sheet has it. */
	most: number;
	/** What it has now. */
	given: number;
}

function overflowManager(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const row = builder._createIdentifiable(
		'div',
		`${builder.options.cssClass} ui-overflow-manager`,
		parent,
		data,
	);
	builder.build(row, data.children ?? []);
	new OverflowManager(row, builder);
	return false;
}

class OverflowManager {
	private readonly _widths = new WeakMap<Element, Widths>();
	/** Of the row, and of what is in it besides the groups that fold. */
	private _room = 0;
	private _fixedWidth = 0;
	/** When the room was measured. */
	private _windowWidth = 0;

	private readonly _arrows: ScrollArrows;

	constructor(
		private readonly _row: HTMLElement,
		{ map, signal }: JSDialogBuilder,
	) {
		this._arrows = new ScrollArrows(_row, signal);
		// The page is laid out when these are told: measuring costs nothing then.
		const sizes = new ResizeObserver(() => this._measure());
		const watch = () => {
			for (const element of [_row, ..._row.children]) sizes.observe(element);
		};
		const replacements = new MutationObserver(watch);
		replacements.observe(_row, { childList: true });
		watch();
		signal.addEventListener('abort', () => {
			sizes.disconnect();
			replacements.disconnect();
		});
		// From the widths that are known, and ahead of those who measure the page anew.
		window.addEventListener('resize', () => this._arrange(), { capture: true, signal });
		map.on('refreshoverflows', () => this._measure(), signal);
	}

	private get _groups(): OverflowGroupElement[] {
		return Array.from(this._row.children as HTMLCollectionOf<OverflowGroupElement>).filter(
			({ foldGroup }) => foldGroup,
		);
	}

	private _measure(): void {
		const room = widthOf(this._row);
		// The bar is hidden.
		if (!room) return;
		const all = document.createRange();
		all.selectNodeContents(this._row);
		let fixed = widthOf(all);
		for (const group of this._groups) {
			const width = widthOf(group);
			fixed -= width;
			const known = this._widths.get(group);
			const isFolded = group.isCollapsed!();
			const open = isFolded && known ? known : this._measureOpen(group, width, known);
			const folded = isFolded ? width : widthOf(group.querySelector('.ui-overflow-group-button')!);
			this._widths.set(group, { ...open, folded });
		}
		this._fixedWidth = fixed;
		this._room = room;
		this._windowWidth = window.innerWidth;
		this._arrows.show();
		app.layoutingService.appendLayoutingTask(() => this._arrange());
	}

	private _measureOpen(group: HTMLElement, width: number, known?: Widths): Omit<Widths, 'folded'> {
		const element = group.querySelector<GalleryElement>('.ui-iconview-root');
		const least = element?.getGalleryMinWidth();
		// A gallery may have nothing to show.
		if (!element || !least) return { open: width };
		const given = element.getGalleryWidth();
		const isKnown = known?.gallery?.element === element;
		const most = isKnown ? known.gallery!.most : given;
		return { open: width - given + least, gallery: { element, least, most, given } };
	}

	private _arrange(): void {
		// The window may have been resized since.
		const room = this._room + window.innerWidth - this._windowWidth;
		const groups = this._groups.filter((group) => this._widths.has(group));
		const widths = (group: Element) => this._widths.get(group)!;
		let needed = groups.reduce((sum, group) => sum + widths(group).open, this._fixedWidth);
		for (const group of groups.toReversed()) {
			const { open, folded } = widths(group);
			// The button of a small group may be wider than the group.
			if (needed <= room || folded >= open) group.unfoldGroup!();
			else {
				needed -= open - folded;
				group.foldGroup!();
			}
		}
		let spare = Math.max(0, Math.floor(room - needed));
		for (const group of groups) {
			const { gallery } = widths(group);
			if (!gallery || group.isCollapsed!()) continue;
			const { element, least, most } = gallery;
			// By whole columns, so that most steps of resizing change nothing.
			const given = Math.min(most, least * Math.floor(1 + spare / least));
			spare -= given - least;
			if (given === gallery.given) continue;
			gallery.given = given;
			element.setGalleryWidth(given === most ? null : given);
		}
	}
}

function widthOf(place: Element | Range): number {
	return place.getBoundingClientRect().width;
}

export const overflowWidgets = [
	widget('overflowgroup', OverflowGroup),
	widget('overflowmanager', overflowManager),
];
