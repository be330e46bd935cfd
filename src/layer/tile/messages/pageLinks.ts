/** Links that lie on a page, not in its text: the engine only says where they are, and the client opens them. */

import { URLPopUpSection } from '../../../canvas/sections/URLPopUpSection';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { PageLink } from '../../../map/handler/stateReactions';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const pageLinks = {
	/** The uppermost one at a place in twips. */
	_pageLinkAt(this: CanvasTileLayer, { x, y }: SimplePoint): PageLink | undefined {
		const links = this._map.stateChangeHandler.getItemValue('.vyx:PageLinks') as PageLink[] | undefined;
		return links?.findLast(({ rectangle }) => rectangle.containsPoint([x, y]));
	},

	/** The mouse has been released at a place. */
	_openPageLink(this: CanvasTileLayer, place: SimplePoint): void {
		const link = this._pageLinkAt(place);
		if (link) URLPopUpSection.showURLPopUP(link.uri, place, undefined, true);
	},
};
