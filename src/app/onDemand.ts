/**
 * Features that few people need come by `import()`, and bring their messages and actions along. What is meant
 * for one before it is there has it loaded, waits, and is done then in its order.
 */

import { app } from '../core/app';
import { leadingWord } from '../protocol/forms';
import { type ActionRow, addActions, removeActions } from './actionTable';
import { addMessages, type MessageRow, removeMessages } from './connection/messageTable';
import { loadPart } from './loadPart';

/** What the module of such a feature exports, among other things. */
export interface Feature {
	messages?: MessageRow[];
	actions?: ActionRow[];
}

interface Calls<Loaded> {
	/** What has the feature loaded: the forms of messages and the names of actions. */
	messages?: { prefix: string }[];
	actions?: string[];
	/** Runs once it is there, ahead of what is meant for it. */
	start?: (feature: Loaded) => void;
}

/** The function returned loads the feature too, and only once. */
export function onDemand<Loaded extends Feature>(
	load: () => Promise<Loaded>,
	{ messages = [], actions = [], start }: Calls<Loaded> = {},
): () => Promise<Loaded> {
	const words = messages.map(({ prefix }) => leadingWord(prefix));
	let feature: Promise<Loaded> | undefined;
	let waiting: (() => void)[] = [];

	const arrive = async () => {
		const loaded = await loadPart(load);
		start?.(loaded);
		removeMessages(words);
		removeActions(actions);
		addMessages(loaded.messages ?? []);
		addActions(loaded.actions ?? []);
		return loaded;
	};

	const get = () => {
		feature ??= arrive().catch((failure) => {
			// The next call tries again.
			feature = undefined;
			throw failure;
		});
		return feature;
	};

	const wait = async (call: () => void) => {
		waiting.push(call);
		if (waiting.length > 1) return;
		try {
			await get();
		} catch (failure) {
			waiting = [];
			app.console.error('A part of the editor could not be loaded:', failure);
			return;
		}
		const calls = waiting;
		waiting = [];
		for (const call of calls) {
			try {
				call();
			} catch (failure) {
				app.console.error('Failed to catch up:', failure);
			}
		}
	};

	addMessages(
		words.map((word) => ({
			word,
			needsLayer: false,
			handle(_layer, textMsg, payload) {
				const connection = app.socket._connection;
				wait(() => {
					// What a lost connection has said counts no more.
					if (app.socket._connection !== connection) return;
					app.socket._onMessage({ textMsg, imgBytes: payload, imgIndex: 0 });
				});
			},
		})),
	);
	addActions(actions.map((name) => [name, (data) => wait(() => app.dispatcher.dispatch(name, data))]));
	return get;
}
