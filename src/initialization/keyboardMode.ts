/** Whether to expect a keyboard on the screen; `window.keyboard`. The device, its app and the host know parts of it. */

let hinted: boolean | undefined;
let hardwareAttached = false;

export const keyboard = {
	/** The page that frames the editor knows what it runs on. */
	setHint(onScreen: boolean): void {
		hinted = onScreen;
	},

	setHardwareKeyboardAttached(attached: boolean): void {
		hardwareAttached = attached;
	},

	isOnScreen(): boolean {
		return hinted ?? (!hardwareAttached && !window.mode.isDesktop());
	},
};
