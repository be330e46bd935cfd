/** Whether the server's console shows many open documents as fast as a page that does nothing else. */

import type { Measurement } from './measurement';

export const openDocuments: Measurement = {
	measured: 'time to show 1,000 open documents in the console, against the same rows on a bare page',
	limit: 1.5,
	run: async ({ browser, runInPage }) => runInPage(await browser.newPage(), 'consolePage'),
};
