/**
 * Ids that the server keeps free for this view's new objects, so that it can go on with one before the server has made it.
 * There are two sets: while ids are taken from one, the other is fetched.
 */

import { app } from '../../core/app';
import { commandValuesRequest } from '../../protocol/input';
import { RESERVE_IDS_COMMAND, type ReservedIds, reserveIdsRequest } from '../../protocol/objects/creating';

const none: Readonly<ReservedIds> = { first: 0, count: 0 };

export class ReservedObjectIds {
	static readonly setSize = 50;

	/** Ids are taken from this one. */
	static active: Readonly<ReservedIds> = none;
	static reserve: Readonly<ReservedIds> = none;
	/** Sets that are on their way. */
	static asked = 0;
	static following = false;

	/** Asks for what is missing. */
	static keepEnough(): void {
		ReservedObjectIds.follow();
		const { active, reserve, setSize } = ReservedObjectIds;
		const missing = [active, reserve].filter(({ count }) => !count).length;
		while (ReservedObjectIds.asked < missing) {
			ReservedObjectIds.asked++;
			app.socket.sendMessage(commandValuesRequest.write({ command: reserveIdsRequest(setSize) }));
		}
	}

	/** Nothing while none has come: nobody waits for one. */
	static take(): number | undefined {
		ReservedObjectIds.moveUp();
		const { first, count } = ReservedObjectIds.active;
		if (count) ReservedObjectIds.active = count > 1 ? { first: first + 1, count: count - 1 } : none;
		ReservedObjectIds.moveUp();
		ReservedObjectIds.keepEnough();
		return count ? first : undefined;
	}

	private static moveUp(): void {
		if (ReservedObjectIds.active.count) return;
		ReservedObjectIds.active = ReservedObjectIds.reserve;
		ReservedObjectIds.reserve = none;
	}

	private static follow(): void {
		if (ReservedObjectIds.following) return;
		ReservedObjectIds.following = true;
		app.map.on('commandvalues', ({ commandName, commandValues }) => {
			if (commandName === RESERVE_IDS_COMMAND) ReservedObjectIds.answered(commandValues);
		});
		// A new session of the server has reserved nothing.
		app.map.on('viewreplaced', () => {
			ReservedObjectIds.active = none;
			ReservedObjectIds.reserve = none;
		});
		// What was asked before the line dropped isn't answered any more.
		app.map.on('statusindicator', ({ statusType }) => {
			if (statusType !== 'reconnected') return;
			ReservedObjectIds.asked = 0;
			ReservedObjectIds.keepEnough();
		});
	}

	private static answered(values: unknown): void {
		ReservedObjectIds.asked = Math.max(0, ReservedObjectIds.asked - 1);
		const { first, count } = (values ?? {}) as Partial<Record<keyof ReservedIds, unknown>>;
		const set = { first: Number(first), count: Number(count) };
		if (!(Number.isSafeInteger(set.first) && Number.isSafeInteger(set.count))) return;
		if (set.first <= 0 || set.count <= 0) return;
		if (!ReservedObjectIds.active.count) ReservedObjectIds.active = set;
		else if (!ReservedObjectIds.reserve.count) ReservedObjectIds.reserve = set;
	}
}
