/** Whether a table of thousands of rows opens as fast as the browser shows its texts. */

import type { Measurement } from './measurement';

export const longList: Measurement = {
	measured: 'time to open a list of 10,000 rows in three columns, against a bare list of the same texts',
	limit: 1.5,
	run: async ({ browser, runInPage }) => runInPage(await browser.newPage(), 'longListPage'),
};
