/*
 * Feeds reports to `VersionHistory.handleMessage` and checks the dialog's text, the request to the
 * server and the call to the native app.
 */
import { expect, test, vi } from 'vitest';
import { createTestMapWithDialogs } from '../../../test/testDialogs';
import { VersionHistory } from './VersionHistory';

test('the list follows what the app tells, and a copy of the chosen version opens', () => {
	const { map, sent } = createTestMapWithDialogs();
	const tell = vi.fn();
	// With this function on the window, an exported address goes to the app and no browser window
	// is opened.
	window.postMobileMessage = tell;
	const versions = ['Ada', 'Ben'].map((author) => ({ id: `of ${author}`, author, dateTime: 'long ago' }));
	VersionHistory.handleMessage(map, { versions: versions.slice(1), enabled: false });
	const text = () => document.getElementById('modal-dialog-version-history')?.textContent;
	expect(text()).toContain('New versions are not kept.');
	VersionHistory.handleMessage(map, { versions, storeSize: 2_100_000 });
	// 2,100,000 bytes are 2.1 megabytes. The "C" of the Close button follows directly, because a
	// report without `enabled` counts as enabled and adds no further sentence.
	expect(text()).toMatch(/Ada.*Ben.*2.1.MB of the file\.C/);
	document.querySelectorAll<HTMLElement>('#version-history-list .ui-treeview-entry')[1].click();
	document.getElementById('version-history-take-button')!.click();
	expect(sent.at(-1)).toBe('versionhistory opencopy id=of%20Ben');
	expect(text()).toBeUndefined();
	expect(map._versionHistory?.isVisible()).toBe(false);

	// Such a report returns before the list is touched, so the closed dialog stays closed.
	VersionHistory.handleMessage(map, { exportedUri: 'file:///a b' });
	expect(tell.mock.calls).toEqual([['opendoc file=file%3A%2F%2F%2Fa%20b draft=true']]);
	expect(text()).toBeUndefined();
});
