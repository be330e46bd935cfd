/** What the user asks of the engine by name. */

import { app } from '../../core/app';
import { PageGridSettings } from '../../layer/overlay/PageGridSettings';
import { vyx } from '../../protocol/input';
import type { DocumentView } from '../DocumentView';
import { changeCommands, readingCommands } from './viewModeCommands';

export const engineCommands = {
	/**
	 * Runs an engine command such as ".vyx:Bold", with its arguments as `{ Name: { type, value } }`. A view
	 * that doesn't edit sends only what changes nothing, unless `force` is given.
	 */
	sendVyxCommand(this: DocumentView, command: string, args?: object, force = false): void {
		const name = command.split(/[ ?]/, 1)[0];
		if (!force && !this.isEditMode() && !runsInViewMode(name)) return;
		if (!args && !force && isForObjects(command)) return;
		if (!PageGridSettings.run(name)) app.socket.sendMessage(vyx.write({ command, arguments: args }));
		this.fire('commandsent', { commandName: name });
	},
};

/** Where the client has the page's objects, it runs some commands itself, and others begin to make a new one. */
function isForObjects(command: string): boolean {
	const { objects } = app.definitions;
	if (!objects) return false;
	const { selection } = objects;
	if (command === '.vyx:Crop' && selection.takesTheCropSwitch()) {
		selection.toggleCropping();
		return true;
	}
	if (selection.takesTheCommand(command)) return true;
	const shape = command.replace(/^\.vyx:/, '');
	if (!objects.ClassicCreateContext.canCreate(shape)) return false;
	objects.ClassicCreateContext.start(shape);
	return true;
}

export function runsInViewMode(command: string): boolean {
	return readingCommands.has(command) || (app.isRedlineManagementAllowed() && changeCommands.has(command));
}
