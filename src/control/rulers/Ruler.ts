/**
 * A ruler beside the pages of a text. It follows the view: `fixOffset` is called after each of its moves, and moves
 * scale and markers by a transform alone, so that the page isn't laid out for it.
 */

import { hasInches, lengthFormat } from '../../app/interface/lengths';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { DocumentView } from '../../map/DocumentView';
import type { RawRectangle } from '../../protocol/rectangles';
import {
	type HorizontalRuler as HorizontalLengths,
	toTwips,
	type VerticalRuler as VerticalLengths,
} from '../../protocol/rulers';
import { part } from '../jsdialog/layout/frames';
import { type PageMargins, textMarginCommands } from '../menus/entries/pageMargins';
import { ValueTooltip } from '../tooltips/ValueTooltip';
import { type Marked, RulerMarker } from './RulerMarker';
import { drawScale } from './scale';
import './rulers.css';

/** The newest that the server has told. All lengths here are hundredths of a millimetre. */
export interface ToldLengths {
	horizontal?: HorizontalLengths;
	vertical?: VerticalLengths;
	tabStops: readonly number[];
}

interface Margins {
	before: number;
	after: number;
}

const INCH = 2540;
/** The server leaves so much for the text. */
export const LEAST_ROOM = INCH;

export abstract class Ruler {
	readonly element = document.createElement('div');
	/** Somebody drags a marker, or holds a key: what the server says has to wait. */
	isMoving = false;
	/** As the markers show it. */
	protected readonly page = { length: 0, before: 0, after: 0 };
	private readonly _markers: RulerMarker[] = [];
	/** All that goes along with the page. */
	private readonly _track = part('div', 'ruler-track', this.element);
	private readonly _scale = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
	/** The line over the pages at the marker that is dragged. */
	private readonly _guide = document.createElement('div');
	private readonly _tooltips = new Map<RulerMarker, ValueTooltip>();
	private readonly _unit = hasInches() ? { length: INCH, parts: 8 } : { length: 1000, parts: 4 };
	private readonly _formatInches = lengthFormat(2);
	/** Where the page begins, and what a hundredth of a millimetre has there, in CSS pixels. */
	private _start = 0;
	private _pixels = 0;

	/** By which markers move. */
	readonly step = this._unit.length / (hasInches() ? 16 : 10);

	constructor(
		protected readonly map: DocumentView,
		protected readonly told: ToldLengths,
		readonly isDownwards: boolean,
		label: string,
	) {
		const { element } = this;
		element.className = `vexa-ruler ${isDownwards ? 'vertical' : 'horizontal'}`;
		element.role = 'group';
		element.ariaLabel = label;
		const container = document.getElementById('document-container')!;
		container[isDownwards ? 'before' : 'prepend'](element);
		this._guide.className = `ruler-guide ${isDownwards ? 'across' : 'down'}`;
		container.append(this._guide);
		this._scale.ariaHidden = 'true';
		this._track.append(this._scale);
		const { signal } = map;
		// The caret may be on another page.
		map.on('caretreported', () => this.fixOffset(), signal);
		signal.addEventListener('abort', () => element.remove());
		const followPermission = () => element.classList.toggle('readonly', !map.isEditMode());
		app.events.on('updatepermission', followPermission, signal);
		followPermission();
	}

	/** Shows what the server has told, and nothing else that markers have shown. */
	abstract readLengths(): void;

	takeNews(): void {
		if (!this.isMoving) this.readLengths();
	}

	_updateParagraphIndentations(): void {
		this.takeNews();
	}

	show(): void {
		this.element.hidden = false;
		this.fixOffset();
	}

	hide(): void {
		this.element.hidden = true;
	}

	/** Goes along with the page that is written on, or that is in the middle of the view. */
	fixOffset(): void {
		if (this.element.hidden) return;
		const { activeLayout } = app.activeDocument;
		const [x, y] = pageInView();
		const corner = new SimplePoint(x, y);
		const inView = this.isDownwards
			? activeLayout.documentToViewY(corner)
			: activeLayout.documentToViewX(corner);
		const start = inView / app.dpiScale;
		const pixels = (toTwips(INCH) * app.twipsToPixels) / INCH / app.dpiScale;
		const isSameScale = pixels === this._pixels;
		if (isSameScale && start === this._start) return;
		this._start = start;
		this._pixels = pixels;
		this.moveTo(this._track, start);
		if (!isSameScale) this.lay();
	}

