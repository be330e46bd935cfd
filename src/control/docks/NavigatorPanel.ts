/**
 * The column beside a text that leads through it; `map.navigator`. It has the headings and, while people search, what
 * the search has found. The field is there before the engine answers, so that no letter goes into the document.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { Navigator } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { bars } from '../../map/view/focusRing';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import { Tooltip } from '../tooltips/Tooltip';
import { addDockFrame, regionOf } from './dockFrame';
import { ListPane } from './ListPane';
import './navigator.css';

/** The level up to which the button shows over the document. */
const LARGEST_ZOOM = 14;

export class NavigatorPanel implements Navigator {
	readonly navigationPanel = document.getElementById('navigation-sidebar')!;
	/** Opens the column, from over the document. */
	readonly floatingNavIcon: HTMLElement;
	private readonly search = document.createElement('search');
	private readonly field = DomUtil.createWithId('input', 'navigator-search', this.search);
	private readonly headings: ListPane;
	private readonly results: ListPane;
	/** People have asked for the field, and not closed it. */
	private isSearching = false;

	constructor(private readonly map: DocumentView) {
		const { navigationPanel: panel, search } = this;
		panel.prepend(search);
		addDockFrame(map, panel, search, () => this.closePanel()).textContent = _('Navigator');
		this.addSearch();
		this.headings = new ListPane(map, 'navigator', () => this.followHeadings());
		// What was typed before it was there, or before a drop of the line, is new to the engine.
		this.results = new ListPane(map, 'quickfind', () => this.field.value && this.find());
		this.floatingNavIcon = this.createButton('navigator', _('Navigator'), () => this.requestShow());
		this.floatingNavIcon.id = 'navigator-floating-icon';
		document.getElementById('document-and-notes')!.append(this.floatingNavIcon);
		this.updateFloatingButtonVisibility();
		map.on('focussearch', this.focusSearch, this, map.signal);
		map.on('zoomend', this.updateFloatingButtonVisibility, this, map.signal);
		bars.push(regionOf(panel, search));
		for (const { type } of [this.headings, this.results]) MessageRouter.flushPending(type);
	}

	// --- The field

	private addSearch(): void {
		const { field, search } = this;
		field.type = 'search';
		field.className = 'ui-edit-input';
		field.placeholder = _('Search');
		field.ariaLabel = _('Search in the document');
		field.autocomplete = 'off';
		field.spellcheck = false;
		field.addEventListener('focus', () => {
			this.isSearching = true;
		});
		field.addEventListener('input', () => this.find());
		field.addEventListener('keydown', (event) => this.onKey(event));
		for (const [id, icon, label] of [
			['backsearch', 'searchprev', _('Previous')],
			['search', 'searchnext', _('Next')],
		]) {
			const button = this.createButton(icon, label, () => this.step(id));
			button.className = 'navigator-step';
			search.append(button);
		}
	}

	private createButton(icon: string, label: string, press: () => void): HTMLButtonElement {
		const button = document.createElement('button');
		button.type = 'button';
		button.ariaLabel = button.dataset.vexatip = label;
		const image = DomUtil.create('img', '', button);
		image.alt = '';
		QFUtil.setImage(image, `lc_${icon}.svg`, this.map);
		Tooltip.attachEventListener(button, this.map);
		button.addEventListener('mousedown', (event) => event.preventDefault());
		button.addEventListener('click', press);
		return button;
	}

	private focusSearch(): void {
		this.isSearching = true;
		this.refresh();
		this.field.focus();
		this.field.select();
	}

	private find(): void {
		this.results.tell('edit', 'change', 'searchterm', this.field.value);
		this.refresh();
	}

	private step(id: string): void {
		if (this.field.value) this.results.tell('pushbutton', 'click', id);
	}

	private onKey(event: KeyboardEvent): void {
		const { key, shiftKey, isComposing } = event;
		if (isComposing) return;
		if (key === 'Enter') this.step(shiftKey ? 'backsearch' : 'search');
		else if (key === 'Escape') this.endSearch();
		else return;
		event.preventDefault();
	}

	/** People write on where the search has led them. */
	private endSearch(): void {
		this.map.focus();
		this.isSearching = false;
		if (this.field.value) {
			this.field.value = '';
			this.find();
		}
		this.refresh();
	}

	// --- What shows

	private followHeadings(): void {
		const { headings, map } = this;
		if (app.showNavigator !== headings.isOpen) {
			app.showNavigator = headings.isOpen;
			map.uiManager.setDocTypePref('ShowNavigator', headings.isOpen);
		}
		this.refresh();
	}

	private refresh(): void {
		const { navigationPanel: panel, field, headings, results, map } = this;
		const isShown = this.isNavigationPanelVisible();
		if (isShown !== panel.classList.contains('visible')) map._docLayer.recalculateZoomOnResize();
		panel.classList.toggle('visible', isShown);
		headings.show(headings.isOpen && !field.value);
		results.show(results.isOpen && field.value !== '');
		this.updateFloatingButtonVisibility();
	}

	/** On a large page it would lie over the text. */
	updateFloatingButtonVisibility(): void {
		const hasRoom = this.map.getZoom() <= LARGEST_ZOOM;
		this.floatingNavIcon.classList.toggle('visible', hasRoom && !this.isNavigationPanelVisible());
	}

	isNavigationPanelVisible(): boolean {
		return this.headings.isOpen || this.isSearching;
	}

	requestShow(): void {
		this.map.sendVyxCommand('.vyx:Navigator?Navigator:bool=true');
	}

	closePanel(): void {
		if (this.headings.isOpen) this.map.sendVyxCommand('.vyx:Navigator?Navigator:bool=false');
		this.headings.isOpen = false;
		this.followHeadings();
		this.endSearch();
	}
}
