/** Offers newcomers a tour of the page, once and where the user's settings ask for it; `app.onboardingTour`. */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import { _ } from '../../core/translate';

/** True until the user has been asked. */
const PREFERENCE = 'OnboardingTour';
/** Milliseconds. People may be reading first. */
const OFFERED_FOR = 20_000;

export class OnboardingTourController {
	/** A notice takes neither the keyboard nor the place of what people write. */
	onSidebarSettled(): void {
		if (!window.prefs.getBoolean(PREFERENCE)) return;
		window.prefs.set(PREFERENCE, false);
		const offer = _('New here? A short tour shows where things are.');
		app.map.uiManager.showSnackbar(offer, _('Show Tour'), () => this.start(), OFFERED_FOR, false, true);
	}

	start(): void {
		loadPart(() => import('./tour'))
			.then(({ startTour }) => startTour())
			.catch(app.console.error);
	}
}
