import { liesWithin, theOnesThatDraw } from '../objects/nesting';
import { currentPart, heldBy, heldByThePage, parentOf } from '../objects/page';
import { type ObjectPlace, placeOf } from '../objects/places';
import { outermostOf } from '../objects/pressed';
import { selection } from '../selection';
import { type ClassicContext, extendsTheSelection, nextOf, type SelectingFrame } from './ClassicContext';
import { ClassicGroupContext } from './ClassicGroupContext';
import { type CommandStates, commandsForOneOrMore, commandsForThreeOrMore } from './commandStates';

/** They take no place of their own. */
const notForParts = [
	'.vyx:FormatGroup',
	...commandsForOneOrMore,
	...commandsForThreeOrMore,
	'.vyx:FlipHorizontal',
	'.vyx:FlipVertical',
	'.vyx:ChangeBezier',
	'.vyx:ConvertToEditableShape',
];

/**
 * People are in a diagram, at one of its objects. The groups in which it lays them out never show. While the first one is
 * selected, which spans it all, the diagram itself is: an object among those around it.
 */
export class ClassicDiagramContext extends ClassicGroupContext {
	constructor(
		group: number,
		private readonly contextFor: (place: ObjectPlace) => ClassicContext,
	) {
		super(group);
	}

	override objectsOfTheLevel(): number[] {
		return theOnesThatDraw([this.group]);
	}

	/** What holds the diagram: what is meant for it goes there. */
	private get around(): ClassicContext {
		return this.contextFor(placeOf([this.group]));
	}

	private get isWhole(): boolean {
		return selection.selectedObjectIDs[0] === this.objectsOfTheLevel()[0];
	}

	private holds(objectId: number | undefined): objectId is number {
		const data = currentPart();
		return objectId !== undefined && data !== undefined && liesWithin(data, objectId, this.group);
	}

	override press(hit: number | undefined, modifier: number): boolean {
		if (modifier) return extendsTheSelection(modifier) && this.extend(hit);
		if (!this.holds(hit)) return this.around.press(hit, modifier);
		selection.selectObjects([hit]);
		return true;
	}

	/** Only the diagram as a whole can be selected together with others. */
	private extend(hit: number | undefined): boolean {
		if (hit === undefined || this.holds(hit)) return true;
		const taken = outermostOf(hit, parentOf(this.group) || undefined);
		const isBeside = parentOf(taken) === parentOf(this.group);
		if (taken !== this.group)
			selection.selectObjects(isBeside ? [this.group, taken] : this.enteredBy([taken], [hit]));
		return true;
	}

	override takesHoldFor(hit: number, modifier: number): number | undefined {
		return this.holds(hit) ? hit : this.around.takesHoldFor(hit, modifier);
	}

	override frameSelects(frame: SelectingFrame, extending: boolean): number[] | undefined {
		return this.around.frameSelects(frame, extending);
	}

	override lassoSelects(...lasso: Parameters<ClassicContext['lassoSelects']>): number[] | undefined {
		return this.around.lassoSelects(...lasso);
	}

	override escape(): boolean {
		return this.isWhole ? this.leave() : this.selectOnly(this.objectsOfTheLevel()[0]);
	}

	/** The server begins the text of the object. */
	override enterKey(): boolean {
		return false;
	}

	override leaveKey(): boolean {
		if (!this.isWhole) return this.escape();
		return Boolean(parentOf(this.group)) && this.leave();
	}

	private leave(): boolean {
		const holder = parentOf(this.group);
		if (holder) selection.selectAndShow([holder]);
		else selection.selectAndShow([]);
		return true;
	}

	/** Past its last object the way goes on beside the diagram. */
	override tabKey(forwards: boolean): boolean {
		const objects = this.objectsOfTheLevel();
		const at = objects.indexOf(selection.selectedObjectIDs[0]);
		const next = at < 0 ? undefined : objects[at + (forwards ? 1 : -1)];
		if (next !== undefined) return this.selectOnly(next, !forwards);
		const holder = parentOf(this.group);
		const beside = holder ? heldBy(holder) : heldByThePage();
		if (!beside.includes(this.group)) return false;
		return this.selectOnly(nextOf(beside, this.group, forwards)!, !forwards);
	}

	override commandStates(): CommandStates {
		const states = super.commandStates();
		if (!this.isWhole) for (const command of notForParts) states.set(command, false);
		states.set('.vyx:EnterGroup', false);
		states.set('.vyx:LeaveGroup', !this.isWhole || Boolean(parentOf(this.group)));
		states.set('.vyx:FormatUngroup', true);
		return states;
	}

	override objectsTheCommandsGoTo(): readonly number[] {
		return this.isWhole ? [this.group] : selection.selectedObjectIDs;
	}

	override ungroup(): boolean {
		selection.takeApart(this.group);
		return true;
	}
}
