/**
 * Selecting objects by their ids. The page shows that at once. The server answers each selection with a report; by then
 * newer ones may have been asked for, so reports of older ones are left aside.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import { app } from '../../core/app';
import { selectObjects } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';
import { HeldSteps } from '../handles/HeldSteps';
import { Interaction } from '../Interaction';
import { changeOutbox } from '../keys/ChangeOutbox';
import { theOnesThatDraw } from '../objects/nesting';
import { currentPart, objectOf } from '../objects/page';
import { forgetTheChanges, takeUpTheAnswers } from '../objects/pendingChanges';
import { groupsAbove, placeOf } from '../objects/places';

/** Whoever asks for more without an answer loses count of the oldest. */
const MOST_ASKED = 16;
/** Stands among what was asked for, where the server chooses what a press selects. */
const WHATEVER_WAS_PRESSED: readonly number[] = [Number.NaN];

export const selecting = {
	/** Exactly these, and nothing else. `updateSelectionSection` shows it. */
	selectObjects(this: GraphicSelection, ids: readonly number[]): void {
		this._takeSelection(ids);
		app.socket.sendMessage(selectObjects.write({ ids: [...ids] }));
		this.tellTheStates();
	},

	/** The command that has just left makes the server select these. */
	selectedByCommand(this: GraphicSelection, ids: readonly number[]): void {
		// A report that is still on its way is about what was selected before.
		this.noteTheAsk(this.selectedObjectIDs);
		this._takeSelection(ids);
		this.tellTheStates();
		this.updateSelectionSection();
	},

	_takeSelection(this: GraphicSelection, ids: readonly number[]): void {
		// That ends the writing, also in a text that the server is only about to open.
		const opening = this.textBeginsWith === undefined ? undefined : this.selectedObjectIDs[0];
		this.textLeft = this.objectUnderTextEdit() ?? opening ?? this.textLeft;
		this.textBeginsWith = undefined;
		this.lastForTheTextLeft = app.file.inputSequence;
		if (app.file.textCursor.visible) app.map._docLayer._onCursorVisibleMsg(false);
		this.selectedObjectIDs = [...ids];
		this.announceSelection();
		if (ids.length) this.rememberWhereItStands(ids);
		else this.stoodAt = undefined;
		if (RenderManager.drawsFromObjects()) this.noteTheAsk(ids);
	},

	/** For selections that come from keys and commands: a press is where the view is already. */
	selectAndShow(this: GraphicSelection, ids: readonly number[]): void {
		this.selectObjects(ids);
		this.updateSelectionSection();
		this.showTheObjects(ids);
	},

	announceSelection(this: GraphicSelection): void {
		if (this.sameObjects(this.selectedObjectIDs, this.announcedObjectIDs)) return;
		this.announcedObjectIDs = this.selectedObjectIDs;
		// It was meant for the picture that was selected then.
		if (this.cropping) this.toggleCropping();
		app.events.fire('graphicselectionchanged', { objectIds: [...this.selectedObjectIDs] });
	},

	sameObjects(one: readonly number[], other: readonly number[]): boolean {
		return one.length === other.length && one.every((id, at) => id === other[at]);
	},

	noteTheAsk(this: GraphicSelection, ids: readonly number[]): void {
		const last = this.askedFor.at(-1);
		if (last && this.sameObjects(last, ids)) return;
		this.askedFor = [...this.askedFor, [...ids]].slice(-MOST_ASKED);
	},

	/** The server gets a press, and may select something else for it. */
	noteAPressThere(this: GraphicSelection): void {
		if (this.askedFor.at(-1) !== WHATEVER_WAS_PRESSED)
			this.askedFor = [...this.askedFor, WHATEVER_WAS_PRESSED].slice(-MOST_ASKED);
	},

	/** Whether the report is about a selection that a newer one has replaced. */
	outdatedReport(this: GraphicSelection, ids: readonly number[]): boolean {
		if (!RenderManager.drawsFromObjects()) return false;
		const { askedFor } = this;
		const asked = askedFor.findIndex((each) => this.sameObjects(each, ids));
		const at = asked < 0 ? askedFor.indexOf(WHATEVER_WAS_PRESSED) : asked;
		// The first one stays: each change of its objects brings its report again. Where a command has made, grouped or deleted
		// something, that takes its place. Whatever was asked for since has a report of its own.
		this.askedFor = at < 0 ? [[...ids], ...askedFor.slice(1)] : askedFor.slice(at);
		return this.askedFor.slice(1).some((newer) => newer !== WHATEVER_WAS_PRESSED);
	},

	/** Takes up what a report names. True where other objects were selected before. */
	selectionChanged(this: GraphicSelection, ids: readonly number[]): boolean {
		const hasChanged = !this.sameObjects(ids, this.selectedObjectIDs);
		if (hasChanged) this.selectionSection?.travel?.leave();
		this.selectedObjectIDs = [...ids];
		this.announceSelection();
		this.rememberWhereItStands(ids);
		this.tellTheStates();
		const holdsAsItIs = this.nextReportAsItIs !== undefined && this.sameObjects(ids, this.nextReportAsItIs);
		if (holdsAsItIs) this.nextReportAsItIs = undefined;
		else if (RenderManager.drawsFromObjects()) {
			const entered = Interaction.context().enteredBy(ids);
			if (!this.sameObjects(entered, ids)) this.selectObjects(entered);
		}
		return hasChanged;
	},

	/** For something that the client would never select itself, but has named to the server for a command. */
	takeTheNextReportAsItIs(this: GraphicSelection, ids: readonly number[]): void {
		this.nextReportAsItIs = ids;
	},

	rememberWhereItStands(this: GraphicSelection, ids: readonly number[]): void {
		if (!ids.length || !RenderManager.drawsFromObjects()) return;
		this.stoodAt = {
			selected: [...ids],
			seen: ids.filter((id) => objectOf(id)),
			held: theOnesThatDraw(ids).filter((id) => !ids.includes(id)),
			groupsAbove: groupsAbove(ids),
			place: placeOf(ids),
			page: currentPart()?.partId,
		};
	},

	/** The server was asked to enter the selected group. */
	takeTheFirstOfTheGroup(this: GraphicSelection): void {
		if (RenderManager.drawsFromObjects()) Interaction.context().groupEntered();
	},

	/** Called once. */
	followTheObjects(this: GraphicSelection): void {
		vectorChanges.add((answered, inputSequence) => {
			takeUpTheAnswers(answered, inputSequence);
			HeldSteps.answered(inputSequence ?? 0);
			this.followDeletions(Boolean(answered?.length));
			this.followTheTextEdit(inputSequence);
			this.refreshLocalHandles();
		});
		// The cells of a sheet are whole pixels at each zoom, and its objects have other places with them.
		app.map.on('zoomend', () => this.isOnASheet() && this.refreshLocalHandles());
	},

	/** A new session has nothing selected, and knows nothing of what was asked. */
	selectAgain(this: GraphicSelection): void {
		this.askedFor = [];
		this.textBeginsWith = undefined;
		this.passedOn = undefined;
		forgetTheChanges();
		HeldSteps.forget();
		changeOutbox.forget();
		if (RenderManager.drawsFromObjects() && this.selectedObjectIDs.length)
			this.selectObjects(this.selectedObjectIDs);
	},
};
