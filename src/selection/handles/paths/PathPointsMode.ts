/** Whether the points of the selected path show, in place of the frame's handles, and whether a press puts in a new one. */

import { app } from '../../../core/app';
import type { SelectionSection } from '../../section/SelectionSection';

export class PathPointsMode {
	private mode: 'hidden' | 'shown' | 'adding' = 'hidden';

	constructor(private readonly section: SelectionSection) {}

	areShown(): boolean {
		return this.mode !== 'hidden';
	}

	isAdding(): boolean {
		return this.mode === 'adding';
	}

	switch(): void {
		this.enter(this.areShown() ? 'hidden' : 'shown');
	}

	startAdding(): void {
		this.enter('adding');
	}

	/** The points stay. True when there was something to stop. */
	stopAdding(): boolean {
		const wasAdding = this.isAdding();
		if (wasAdding) this.enter('shown');
		return wasAdding;
	}

	/** Other objects begin without it. */
	end(): void {
		if (!this.areShown()) return;
		this.mode = 'hidden';
		this.tell();
	}

	private enter(mode: PathPointsMode['mode']): void {
		const { section } = this;
		if (mode !== 'hidden') {
			if (!section.pathGroup) return;
			if (section.tiePointsAreShown()) section.switchTheTiePoints();
		}
		// There are other handles now.
		if (mode === 'hidden' || !this.areShown()) section.travel.leave();
		this.mode = mode;
		this.tell();
		section.refresh();
		section.redraw();
	}

	private tell(): void {
		app.map.uiManager.reportToggleState('showpathpoints', this.areShown());
		app.map.uiManager.reportToggleState('insertpathpoint', this.isAdding());
	}
}
