/**
 * Loads a part of the editor that the page doesn't begin with. A line that fails for a moment costs a moment; when it
 * stays away, people are told. Every `import()` of the client goes through here once there is a page to tell them on.
 */

import { app } from '../core/app';
import { _ } from '../core/translate';
import { showLastingNotice } from './lastingNotice';

/** Milliseconds before each further try. */
const WAITS = [500, 2000, 5000];

/** `load` only imports: it may run several times. The caller logs the failure that is left, or goes on without. */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
	for (const wait of WAITS) {
		try {
			return await load();
		} catch (failure) {
			app.console.warn('A part of the editor has to be asked for again:', failure);
			await new Promise((later) => setTimeout(later, wait));
		}
	}
	try {
		return await load();
	} catch (failure) {
		// Some browsers don't ask for the same module again.
		showLastingNotice(_('A part of the editor could not be loaded. Please reload the page.'));
		throw failure;
	}
}
