/** What draws the selection, where the page is drawn from its objects: one section, for one object or for several. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { GraphicSelection } from '../GraphicSelection';
import { changeOutbox } from '../keys/ChangeOutbox';
import { standingFor, theOnesThatDraw } from '../objects/nesting';
import { placeOf } from '../objects/places';
import { MultiSelectionSection } from '../section/MultiSelectionSection';
import { ObjectSelectionSection } from '../section/ObjectSelectionSection';

export const selectionSections = {
	updateSelectionSection(this: GraphicSelection): void {
		this.makeSelectionSection();
		this.updateGroupButtons();
		app.sectionContainer.requestReDraw();
	},

	makeSelectionSection(this: GraphicSelection): void {
		const wanted = this._sectionWanted();
		const { selectionSection: before, selectedObjectIDs: ids } = this;
		if (before && before.name !== wanted) {
			app.sectionContainer.removeSection(before.name);
			this.selectionSection = undefined;
			RenderManager.drawnElsewhere([]);
			this.dropThePlayer();
		}
		if (!wanted) return;
		if (!this.selectionSection) {
			this.selectionSection =
				ids.length > 1 ? new MultiSelectionSection(ids) : new ObjectSelectionSection(ids[0]);
			// Only there does it have its place, which its handles go by.
			app.sectionContainer.addSection(this.selectionSection);
		} else this.selectionSection.setObjects(ids);
		this.selectionSection.refresh();
	},

	/** An open object shows no handles, but a part selected in it does. */
	_sectionWanted(this: GraphicSelection): string | undefined {
		const { selectedObjectIDs: ids } = this;
		const place = placeOf(ids);
		const isOpen = place.kind === 'inPlace' && (ids.length > 1 || ids[0] === place.object);
		if (!RenderManager.drawsFromObjects() || !ids.length || isOpen) return undefined;
		return ids.length > 1 ? MultiSelectionSection.sectionName : ObjectSelectionSection.nameFor(ids[0]);
	},

	/** The objects have changed; reports of a selection come ahead of that. */
	refreshLocalHandles(this: GraphicSelection): void {
		this.selectionSection?.refresh();
		this.updateGroupButtons();
		this.followThePlayer();
		this.tellTheStates();
	},

	/** The server has changed these in a way that wasn't foreseen here. What an undo has moved is brought into sight. */
	unpredictedAnswer(this: GraphicSelection, objectIds: readonly number[]): void {
		const { selectionSection: section, selectedObjectIDs: ids } = this;
		if (!section || section.isDragged() || !changeOutbox.undoOnItsWay()) return;
		const selected = new Set(theOnesThatDraw(standingFor(ids)));
		if (objectIds.some((id) => selected.has(id))) this.showTheObjects(ids);
	},
};
