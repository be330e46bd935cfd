/** Presses on the objects of a page. What they mean depends on where the selection stands. */

import { RenderManager } from '../app/tiles/RenderManager';
import type { LocalDrag, PressTaker } from '../canvas/sections/pointer/presses';
import { app } from '../core/app';
import type { SimplePoint } from '../geometry/SimplePoint';
import { VYXModifier } from '../protocol/modifiers';
import { MovingInSpaceInteraction } from './drags/inSpace';
import { MovingInteraction } from './drags/moving';
import type { Held, SelectionInteraction } from './drags/SelectionInteraction';
import { canBeMoved } from './handles/permissions';
import { Interaction } from './Interaction';
import { changeOutbox } from './keys/ChangeOutbox';
import { boxOfAll } from './objects/boxes';
import { objectHitAt, objectIdAt, objectIdsAt, pointerAt } from './objects/hits';
import { standingFor, theOnesThatDraw } from './objects/nesting';
import type { SelectionSection } from './section/SelectionSection';
import { selection } from './selection';

/** While somebody writes, presses go to the text, or end it: that is the server's. */
const isWriting = () => selection.textIsBeingEdited();

function leaveToTheServer(): false {
	selection.noteAPressThere();
	return false;
}

/** Until the server has opened a text, it is one of what is selected; or the slide's own, with nothing selected. */
function isInTheText(hit: number): boolean {
	const written = selection.objectUnderTextEdit();
	const { selectedObjectIDs: selected } = selection;
	if (written !== undefined) return written === hit;
	return !selected.length || theOnesThatDraw(selected).includes(hit);
}

/** Inputs of a click that the server gets: the button goes down and comes up. */
const BOTH = 2;

/**
 * The server may open a text there. Beside the objects of a sheet are its cells, which have the keys at once: the next press
 * may be on an object again, before there is an answer.
 */
function passOn(hit: number | undefined): void {
	const isOnACell = hit === undefined && selection.isOnASheet() && RenderManager.drawsFromObjects();
	if (!isOnACell) selection.textBegins(BOTH);
	else if (selection.hasActiveSelection()) {
		selection.selectObjects([]);
		selection.updateSelectionSection();
	}
}

/** Whatever lies over a selected object, the mouse takes hold of that; and in its empty parts, where nothing else lies. */
export function isOnTheSelection({ x, y }: SimplePoint, hit: number | undefined): boolean {
	const drawn = theOnesThatDraw(standingFor(selection.selectedObjectIDs));
	if (drawn.some((id) => objectHitAt(id, x, y))) return true;
	const box = hit === undefined ? boxOfAll(drawn) : undefined;
	return box !== undefined && x >= box.minX && x <= box.maxX && y >= box.minY && y <= box.maxY;
}

export function heldNow(): Held {
	const { keysHeld } = app.activeDocument.mouseControl;
	const holds = (modifier: number) => (keysHeld & modifier) !== 0;
	return {
		shiftKey: holds(VYXModifier.SHIFT),
		ctrlKey: holds(VYXModifier.CTRL),
		altKey: holds(VYXModifier.ALT),
		metaKey: holds(VYXModifier.CTRLMAC),
	};
}

/** The mouse carries what is selected. */
class Carrying implements LocalDrag {
	readonly scrolls = true;
	private running?: { interaction: SelectionInteraction; section: SelectionSection };

	constructor(private readonly at: SimplePoint) {}

	moveTo(place: SimplePoint): LocalDrag {
		const { selectionSection: section, selectedObjectIDs: ids } = selection;
		// The server would carry it all the same.
		if (!section || (!this.running && (section.showsPoints() || !canBeMoved(ids)))) return this;
		if (changeOutbox.undoOnItsWay()) {
			// Nobody knows where the objects stand.
			section.showTheHoldBack();
			return this;
		}
		if (!this.running) {
			const interaction = MovingInSpaceInteraction.begin(ids, this.at) ?? new MovingInteraction(ids, this.at);
			this.running = { interaction, section };
			section.beginInteraction(this.running.interaction);
		}
		this.running.interaction.move(place, heldNow());
		section.showInteraction();
		return this;
	}

	end(place?: SimplePoint): void {
		if (!this.running) return;
		const { interaction, section } = this.running;
		// Somebody may have deleted what was carried.
		const isThere = selection.selectionSection === section;
		if (place && isThere && !changeOutbox.undoOnItsWay()) interaction.finish(place, heldNow());
		if (isThere) section.endTheInteraction();
	}
}

export const objectPresses: PressTaker = {
	click({ place: { x, y }, modifier }) {
		if (isWriting()) return leaveToTheServer();
		selection.pressedAt = { x, y };
		const hit = objectIdAt(x, y);
		const isTaken = Interaction.context().press(hit, modifier);
		if (isTaken) selection.updateSelectionSection();
		else passOn(hit);
		return isTaken;
	},

	altClick({ place: { x, y }, modifier }) {
		if (isWriting()) return leaveToTheServer();
		selection.pressedAt = { x, y };
		const backwards = Boolean(modifier & VYXModifier.SHIFT);
		const isTaken = Interaction.context().altPress(objectIdsAt(x, y), backwards);
		if (isTaken) selection.updateSelectionSection();
		return isTaken;
	},

	clicks({ place: { x, y } }, count) {
		if (isWriting()) return leaveToTheServer();
		// A third press right behind comes here with the two before.
		const hit = objectIdAt(x, y);
		const isTaken = count === 2 && Interaction.context().doublePress(hit);
		if (isTaken) selection.updateSelectionSection();
		else passOn(hit);
		return isTaken;
	},

	carry({ place }, modifier) {
		const hit = objectIdAt(place.x, place.y);
		if (!isWriting() && isOnTheSelection(place, hit)) return new Carrying(place);
		if (hit === undefined) return undefined;
		// In the text that is written in, the mouse selects letters.
		if (isWriting() && isInTheText(hit)) return undefined;
		const taken = Interaction.context().takesHoldFor(hit, modifier);
		if (taken === undefined) return undefined;
		if (!selection.selectedObjectIDs.includes(taken)) {
			selection.selectObjects([taken]);
			selection.updateSelectionSection();
		}
		return new Carrying(place);
	},

	menu: ({ place }) => selection.selectionSection?.opensAMenuAt(place) ?? false,

	carryByFinger: ({ place }) =>
		!isWriting() && selection.hasActiveSelection() && isOnTheSelection(place, objectIdAt(place.x, place.y))
			? new Carrying(place)
			: undefined,

	pointer({ place: { x, y } }) {
		// What is carried isn't where the page has it.
		if (selection.selectionSection?.isDragged()) return 'move';
		const pointer = pointerAt(x, y);
		// Beside the objects of a sheet are its cells.
		return selection.isOnASheet() && pointer === 'default' ? undefined : pointer;
	},
};