	/** Draws the scale anew, and puts the markers in their places on it. */
	lay(): void {
		if (!this._pixels) return;
		drawScale(this._scale, this.page, this._pixels, this._unit, this.isDownwards);
		for (const marker of this._markers) marker.lay(this._pixels);
		const dragged = this._markers.find((marker) => marker.isDragged);
		this._guide.hidden = !dragged;
		if (dragged) this.moveTo(this._guide, this._start + dragged.place * this._pixels);
	}

	/** CSS pixels along the ruler. Nothing is laid out for it. */
	moveTo({ style }: HTMLElement, distance: number): void {
		style.transform = this.isDownwards ? `translateY(${distance}px)` : `translateX(${distance}px)`;
	}

	/** `named` gives the margins the names that the server knows them by. */
	protected addMargins(before: string, after: string, named: (page: Margins) => Partial<PageMargins>): void {
		const { page } = this;
		const add = (side: keyof Margins, other: keyof Margins, label: string) =>
			this.addMarker({
				kind: 'margin',
				label,
				value: () => page[side],
				origin: () => (side === 'before' ? 0 : page.length),
				growsBack: () => side === 'after',
				limits: () => [0, page.length - page[other] - LEAST_ROOM],
				set: (value) => {
					page[side] = value;
				},
				send: () => {
					const { horizontal, vertical } = this.told;
					const margins = { ...horizontal, ...vertical, ...named(page) } as PageMargins;
					for (const command of textMarginCommands(margins)) this.map.sendVyxCommand(command);
				},
			});
		add('before', 'after', before);
		add('after', 'before', after);
	}

	protected addMarker(marked: Marked): RulerMarker {
		const marker = new RulerMarker(this, marked);
		this._markers.push(marker);
		this._track.append(marker.element);
		return marker;
	}

	protected removeMarker(marker: RulerMarker): void {
		marker.element.remove();
		this._markers.splice(this._markers.indexOf(marker), 1);
	}

	/** Beside the marker that moves, and beside the others of its kind where there is room. */
	showValues(focused: RulerMarker): void {
		const { left, right, top, bottom } = this.element.getBoundingClientRect();
		const others = this._markers.filter(
			(marker) => marker !== focused && marker.marked.group === focused.marked.group,
		);
		const taken: [from: number, to: number][] = [];
		for (const marker of focused.marked.group ? [focused, ...others] : [focused]) {
			const { label, value } = marker.marked;
			const tooltip = this._tooltips.get(marker) ?? new ValueTooltip();
			this._tooltips.set(marker, tooltip);
			tooltip.render({ value: this.format(value()), focused: marker === focused, label });
			tooltip.show();
			const at = this._start + marker.place * this._pixels;
			const { offsetWidth: width } = tooltip;
			const from = Math.max(0, Math.min(left + at - width / 2, innerWidth - width));
			const isMirrored = document.documentElement.dir === 'rtl';
			if (this.isDownwards) tooltip.setPosition(isMirrored ? left - width - 4 : right + 4, top + at - 10);
			else if (taken.some(([start, end]) => from < end && from + width > start)) tooltip.hide();
			else tooltip.setPosition(from, bottom + 4);
			taken.push([from, from + width]);
		}
	}

	hideValues(): void {
		for (const tooltip of this._tooltips.values()) tooltip.destroy();
		this._tooltips.clear();
	}

	format(length: number): string {
		return this._formatInches(length / INCH);
	}

	/** Which length of the page the pointer is at. */
	placeOf({ clientX, clientY }: PointerEvent): number {
		const { left, top } = this.element.getBoundingClientRect();
		return ((this.isDownwards ? clientY - top : clientX - left) - this._start) / this._pixels;
	}

	/** How far beside the ruler the pointer is, in CSS pixels. */
	distanceTo({ clientY }: PointerEvent): number {
		const { top, bottom } = this.element.getBoundingClientRect();
		return Math.max(top - clientY, clientY - bottom);
	}
}

/** The top left corner of the page with the caret, while that is in sight, or of the one in the middle of the view. */
function pageInView(): [x: number, y: number] {
	const { y1: top, y2: bottom } = app.activeDocument.activeLayout.viewedRectangle;
	const { y1: caret } = app.file.textCursor.rectangle ?? { y1: -1 };
	const place = caret >= top && caret <= bottom ? caret : (top + bottom) / 2;
	const pages: RawRectangle[] = app.file.pennar.pageRectangleList;
	const [x, y] = pages.findLast((page) => page[1] <= place) ?? pages[0] ?? [0, 0];
	return [x, y];
}
