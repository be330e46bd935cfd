/**
 * Keeps the last state of every command by name, so that whatever needs a state now, or is built later,
 * can ask for it. Its listener comes before those of the controls, which find the new state here.
 */

import { console } from '../../core/console';
import { Handler } from '../../core/Handler';
import type { MapEvents } from '../events';
import { stateReactions } from './stateReactions';

const PREFIX = '.vyx:';
const MASTER_PAGE = '.vyx:SlideMasterPage';
const BLINK_TIME = '.vyx:CursorBlinkTime';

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
		const command = this.ensureVyxCommandPrefix(event.commandName);
		const masterBefore = this.getItemValue(MASTER_PAGE);
		const state = readState(event.state);
		if (command === BLINK_TIME) {
			setBlinkTime(Number.parseInt(String(state), 10));
			return;
		}
		this.setItemValue(command, state);
		if (Object.hasOwn(stateReactions, command)) stateReactions[command](this._map, state);
		showMasterMode(masterBefore);
	}
}

/** Everything that blinks does so at the pace of the user's desktop; 0 stands for a caret that doesn't. */
function setBlinkTime(milliseconds: number): void {
	if (!(milliseconds >= 0)) return;
	document.documentElement.style.setProperty('--caret-blink-time', `${milliseconds * 2}ms`);
}

/** The page looks different while the slides' master is shown; it follows with the next state of any command. */
function showMasterMode(masterPage: unknown): void {
	const container = document.getElementById('document-container');
	if (!container) {
		console.warn("HTML element with ID document-container doesn't exist.");
		return;
	}
	const isMaster = ![undefined, null, false, 'false', 'undefined'].includes(masterPage as string);
	container.classList.toggle('slide-master-mode', isMaster);
	container.classList.toggle('slide-normal-mode', !isMaster);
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
