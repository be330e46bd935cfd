/** The sections that slides are sorted into, which the list of slides shows. */

import { app } from '../../../core/app';
import type { SlidraTileLayer } from './SlidraTileLayer';
import { startsOf } from './slideMoves';

type Sections = NonNullable<typeof app.slidra.sections>;

export const slideSections = {
	_takeSections(this: SlidraTileLayer, sections: Sections): void {
		if (!this._movedSections.isOld(startsOf(sections))) this._showSections(sections);
	},

	_showSections(this: SlidraTileLayer, sections: Sections): void {
		app.slidra.sections = sections;
		this._map.fire('updatesections', { sections });
	},

	/** After each change of the sections the engine tells them all, as the state of a command. */
	_onSlideSections(this: SlidraTileLayer, state: unknown): void {
		this._takeSections(Array.isArray(state) ? state : []);
	},
};
