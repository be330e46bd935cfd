/** Says in the menus when the document was saved. */

import { Params } from '../../app/Params';
import type { MapEvents } from '../../map/events';
import type { Menubar } from './Menubar';

export const lastSaved = {
	_onInitModificationIndicator(this: Menubar, lastmodtime?: string): void {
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

	/** While the document is being changed, nothing is said of its last saving. */
	_onUpdateModificationIndicator(this: Menubar, event: MapEvents['updatemodificationindicator']): void {
		if (this.lastModIndicator) this.lastModIndicator.textContent = event.lastSaved ?? '';
	},
};
