/** Selected objects that are deleted, here or by others, and what is selected then. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { deleteObjects } from '../../protocol/objects/changes';
import type { GraphicSelection } from '../GraphicSelection';
import { Interaction } from '../Interaction';
import { changeOutbox } from '../keys/ChangeOutbox';
import { theOnesAChangeTouches } from '../objects/nesting';
import { currentPart, objectOf } from '../objects/page';
import { placeOf } from '../objects/places';

/** Milliseconds. Each delete is answered: this is for when the answer never comes. */
const LONGEST_WAIT = 30_000;

export const deleting = {
	/** True when the key is used up. */
	deleteTheObjectsHere(this: GraphicSelection): boolean {
		const { selectedObjectIDs: ids } = this;
		const data = currentPart();
		const { kind } = placeOf(ids);
		if (!ids.length || !data || !RenderManager.drawsFromObjects() || !app.map.isEditMode()) return false;
		if (kind !== 'page' && kind !== 'group') return false;
		const touched = theOnesAChangeTouches(ids);
		// The server empties a placeholder, and hides what is the master's.
		if (touched.some((id) => objectOf(id)?.placeholder || objectOf(id)?.masterContent)) return false;
		if (RenderManager.drawsSlidesFromVectors()) {
			changeOutbox.send(deleteObjects.write({ ids: [...ids] }), ids);
			changeOutbox.sendEverythingAhead();
		} else app.map.sendVyxCommand('.vyx:Delete');
		RenderManager.deleteLocally(data.partId, touched, LONGEST_WAIT);
		return true;
	},

	/** Called once. */
	followTheDeletes(this: GraphicSelection): void {
		app.map.on('commandresult', ({ commandName, success }) => {
			if (commandName === '.vyx:Delete' && success === false) RenderManager.deleteRefused();
		});
	},

	/** What was selected may be gone, by whatever hand: something near it is selected then. */
	followDeletions(this: GraphicSelection, isToldByTheServer = false): void {
		const { stoodAt } = this;
		const data = currentPart();
		// A page that isn't held tells nothing, nor does another one.
		if (!stoodAt || !data || !RenderManager.drawsFromObjects()) return;
		if (data.partId !== stoodAt.page) {
			if (!this.selectedObjectIDs.length) this.stoodAt = undefined;
			return;
		}
		const { selected, seen, held, groupsAbove, place } = stoodAt;
		if (seen.every((id) => data.objects.has(id))) {
			const haveAllCome = selected.every((id) => data.objects.has(id));
			if (seen.length < selected.length) {
				if (haveAllCome) this.rememberWhereItStands(selected);
			} else if (!this.selectedObjectIDs.length) this.stoodAt = undefined;
			return;
		}
		if (held.some((id) => data.objects.has(id)) && !selected.some((id) => data.objects.has(id))) {
			// It was taken apart, and the server is about to tell what it has selected of it.
			this.stoodAt = undefined;
			return;
		}
		const wanted = Interaction.contextAt(place).whatIsLeft(selected, groupsAbove);
		if (isToldByTheServer && !wanted.length) {
			// It has nothing of them selected any more, and maybe something else by now.
			this.stoodAt = undefined;
			this.selectionChanged([]);
			this.updateSelectionSection();
		} else if (!this.sameObjects(wanted, this.selectedObjectIDs)) this.selectAndShow(wanted);
		else if (wanted.length) this.rememberWhereItStands(wanted);
		else this.stoodAt = undefined;
	},

	/**
	 * The selection goes along to the object in whose text this view writes. The server isn't told: that would end the
	 * writing. Where nothing is selected it has said so itself: the text of a slide is written in like that.
	 */
	followTheTextEdit(this: GraphicSelection, answered = 0): void {
		const isAnswered = answered >= this.lastForTheTextLeft;
		if (isAnswered && !this.textsOpenOnThePage().includes(this.textLeft!)) {
			// That its caret is gone is told a moment later.
			if (this.isCaretOfTheTextLeft()) app.map._docLayer._onCursorVisibleMsg(false);
			this.textLeft = undefined;
		}
		const edited = this.objectUnderTextEdit();
		if (edited !== undefined && edited !== this.lastEdited) Interaction.textHasBegun();
		this.lastEdited = edited;
		const { selectedObjectIDs: ids } = this;
		if (edited === undefined || !ids.length || ids.includes(edited) || !objectOf(edited)) return;
		this.selectedObjectIDs = [edited];
		this.announceSelection();
		this.rememberWhereItStands([edited]);
		this.updateSelectionSection();
		this.tellTheStates();
	},
};
