import { ClassicContext } from './ClassicContext';
import type { CommandStates } from './commandStates';

/** A chart or another object is open in its place. All input is its own, but for what the client knows how to do there. */
export class ClassicInPlaceContext extends ClassicContext {
	override press(): boolean {
		return false;
	}

	override takesHoldFor(): undefined {}

	override enteredBy(wanted: readonly number[]): number[] {
		return [...wanted];
	}

	override commandStates(): CommandStates {
		return new Map();
	}

	override showsGroupBands(): boolean {
		return false;
	}
}
