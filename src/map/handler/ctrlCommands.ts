/** Keys held with Ctrl, or with Command on a Mac, that the client answers itself. The others are the engine's. */

import { keyTakers } from '../../app/keyTable';
import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';
import { engineKeyOf } from './documentKeys';
import type { Keyboard } from './Keyboard';
import { keyCodes } from './keyTables';

export const ctrlCommands = {
	/** Whether the key is done with; if not, it goes to the engine. */
	_handleCtrlCommand(this: Keyboard, event: KeyboardEvent): boolean {
		const { keyCode, key, altKey, shiftKey } = event;
		const command = this._isCtrlKey(event);

		// The engine gets the other key, and only its press.
		if (key === 'Control' || key === 'Meta' || event.type === 'keyup') return true;
		// The browser's own copy and paste follow: they want the focus in the text input.
		if (command && (keyCode === keyCodes.INSERT || (keyCode === keyCodes.V && shiftKey && !altKey)))
			return true;
		const clipboardCommand = clipboardCommands.get(keyCode);
		if (clipboardCommand && !altKey && !shiftKey) {
			if (window.ThisIsTheAndroidApp || window.ThisIsTheiOSApp) {
				// Android's web view would fire a clipboard event of its own after it.
				if (window.ThisIsTheAndroidApp) event.preventDefault();
				this._map.sendVyxCommand(clipboardCommand);
			} else this._map.focus();
			return true;
		}
		event.preventDefault();

		if (this._handleUndoRedoKey(event)) return true;
		if (keyCode === keyCodes.F1 && !altKey && !shiftKey) {
			if (command) toggleRibbon(this._map);
			else this._map.sendVyxCommand('.vyx:NoteVisible');
			return true;
		}
		if (command && shiftKey && key === '?') {
			app.dispatcher?.dispatchKey('showhelp', 'keyboard-shortcuts-content');
			return true;
		}
		// On some keyboards it shares its key with one of those below.
		if (key === '`') return false;
		if (keyTakers.first((taker) => taker.command?.(engineKeyOf(event)))) return true;
		const rows = command ? [...commandKeyRows, ...ctrlRows] : ctrlRows;
		const row = rows.find(
			([held, code]) =>
				code === keyCode && held.includes('Alt') === altKey && held.includes('Shift') === shiftKey,
		);
		if (!row) return false;
		const [, , run] = row;
		if (typeof run === 'string') this._map.sendVyxCommand(run);
		else run(this._map);
		return true;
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

const clipboardCommands = new Map<number, string>([
	[keyCodes.C, '.vyx:Copy'],
	[keyCodes.V, '.vyx:Paste'],
	[keyCodes.X, '.vyx:Cut'],
]);

/** What is held beside Ctrl, the key, and the engine's command or what to do. */
type Row = [
	held: '' | 'Alt' | 'Shift' | 'Alt+Shift',
	keyCode: number,
	run: string | ((map: DocumentView) => void),
];

/** On a Mac only with Command: there Ctrl and one of these keys mean something else. */
const commandKeyRows: Row[] = [
	['', keyCodes.K, '.vyx:HyperlinkDialog'],
	['Alt', keyCodes.N, createFile],
	['Alt', keyCodes.O, (map) => map.fire('postMessage', { msgId: 'UI_OpenDocument' })],
];

const ctrlRows: Row[] = [
	['', keyCodes.COMMA, '.vyx:SubScript'],
	['', keyCodes.PERIOD, '.vyx:SuperScript'],
	['Alt', keyCodes.C, insertComment],
	['Alt', keyCodes.M, insertComment],
	// Safari keeps the first one for itself.
	['Alt', keyCodes.R, insertComment],
	['Alt+Shift', keyCodes.C, insertComment],
	['Alt+Shift', keyCodes.R, insertComment],
	['Alt+Shift', keyCodes.D, (map) => map._debug.toggle()],
];

function createFile(map: DocumentView): void {
	map.fire('postMessage', { msgId: 'UI_CreateFile', args: { DocumentType: map.getDocType() } });
}

function insertComment(): void {
	app.dispatcher?.dispatchKey('insertcomment');
}

function toggleRibbon({ uiManager }: DocumentView): void {
	if (uiManager.getCurrentMode() !== 'notebookbar') return;
	if (uiManager.isNotebookbarCollapsed()) uiManager.extendNotebookbar();
	else uiManager.collapseNotebookbar();
}
