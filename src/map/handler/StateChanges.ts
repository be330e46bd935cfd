/**
 * Keeps the last state of every command by name, so that whatever needs a state now, or is built later,
 * can ask for it. Its listener comes before those of the controls, which find the new state here.
 */

import { console } from '../../core/console';
import { Handler } from '../../core/Handler';
import type { MapEvents } from '../events';

const PREFIX = '.vyx:';

export class StateChangeHandler extends Handler {
	private readonly _items = new Map<string, unknown>();

	addHooks(): void {
		this._map.on('commandstatechanged', this._onStateChanged, this, this.signal);
	}

	getItems(): ReadonlyMap<string, unknown> {
		return this._items;
	}

	/** The command's name may come without its prefix. */
	getItemValue(command: string): unknown {
		return this._items.get(this.ensureVyxCommandPrefix(command));
	}

	/** Fires nothing: who wants listeners to know fires "commandstatechanged". */
	setItemValue(command: string, value: unknown): void {
		this._items.set(this.ensureVyxCommandPrefix(command), value);
	}

	ensureVyxCommandPrefix(command: string): string {
		return !command || command.startsWith(PREFIX) ? command : PREFIX + command;
	}

	private _onStateChanged(event: MapEvents['commandstatechanged']): void {
		// Meant for the look of one dialog's buttons.
		if (event.uiOnly) return;
		this.setItemValue(event.commandName, readState(event.state));
	}
}

/** Records pass, a text may hold one as JSON, and nothing else is a state. */
function readState(state: unknown): unknown {
	if (typeof state === 'object') return state;
	if (typeof state !== 'string') return undefined;
	const start = state.indexOf('{');
	if (start < 0 || !state.includes('}')) return state;
	const json = state.slice(start, state.lastIndexOf('}') + 1);
	try {
		return JSON.parse(json);
	} catch (error) {
		console.error(`Failed to parse state JSON: "${json}" : ${error}`);
		return state;
	}
}
