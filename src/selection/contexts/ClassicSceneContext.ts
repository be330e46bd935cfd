/*
 * Lets people select solids of a 3D scene one by one, by plain presses, with Shift or Ctrl, or
 * through those that lie behind each other. What isn't held by the scene goes to the context
 * around it, which is made anew for the place of the scene. Commands that arrange or group are
 * switched off here, and changes name the solids themselves.
 */
import { liesIn, objectsOf } from '../../geometry/scenes/scenes';
import { currentPart } from '../objects/page';
import { type ObjectPlace, placeOf } from '../objects/places';
import { selection } from '../selection';
import { type ClassicContext, extendsTheSelection, nextOf } from './ClassicContext';
import { ClassicGroupContext } from './ClassicGroupContext';
import { type CommandStates, commandsForOneOrMore, commandsForThreeOrMore } from './commandStates';

/** People are in a 3D scene, at some of its solids. What lies in scenes within it counts, too. */
export class ClassicSceneContext extends ClassicGroupContext {
	constructor(
		group: number,
		private readonly contextFor: (place: ObjectPlace) => ClassicContext,
	) {
		super(group);
	}

	override objectsOfTheLevel(): number[] {
		const data = currentPart();
		return data ? objectsOf(data, this.group) : [];
	}

	private get around(): ClassicContext {
		return this.contextFor(placeOf([this.group]));
	}

	private holds(objectId: number | undefined): objectId is number {
		const data = currentPart();
		return objectId !== undefined && data !== undefined && liesIn(data, objectId, this.group);
	}

	override press(hit: number | undefined, modifier: number): boolean {
		const extending = extendsTheSelection(modifier);
		if (modifier && !extending) return false;
		if (!this.holds(hit)) return this.around.press(hit, modifier);
		const { selectedObjectIDs: selected } = selection;
		// A solid pressed again with Shift or Ctrl is taken out, even if nothing stays selected
		// then.
		if (!extending) selection.selectObjects([hit]);
		else if (selected.includes(hit)) selection.selectObjects(selected.filter((id) => id !== hit));
		else selection.selectObjects([...selected, hit]);
		return true;
	}

	override takesHoldFor(hit: number, modifier: number): number | undefined {
		return this.holds(hit) ? hit : this.around.takesHoldFor(hit, modifier);
	}

	override doublePress(hit: number | undefined): boolean {
		return this.press(hit, 0);
	}

	override altPress(hits: readonly number[], backwards: boolean): boolean {
		const solids = hits.filter((hit) => this.holds(hit));
		if (!solids.length) return this.around.altPress(hits, backwards);
		const [selected] = selection.selectedObjectIDs;
		// Round and round in the order of the hits: with 7 and 9 hit and 9 selected, forwards
		// comes to 7. `nextOf` finds nothing only in an empty list, and that has gone to the
		// context around.
		const next = solids.includes(selected) ? nextOf(solids, selected, !backwards)! : solids[0];
		selection.selectObjects([next]);
		return true;
	}

	/** There is nothing further in, and no text. */
	override enterKey(): boolean {
		// True all the same, or the key would go to the server.
		return true;
	}

	override commandStates(): CommandStates {
		// The general states come first, since those below are written over them.
		const states = super.commandStates();
		const notForSolids = ['.vyx:EnterGroup', '.vyx:FormatUngroup', '.vyx:FormatGroup'];
		for (const command of [...notForSolids, ...commandsForOneOrMore, ...commandsForThreeOrMore]) {
			states.set(command, false);
		}
		states.set('.vyx:LeaveGroup', true);
		return states;
	}

	override theOnesAChangeNames(objectIds: readonly number[]): number[] {
		return [...objectIds];
	}
}
