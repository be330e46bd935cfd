/**
 * The column beside a text that leads through it; `map.navigator`. It has the headings and, while people search, what
 * the search has found. The field is there before the engine answers, so that no letter goes into the document.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { Navigator } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { bars } from '../../map/view/focusRing';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import { ColumnOpener, createIconButton } from './ColumnOpener';
import { addDockFrame, regionOf } from './dockFrame';
import { ListPane } from './ListPane';
import './navigator.css';

/** The level up to which there is room for the button that opens the column. */
const LARGEST_ZOOM = 14;

export class NavigatorPanel implements Navigator {
	readonly navigationPanel = document.getElementById('navigation-sidebar')!;
	private readonly opener: ColumnOpener;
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
		this.opener = new ColumnOpener(map, _('Navigator'), LARGEST_ZOOM, this);
		this.opener.update();
		map.on('focussearch', this.focusSearch, this, map.signal);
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
			const button = createIconButton(this.map, icon, label, () => this.step(id));
			button.className = 'navigator-step';
			search.append(button);
		}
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

	updateFloatingButtonVisibility(): void {
		this.opener.update();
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
