/** The column beside a slide or page, with the list of them all: its head, and whether it shows; `map.navigator`. */

import { _ } from '../../core/translate';
import type { Navigator } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { bars } from '../../map/view/focusRing';
import { ColumnOpener } from '../docks/ColumnOpener';
import { addDockFrame, regionOf } from '../docks/dockFrame';

/** The level from which on the button would lie over the slide. */
const LARGEST_ZOOM = 12;

export class SlideColumn implements Navigator {
	readonly navigationPanel = document.getElementById('navigation-sidebar')!;
	private readonly opener: ColumnOpener;

	constructor(private readonly map: DocumentView) {
		const { navigationPanel: panel } = this;
		const controls = document.getElementById('presentation-controls-wrapper')!;
		const title = map.getDocType() === 'drawing' ? _('Pages') : _('Slides');
		addDockFrame(map, panel, controls, () => this.closePanel()).textContent = title;
		this.opener = new ColumnOpener(map, title, LARGEST_ZOOM, this);
		bars.push({
			...regionOf(panel, controls),
			focus: () => {
				this.list.focusCurrentSlide();
				return this.list.hasSlideFocus();
			},
			blur: () => {
				this.list.partsFocused = false;
			},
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
		this.show(false);
		this.map.focus();
	}

	private show(on: boolean): void {
		if (on === this.isNavigationPanelVisible()) return;
		this.navigationPanel.classList.toggle('visible', on);
		this.map.uiManager.setDocTypePref('ShowNavigator', on);
		this.map._docLayer.recalculateZoomOnResize();
		this.updateFloatingButtonVisibility();
		if (!on) return;
		this.list._ensureVisiblePreviews();
		this.list._scrollToPart();
	}

	updateFloatingButtonVisibility(): void {
		this.opener.update();
	}
}
