/** Says when the document was saved: in the menus, and beside the document's name. Both lead to its older versions. */

import { Params } from '../../app/Params';
import { app } from '../../core/app';
import type { MapEvents } from '../../map/events';
import type { Menubar } from './Menubar';

export const lastSaved = {
	_onInitModificationIndicator(this: Menubar, lastmodtime?: string): void {
		this._initTitlebarLastSaved(lastmodtime);
		const item = document.getElementById('menu-last-mod');
		const link = item?.querySelector('a');
		if (!item || !link || link.firstElementChild) return;
		item.hidden = !lastmodtime;
		if (!lastmodtime) return;
		const text = document.createElement('span');
		this.lastModIndicator = document.createElement('span');
		text.append(this.lastModIndicator);
		link.replaceChildren(text);
		link.classList.toggle('has-versions', Params.revHistoryEnabled);
		this._map!.fire('modificationindicatorinitialized');
	},

	_initTitlebarLastSaved(this: Menubar, lastmodtime?: string): void {
		const element = document.getElementById('document-last-saved');
		if (!element) return;
		element.hidden = !lastmodtime;
		if (!Params.revHistoryEnabled || element.role === 'button') return;
		element.role = 'button';
		element.tabIndex = 0;
		const showVersions = () => app.dispatcher.dispatch('rev-history');
		element.addEventListener('click', showVersions);
		element.addEventListener('keydown', (event) => {
			if (event.key !== 'Enter' && event.key !== ' ') return;
			event.preventDefault();
			showVersions();
		});
	},

	/** While the document is being changed, nothing is said of its last saving. */
	_onUpdateModificationIndicator(this: Menubar, event: MapEvents['updatemodificationindicator']): void {
		if (this.lastModIndicator) this.lastModIndicator.textContent = event.lastSaved ?? '';
		const element = document.getElementById('document-last-saved');
		if (element && event.lastSaved !== undefined) element.textContent = event.lastSaved;
	},
};
