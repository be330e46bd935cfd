/** The sections that slides are sorted into, which the list of slides shows. */

import { soundEntries } from '../../../app/connection/soundEntries';
import { app } from '../../../core/app';
import type { SlideSection } from '../../../protocol/parts';
import type { SlidraTileLayer } from './SlidraTileLayer';
import { startsOf } from './slideMoves';

export const slideSections = {
	/** After each change of the sections the engine tells them all, also as the state of a command. */
	_takeSections(this: SlidraTileLayer, list: unknown): void {
		const sections = soundEntries<SlideSection>(
			'section',
			list,
			({ startIndex = -1, slideCount = -1 }) => startIndex >= 0 && slideCount >= 0,
		);
		if (!this._movedSections.isOld(startsOf(sections))) this._showSections(sections);
	},

	_showSections(this: SlidraTileLayer, sections: SlideSection[]): void {
		app.slidra.sections = sections;
		this._map.fire('updatesections', { sections });
	},
};
