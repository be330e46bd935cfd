/**
 * Where handles were taken whose objects only the server can work out. They stand there until its answer includes that, so
 * that the next key goes on from there.
 */

import type { InputTicket } from '../../app/connection/InputSequence';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { SelectionHandle } from './SelectionHandle';

interface HeldStep {
	readonly at: SimplePoint;
	/** Shift was held. */
	readonly ortho?: boolean;
	readonly ticket: InputTicket;
}

const stepped = new Map<string, HeldStep>();

const keyOf = (objectId: number, name: string) => `${objectId}:${name}`;

export const HeldSteps = {
	of: (objectId: number, { name }: SelectionHandle): HeldStep | undefined =>
		stepped.get(keyOf(objectId, name)),

	hold(
		objectId: number,
		{ name }: SelectionHandle,
		at: SimplePoint,
		ticket: InputTicket,
		ortho?: boolean,
	): void {
		stepped.set(keyOf(objectId, name), { at, ticket, ortho });
	},

	/** The handles where they were last taken. */
	laidOn(objectId: number, handles: readonly SelectionHandle[]): SelectionHandle[] {
		return handles.map((handle) => {
			const step = HeldSteps.of(objectId, handle);
			return step ? { ...handle, point: step.at } : handle;
		});
	},

	/** The objects that are shown include this input. */
	answered(inputSequence: number): void {
		for (const [key, { ticket }] of stepped) if (ticket.appliedBy(inputSequence)) stepped.delete(key);
	},

	/** Nothing that was sent will be answered any more. */
	forget(): void {
		stepped.clear();
	},
};
