/** What the Android app raises on the map: its own buttons, the keyboard that is plugged in, the system's theme. */

import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';

export interface AndroidEvents {
	readonlymode: object;
	editmode: object;
	hardwarekeyboardattached: object;
	hardwarekeyboarddetached: object;
	darkthemeactivated: object;
	lightthemeactivated: object;
	/** The button to go back: shows end with it. */
	slideshowback: object;
}

export const androidApp = {
	_listenToAndroidApp(this: DocumentView): void {
		const { signal } = this;
		this.on('readonlymode', () => this.setPermission('readonly'), signal);
		const edit = () => {
			app.setPermission('edit');
			this._switchToEditMode();
		};
		this.on('editmode', edit, signal);
		const onKeyboard = ({ type }: { type: string }) => {
			const isAttached = type === 'hardwarekeyboardattached';
			window.keyboard.setHardwareKeyboardAttached(isAttached);
			if (!isAttached) this.setAcceptInput(false);
			else if (this.isEditMode()) this.focus(true);
		};
		this.on('hardwarekeyboardattached hardwarekeyboarddetached', onKeyboard, signal);
		this.on('darkthemeactivated', () => this.uiManager.applyDarkMode(true, false), signal);
		this.on('lightthemeactivated', () => this.uiManager.applyDarkMode(false, false), signal);
	},
};
