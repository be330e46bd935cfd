/** The ruler beside the page: its upper and lower margin. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { Ruler, type ToldLengths } from './Ruler';

export class VerticalRuler extends Ruler {
	constructor(map: DocumentView, told: ToldLengths) {
		super(map, told, true, _('Vertical ruler'));
		map.on('vrulerupdate', this.takeNews, this, map.signal);
		this.addMargins(_('Top margin'), _('Bottom margin'), ({ before: upper, after: lower }) => ({
			upper,
			lower,
		}));
		// What was told before the ruler was made fires no event again, so it is read from `told`
		// once here.
		this.readLengths();
	}

	/**
	 * Overwrites what a marker has set meanwhile with the lengths last told; before any news all
	 * are 0.
	 */
	override readLengths(): void {
		const { pageHeight = 0, upper = 0, lower = 0 } = this.told.vertical ?? {};
		Object.assign(this.page, { length: pageHeight, before: upper, after: lower });
		this.lay();
	}
}
