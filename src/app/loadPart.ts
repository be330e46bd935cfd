/** Loads a part of the editor. A line that fails for a moment costs a moment; after that people are told. */

import { _ } from '../core/translate';
import { showLastingNotice } from './lastingNotice';

const WAITS = [500, 2000, 5000];

export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
	for (const wait of WAITS) {
		try {
			return await load();
		} catch {
			await new Promise((later) => setTimeout(later, wait));
		}
	}
	return load().catch((failure) => {
		showLastingNotice(_('A part of the editor could not be loaded. Please reload the page.'));
		throw failure;
	});
}
