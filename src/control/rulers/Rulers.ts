/**
 * The rulers of a text, shown and hidden together. They are loaded when people first want them; what the server tells
 * of the page until then is kept here.
 */

import { loadPart } from '../../app/loadPart';
import { RulerSpacerSection } from '../../canvas/sections/pages/spacers';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { ToldLengths } from './Ruler';

export class Rulers {
	isVisible = false;
	private readonly _told: ToldLengths = { tabStops: [] };
	private _spacer?: RulerSpacerSection;

	constructor(private readonly _map: DocumentView) {
		const { signal } = _map;
		const keep = (news: Partial<ToldLengths>) => Object.assign(this._told, news);
		_map.on('rulerupdate', (horizontal) => keep({ horizontal }), signal);
		_map.on('vrulerupdate', (vertical) => keep({ vertical }), signal);
		_map.on('tabstoplistupdate', ({ tabStops }) => keep({ tabStops }), signal);
	}

	async show(): Promise<void> {
		this.isVisible = true;
		// The page is fitted to what is left beside them, at the start too.
		this._makeRoom();
		if (!app.UI.horizontalRuler) {
			const { makeRulers } = await loadPart(() => import('./makeRulers'));
			if (!app.UI.horizontalRuler) makeRulers(this._map, this._told);
		}
		// Hidden again meanwhile, perhaps.
		this._apply();
	}

	hide(): void {
		this.isVisible = false;
		this._apply();
	}

	private _makeRoom(): void {
		const container = document.getElementById('document-container');
		if (!container || container.classList.contains('hasruler') === this.isVisible) return;
		const layer = this._map._docLayer;
		// At the start it has yet to join the view, and fits the page only then.
		if (layer?._map) layer.recalculateZoomOnResize();
		container.classList.toggle('hasruler', this.isVisible);
	}

	private _apply(): void {
		const { isVisible } = this;
		this._makeRoom();
		if (isVisible && !this._spacer) {
			this._spacer = new RulerSpacerSection();
			app.sectionContainer.addSection(this._spacer);
		} else if (!isVisible && this._spacer) {
			app.sectionContainer.removeSection(this._spacer.name);
			this._spacer = undefined;
		}
		for (const ruler of [app.UI.horizontalRuler, app.UI.verticalRuler]) {
			if (isVisible) ruler?.show();
			else ruler?.hide();
		}
	}
}
