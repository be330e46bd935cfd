/**
 * Phones have a button of their own to go back: from editing to reading, and from there out of the document. Dialogs
 * take it first (`wizard/MobileWizard.ts`).
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

const HISTORY_CONTEXT = 'app-started';

export function followWayBack(map: DocumentView): void {
	const { signal } = map;
	/** Whoever frames the page, or the app around it, closes the document. */
	const hasHost = window.parent !== window || Boolean(window.ThisIsAnApp);
	const addStep = () => history.pushState({ context: HISTORY_CONTEXT }, '');
	if (hasHost) addStep();
	const onPermission = () => {
		if (map.isEditMode()) addStep();
	};
	app.events.on('updatepermission', onPermission, signal);

	const onGoBack = ({ state }: PopStateEvent) => {
		const isForDialogs = map.uiManager.mobileWizard?.isOpen() || state?.context === 'mobile-wizard';
		if (isForDialogs) return;
		if (map.mobileSearchBar?.isOpen()) {
			map.mobileSearchBar.hide();
			return;
		}
		if (map.isEditMode() || hasHost) app.dispatcher.dispatch('closemobile');
		// A step that was left behind: people want to leave the page.
		else history.back();
	};
	// The wizard must not have closed its dialog yet.
	window.addEventListener('popstate', onGoBack, { capture: true, signal });
}
