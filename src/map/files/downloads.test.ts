/*
 * Follows a finished file to the place where it ends up. The table drives `takeDownload` through
 * its branches and writes down each outlet it reaches as a short string: a tab, an event, a host
 * message or the download frame. The last test lets the real `PrintHandler` work on two files at
 * once, with only the network and `window.open` replaced.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import type { DocumentView } from '../DocumentView';
import { takeDownload } from './downloads';
import { PrintHandler } from './PrintHandler';

afterEach(() => {
	vi.restoreAllMocks();
	// This is a plain assignment, which restoring the mocks doesn't undo.
	window.processVexaUrl = undefined;
});

/** Where the file goes that the server has ready. */
function take(id: string, prepare: (map: DocumentView) => void = () => {}): string[] {
	// The slash in the name shows that it gets encoded: `a/b.txt` has to come out as `a%2Fb.txt`.
	const { map, hostMessages } = createTestMap({ doc: 'a/b.txt' });
	prepare(map);
	const seen: string[] = [];
	// Cuts off all up to the first `/vexa/`, so the rows don't depend on the test server's origin.
	// Text without it, such as `b.pdf`, stays as it is.
	const address = (url: unknown) => String(url).replace(/^.*?\/vexa\//, '');
	vi.spyOn(window, 'open').mockImplementation((url) => {
		seen.push(`tab ${address(url)}`);
		return null;
	});
	map.on('filedownloadready', ({ url }) => seen.push(`print ${address(url)}`));
	map.on('slidedownloadready', ({ url }) => seen.push(`show ${address(url)}`));
	takeDownload(map, { id, downloadid: 'x', filename: 'b.pdf' });
	for (const { msgId, args } of hostMessages) {
		if (msgId === 'Download_As') seen.push(`host ${Object.values(args!).map(address).join(' ')}`);
	}
	const frame = map.getContainer().querySelector('iframe');
	if (frame) seen.push(`frame ${address(frame.src)}`);
	return seen;
}

const FILE = 'a%2Fb.txt/download/x';

test.each<[string, string, ((map: DocumentView) => void)?]>([
	['print', `print ${FILE}`],
	['print', `tab ${FILE}?attachment=0`, (map) => Object.assign(map.options, { print: false })],
	['slideshow', `show ${FILE}`],
	['export', `frame ${FILE}`],
	['export', `host export ${FILE} b.pdf`, (map) => Object.assign(map.wopi, { DownloadAsPostMessage: true })],
	['export', 'frame export', () => Object.assign(window, { processVexaUrl: sayType })],
])('a file for "%s" goes to: %s', (id, expected, prepare) => {
	// Comparing the whole list also shows that the file went nowhere else.
	expect(take(id, prepare)).toEqual([expected]);
});

/**
 * The table may name this constant before its definition, as the arrow function there reads it
 * only when its test runs.
 */
const sayType = ({ type }: { type: string }) => `/vexa/${type}`;

test('two prints in a row each print their own file', async () => {
	const { map } = createTestMap({ printHandler: true });
	map.addHandler('printHandler', PrintHandler);
	// Makes a new `Response` for each call, as a body can be read only once.
	vi.spyOn(window, 'fetch').mockImplementation(async (url) => new Response(`PDF ${url}`));
	const opened = vi.spyOn(window, 'open').mockReturnValue(null);
	const field = document.createElement('input');
	document.body.append(field);
	field.focus();
	map.fire('filedownloadready', { url: 'one' });
	// Comes while the first file is still being fetched, so the two jobs overlap.
	map.fire('filedownloadready', { url: 'two' });
	const frames = () => [...document.querySelectorAll<HTMLIFrameElement>('iframe[title="Print dialog"]')];
	await expect.poll(frames).toHaveLength(2);
	expect(new Set(frames().map(({ src }) => src)).size).toBe(2);
	expect(frames().every((frame) => getComputedStyle(frame).visibility === 'hidden')).toBe(true);
	expect(opened).not.toHaveBeenCalled();
	// What people type next goes where it went before.
	const prints = frames().map((frame) => vi.spyOn(frame.contentWindow!, 'print'));
	await expect.poll(() => prints.every(({ mock }) => mock.calls.length)).toBe(true);
	// Printing moves the focus into the frame and gives it back in the same turn, so it has
	// returned once both calls are seen.
	expect(document.activeElement).toBe(field);
});
