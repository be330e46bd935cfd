/** The sections that slides are sorted into, which the list of slides shows. */

import { app } from '../../../core/app';
import type { CommandState } from '../../../protocol/commands';
import type { SlidraTileLayer } from './SlidraTileLayer';

type Sections = NonNullable<typeof app.slidra.sections>;

export const slideSections = {
	_takeSections(this: SlidraTileLayer, sections: Sections): void {
		app.slidra.sections = sections;
		this._map.fire('updatesections', { sections });
	},

	/** After each change of the sections the engine tells them all, as the state of a command. */
	_onSlideSectionsCommandState(this: SlidraTileLayer, { commandName, state }: CommandState): void {
		if (commandName !== '.vyx:SlideSections') return;
		let sections = state;
		try {
			if (typeof state === 'string') sections = JSON.parse(state);
		} catch (error) {
			app.console.warn(`Failed to parse .vyx:SlideSections state: ${error}`);
		}
		this._takeSections(Array.isArray(sections) ? sections : []);
	},
};
