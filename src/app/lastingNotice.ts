import { app } from '../core/app';

/** A notice at the bottom of the page, for what must not be missed: it stays until the user dismisses it. */
export function showLastingNotice(text: string): void {
	app.map.uiManager.showSnackbar(text, '', undefined, -1, false, true);
}
