/**
 * Keeps the last state of every command, of the engine's and of the page's own switches. Whatever shows a state follows
 * it here, and whatever needs one asks here, so that all of them read it alike.
 */

import { console } from '../../core/console';
import { Emitter } from '../../core/Emitter';
import { Handler } from '../../core/Handler';
import type { MapEvents } from '../events';
import { stateReactions } from './stateReactions';

const PREFIX = '.vyx:';
const MASTER_PAGE = '.vyx:SlideMasterPage';
const BLINK_TIME = '.vyx:CursorBlinkTime';

export interface CommandStatus {
	/** As the engine wrote it, with records parsed. Undefined when it only said whether the command is enabled. */
	value: unknown;
	/** Undefined when the state isn't that of a switch. */
	isOn?: boolean;
	isEnabled: boolean;
}

export class StateChangeHandler extends Handler {
	private readonly _items = new Map<string, unknown>();
	/** Disabled by a flag beside their state, which says something else. */
	private readonly _disabled = new Set<string>();
	private readonly _followers = new Emitter<Record<string, CommandStatus>>();

	addHooks(): void {
		this._map.on('commandstatechanged', this._onStateChanged, this, this.signal);
	}

	/**
	 * Calls back with each state of the command from now on, until the signal ends it, and at once when there is one
	 * already. The command's name may come without its prefix, here and below.
	 */
	follow(command: string, listener: (status: CommandStatus) => void, signal: AbortSignal): void {
		const name = this.ensureVyxCommandPrefix(command);
		this._followers.on(name, listener, signal);
		if (this._items.has(name)) listener(this.statusOf(name));
	}

	/** A command that the engine hasn't spoken of yet counts as enabled. */
	statusOf(command: string): CommandStatus {
		const name = this.ensureVyxCommandPrefix(command);
		return readStatus(this._items.get(name), !this._disabled.has(name));
	}

	getItems(): ReadonlyMap<string, unknown> {
		return this._items;
	}

	getItemValue(command: string): unknown {
		return this._items.get(this.ensureVyxCommandPrefix(command));
	}

	/** Fires nothing: who wants listeners to know fires "commandstatechanged". */
	setItemValue(command: string, value: unknown): void {
		const name = this.ensureVyxCommandPrefix(command);
		this._items.set(name, value);
		this._disabled.delete(name);
	}

	ensureVyxCommandPrefix(command: string): string {
		return !command || command.startsWith(PREFIX) ? command : PREFIX + command;
	}

	private _onStateChanged(event: MapEvents['commandstatechanged']): void {
		const command = this.ensureVyxCommandPrefix(event.commandName);
		const state = readState(event.state);
		const isEnabled = event.disabled !== true && String(event.enabled) !== 'false';
		// Only for the look of buttons, while a field of a dialog has the keyboard.
		if (event.uiOnly) {
			this._followers.fire(command, readStatus(state, isEnabled));
			return;
		}
		const masterBefore = this.getItemValue(MASTER_PAGE);
		if (command === BLINK_TIME) {
			setBlinkTime(Number.parseInt(String(state), 10));
			return;
		}
		this.setItemValue(command, state);
		if (!isEnabled) this._disabled.add(command);
		if (Object.hasOwn(stateReactions, command)) stateReactions[command](this._map, state);
		this._followers.fire(command, this.statusOf(command));
		showMasterMode(masterBefore);
	}
}

function readStatus(value: unknown, isEnabled: boolean): CommandStatus {
	return { value, isOn: readSwitch(value), isEnabled: isEnabled && value !== 'disabled' };
}

/** Some records say for each page style whether it has what the command gives it: one of them is enough. */
function readSwitch(value: unknown): boolean | undefined {
	if (typeof value === 'object' && value) {
		const flags = Object.values(value).filter((member) => typeof member === 'boolean');
		return flags.length ? flags.includes(true) : undefined;
	}
	const text = String(value);
	return text === 'true' ? true : text === 'false' ? false : undefined;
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

/** Records pass, a text may hold one or a list of them as JSON, and all else is kept as text. */
function readState(reported: unknown): unknown {
	if (reported === undefined || typeof reported === 'object') return reported;
	const state = String(reported);
	const start = state.indexOf('{');
	if (start < 0 || !state.includes('}')) return state;
	const isList = /^\s*\[.*\]\s*$/s.test(state);
	const json = isList ? state : state.slice(start, state.lastIndexOf('}') + 1);
	try {
		return JSON.parse(json);
	} catch (error) {
		console.error(`Failed to parse state JSON: "${json}" : ${error}`);
		return state;
	}
}
