/**
 * The buttons beside the bands of groups and diagrams: they open, enter, leave them or take them apart. Where the band's
 * object is selected itself they are for that object; else they stand for the commands of the menus.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { vyx } from '../../protocol/input';
import { selectObjects } from '../../protocol/objects/selection';
import { ObjectKind } from '../../protocol/vectors/pages';
import type { GraphicSelection } from '../GraphicSelection';
import { HandleLook } from '../handles/HandleLook';
import { Interaction } from '../Interaction';
import { heldBy, MOST_LEVELS, objectOf } from '../objects/page';
import { placeOf } from '../objects/places';
import { type GroupButtonRole, GroupButtonSection } from '../section/GroupButtonSection';

/**
 * Looked up twice by role: `pressTheGroupButton` sends the command, and `groupButtonIsOn` asks for
 * its state.
 */
const commands: Record<GroupButtonRole, string> = {
	diagram: '.vyx:EditDiagram',
	enter: '.vyx:EnterGroup',
	leave: '.vyx:LeaveGroup',
	ungroup: '.vyx:FormatUngroup',
};

/** From the top down: where there is no room for all, the last ones go. */
function buttonsBeside(objectId: number): GroupButtonRole[] {
	const object = objectOf(objectId);
	// Tested ahead of the kind, so a diagram gets these two whatever its `objectKind` is.
	if (object?.isDiagram) return ['diagram', 'ungroup'];
	if (object?.objectKind === ObjectKind.scene) return ['enter', 'leave'];
	const ofGroups: GroupButtonRole[] = ['enter', 'leave', 'ungroup'];
	return holdsADiagram(objectId) ? ['diagram', ...ofGroups] : ofGroups;
}

/**
 * Looks through all levels below the object, not just the first. The depth limit ends the
 * recursion even if objects should hold each other in a circle.
 */
function holdsADiagram(objectId: number, depth = 0): boolean {
	if (depth === MOST_LEVELS) return false;
	return heldBy(objectId).some((id) => objectOf(id)?.isDiagram || holdsADiagram(id, depth + 1));
}

export const groupButtons = {
	updateGroupButtons(this: GraphicSelection): void {
		const wanted = new Map<string, () => void>();
		// Without a section nothing is wanted, so the loop further down removes every button that
		// still stands.
		const section = RenderManager.drawsFromObjects() ? this.selectionSection : undefined;
		for (const objectId of section?.bandsWithButtons() ?? []) {
			const band = section!.bandBox(objectId);
			if (!band) continue;
			const space = GroupButtonSection.spaceBetween * app.dpiScale;
			const room = band.height * app.twipsToPixels + HandleLook.reachOfASurround() + space;
			// Only whole buttons count: with room for 100 pixels and a step of 30, three of four
			// roles stay and `ungroup` goes. With less room than one step there are none.
			const roles = buttonsBeside(objectId).slice(0, Math.floor(room / GroupButtonSection.step()));
			roles.forEach((role, slot) => {
				const name = GroupButtonSection.nameFor(objectId, role);
				// Only noted here and run at the end, when the buttons no longer wanted are gone.
				// A button whose name is still wanted is kept and merely told its slot and state.
				wanted.set(name, () => {
					let button = this.groupButtons.get(name);
					if (!button) {
						button = new GroupButtonSection(objectId, role, slot, band);
						this.groupButtons.set(name, button);
						app.sectionContainer.addSection(button);
					}
					button.standAt(slot, this.groupButtonIsOn(objectId, role));
				});
			});
		}
		for (const name of [...this.groupButtons.keys()]) {
			if (wanted.has(name)) continue;
			this.groupButtons.delete(name);
			app.sectionContainer.removeSection(name);
		}
		for (const place of wanted.values()) place();
	},

	groupButtonIsOn(this: GraphicSelection, objectId: number, role: GroupButtonRole): boolean {
		if (!this.mayChangeObjects()) return false;
		if (role === 'diagram' && !app.map.stateChangeHandler.statusOf(commands.diagram).isEnabled) return false;
		const { selectedObjectIDs: ids } = this;
		// The object is selected from outside, so there is nothing to leave. A group can be
		// entered, a diagram opened instead.
		if (ids.includes(objectId)) {
			const isDiagram = objectOf(objectId)?.isDiagram === true;
			return { ungroup: true, diagram: isDiagram, enter: !isDiagram, leave: false }[role];
		}
		if (role === 'diagram') return placeOf(ids).kind === 'diagram';
		// A command without a known state counts as off.
		return Interaction.context().commandStates().get(commands[role]) ?? false;
	},

	pressTheGroupButton(this: GraphicSelection, objectId: number, role: GroupButtonRole): void {
		const isItself = this.selectedObjectIDs.includes(objectId);
		if (isItself && role === 'ungroup') {
			this.takeApart(objectId);
			return;
		}
		if (isItself && role === 'enter') {
			// Of several selected objects just this one remains: with 4 and 7 selected, a press
			// beside 7 leaves 7, and the key then acts on that.
			this.selectObjects([objectId]);
			Interaction.context().enterKey();
			return;
		}
		// No return here: the selection goes to the server first, and the command below then
		// applies to it.
		if (isItself && role === 'diagram') {
			this.selectObjects(Interaction.context().enteredBy([objectId]));
			this.updateSelectionSection();
		}
		app.map.sendVyxCommand(commands[role]);
	},

	/** One group or diagram, whatever of it is selected. What it leaves, the server selects. */
	takeApart(this: GraphicSelection, objectId: number): void {
		// Must come before the messages. Otherwise `selectionChanged` could swap the reported
		// object for what `enteredBy` gives and send that as a new selection.
		this.takeTheNextReportAsItIs([objectId]);
		// Sent directly, so `selectedObjectIDs` stays as it is here. The ungroup command names no
		// object and relies on this selection arriving before it.
		app.socket.sendMessage(selectObjects.write({ ids: [objectId] }));
		app.socket.sendMessage(vyx.write({ command: '.vyx:FormatUngroup' }));
	},
};
