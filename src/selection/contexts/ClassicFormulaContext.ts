/*
 * Leaves presses inside the open object's window, and most keys, to the object itself; a press
 * outside goes on to the class above. Escape closes the object and selects it.
 */
import { selection } from '../selection';
import { ClassicInPlaceContext } from './ClassicInPlaceContext';

/** A formula is written: it has no parts, and all keys but Escape are its own. */
export class ClassicFormulaContext extends ClassicInPlaceContext {
	override press(hit: number | undefined, modifier: number): boolean {
		return this.pressedOutside() && super.press(hit, modifier);
	}

	override takesHoldFor(hit: number, modifier: number): number | undefined {
		return this.pressedOutside() ? super.takesHoldFor(hit, modifier) : undefined;
	}

	override escape(): boolean {
		// Read before leaving, so that the selection doesn't depend on what leaving does to
		// `inPlaceObject`.
		const { inPlaceObject: object } = selection;
		selection.leaveInPlace();
		selection.selectAndShow(object === undefined ? [] : [object]);
		return true;
	}

	override enterKey(): boolean {
		return false;
	}

	override leaveKey(): boolean {
		return false;
	}

	override tabKey(): boolean {
		return false;
	}
}
