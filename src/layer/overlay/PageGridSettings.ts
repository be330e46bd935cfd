/**
 * Whether the user sees the page grid, and has objects snap to it. Where the client draws the pages from their objects,
 * it shows the grid itself, and has the say about both.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';

const SHOW = '.vyx:GridVisible';
const SNAP = '.vyx:GridUse';
const settings: Readonly<Record<string, string>> = { [SHOW]: 'PageGridVisible', [SNAP]: 'PageGridSnaps' };

const isOn = (command: string) => window.prefs.getBoolean(settings[command]);

function tell(commandName: string): void {
	app.map.fire('commandstatechanged', { commandName, state: String(isOn(commandName)) });
}

export const PageGridSettings = {
	showCommand: SHOW,

	/** Whether the client has the say about the command. */
	givesTheState(command: string): boolean {
		return Object.hasOwn(settings, command) && RenderManager.drawsSlidesFromVectors();
	},

	showsGrid: (): boolean => isOn(SHOW),
	snapsToGrid: (): boolean => isOn(SNAP),

	/** Runs the command. False when that is the engine's matter. */
	run(command: string): boolean {
		if (!PageGridSettings.givesTheState(command)) return false;
		window.prefs.set(settings[command], !isOn(command));
		tell(command);
		return true;
	},

	/** Tells the states of both, if the client has the say. */
	announce(): boolean {
		if (!RenderManager.drawsSlidesFromVectors()) return false;
		tell(SNAP);
		tell(SHOW);
		return true;
	},
};
