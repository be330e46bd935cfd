/** Keys held with Ctrl, or with Command on a Mac, that the client answers itself. The others are the engine's. */

import { app } from '../../core/app';
import type { Keyboard } from './Keyboard';
import { keyCodes } from './keyTables';

export const ctrlCommands = {
	/** Whether the key is done with; if not, it goes to the engine. */
	_handleCtrlCommand(this: Keyboard, event: KeyboardEvent): boolean {
		const { keyCode, key, altKey, shiftKey } = event;
		const command = this._isCtrlKey(event);
		const isClipboardKey = keyCode === keyCodes.C || keyCode === keyCodes.V || keyCode === keyCodes.X;

		// The engine gets the other key, and only its press.
		if (key === 'Control' || key === 'Meta' || event.type === 'keyup') return true;
		// The browser's own copy and paste follow: they want the focus in the text input.
		if (command && (keyCode === keyCodes.INSERT || (keyCode === keyCodes.V && shiftKey && !altKey)))
			return true;
		if (isClipboardKey && !altKey && !shiftKey) {
			this._map.focus();
			return true;
		}
		event.preventDefault();

		if (this._handleUndoRedoKey(event)) return true;
		if (command && altKey && keyCode === keyCodes.N) {
			this._map.fire('postMessage', {
				msgId: 'UI_CreateFile',
				args: { DocumentType: this._map.getDocType() },
			});
			return true;
		}
		if (command && altKey && keyCode === keyCodes.O) {
			this._map.fire('postMessage', { msgId: 'UI_OpenDocument' });
			return true;
		}
		if (altKey || shiftKey || key === '`') return false;

		const engineCommand = engineCommands.get(keyCode);
		if (engineCommand) this._map.sendVyxCommand(engineCommand);
		return engineCommand !== undefined;
	},

	_handleUndoRedoKey(this: Keyboard, event: KeyboardEvent): boolean {
		const { keyCode, shiftKey } = event;
		if (!this._isCtrlKey(event) || (keyCode !== keyCodes.Z && keyCode !== keyCodes.Y)) return false;
		event.preventDefault();
		this.undoOrRedo(keyCode === keyCodes.Z && !shiftKey);
		return true;
	},

	undoOrRedo(this: Keyboard, undo: boolean): void {
		// A view that counts as idle sends nothing.
		app.idleHandler.notifyActive();
		this._map.sendVyxCommand(undo ? '.vyx:Undo' : '.vyx:Redo');
		this._map._textInput?._afterOtherInput();
	},
};

const engineCommands = new Map<number, string>([
	[keyCodes.K, '.vyx:HyperlinkDialog'],
	[keyCodes.COMMA, '.vyx:SubScript'],
	[keyCodes.PERIOD, '.vyx:SuperScript'],
]);
