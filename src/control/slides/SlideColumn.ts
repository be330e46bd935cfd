/** The column beside a slide or page, with the list of them all: its head, and whether it shows; `map.navigator`. */

import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { Navigator } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { bars } from '../../map/view/focusRing';
import { ColumnOpener } from '../docks/ColumnOpener';
import { addDockFrame, regionOf } from '../docks/dockFrame';
import { addMovingEdge } from '../docks/movingEdge';
import { PaneExpander } from './PaneExpander';

/** CSS pixels, and what of them the pictures don't get. */
const USUAL_WIDTH = 260;
const SMALLEST_WIDTH = 160;
const LARGEST_WIDTH = 480;
const BESIDE_PICTURES = 92;

/** The level from which on the button would lie over the slide. */
const LARGEST_ZOOM = 12;

/**
 * Whether the column shows is kept only in the panel's `visible` class. Opening and closing both
 * go through show, so the class, the stored preference, the zoom and the floating button change
 * together.
 */
export class SlideColumn implements Navigator {
	readonly navigationPanel = document.getElementById('navigation-sidebar')!;
	private readonly opener: ColumnOpener;
	/**
	 * The width last applied. It starts at the usual one, so setWidth(260) at the start returns
	 * early and writes no inline style.
	 */
	private width = USUAL_WIDTH;

	constructor(private readonly map: DocumentView) {
		const { navigationPanel: panel } = this;
		const controls = document.getElementById('presentation-controls-wrapper')!;
		const title = map.getDocType() === 'drawing' ? _('Pages') : _('Slides');
		const heading = addDockFrame(map, panel, controls, () => this.closePanel());
		heading.textContent = title;
		map.paneExpander = new PaneExpander(map);
		heading.after(map.paneExpander.createToggle());
		// A stored width reaches the list of slides from here, through setWidth, so
		// `_docLayer._preview` must exist before the column is made.
		this.addEdge(controls);
		this.opener = new ColumnOpener(map, title, LARGEST_ZOOM, this);
		bars.push({
			...regionOf(panel, controls),
			focus: () => {
				this.list.focusCurrentSlide();
				return this.list.hasSlideFocus();
			},
			blur: () => this.list._leaveKeyboard(),
		});
		this.updateFloatingButtonVisibility();
	}

	private get list() {
		return this.map._docLayer._preview!;
	}

	isNavigationPanelVisible(): boolean {
		return this.navigationPanel.classList.contains('visible');
	}

	requestShow(): void {
		this.show(true);
	}

	/** People go on in the document. */
	closePanel(): void {
		if (!this.isNavigationPanelVisible()) return;
		// Told first, while the panel still counts as visible.
		this.map.paneExpander!.onPanelClosing(this.navigationPanel.id);
		this.show(false);
		this.map.focus();
	}

	private show(on: boolean): void {
		// Without a change, neither the preference is written nor the zoom calculated again.
		if (on === this.isNavigationPanelVisible()) return;
		this.navigationPanel.classList.toggle('visible', on);
		this.map.uiManager.setDocTypePref('ShowNavigator', on);
		this.map._docLayer.recalculateZoomOnResize();
		this.updateFloatingButtonVisibility();
		if (!on) return;
		this.list._ensureVisiblePreviews();
		this.list._scrollToPart();
	}

	// --- How wide it is, which sizes the pictures

	private addEdge(controls: HTMLElement): void {
		const edge = DomUtil.create('div', 'column-edge', controls);
		// An unset preference gives Number('') = 0, and unreadable text NaN; both fall back to the
		// usual width.
		this.setWidth(Number(this.map.uiManager.getDocTypePref('SlideColumnWidth', '')) || USUAL_WIDTH);
		addMovingEdge(edge, {
			label: _('Width of the list'),
			moves: 'across',
			isBefore: true,
			size: () => this.width,
			setSize: (width) => this.setWidth(width),
			// Moving the edge only applies widths; the preference is written by this separate
			// call, with the limited and rounded value.
			store: () => this.map.uiManager.setDocTypePref('SlideColumnWidth', this.width),
		});
	}

	private setWidth(wanted: number): void {
		// Kept within 160 to 480: a wanted 500 becomes 480, and 259.6 becomes 260.
		const width = Math.round(Math.max(SMALLEST_WIDTH, Math.min(wanted, LARGEST_WIDTH)));
		if (width === this.width) return;
		this.width = width;
		const { style } = document.documentElement;
		this.navigationPanel.style.width = `${width}px`;
		// Both sides get the same limit, so tall pages fit as well as wide ones: a column of 300
		// leaves 208 pixels. Set on the root element, the properties are inherited everywhere.
		for (const side of ['width', 'height']) {
			style.setProperty(`--preview-img-max-${side}`, `${width - BESIDE_PICTURES}px`);
		}
		// Comes last, as the new limits have to be in place when the pictures are sized again.
		this.list._resizePreviews();
	}

	updateFloatingButtonVisibility(): void {
		this.opener.update();
	}
}
