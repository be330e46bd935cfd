/*
 * Drives the show by firing events on a test map, and reads the outcome from the lines sent to the
 * server, the frames in the page and the modals shown. Each test gets a new map and an enabled
 * handler, while app and the document are shared, so a show that was begun is stopped again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { processLinks } from './links';
import { SlideShow } from './SlideShow';

let opened: TestMap;
let show: SlideShow;
const modals = vi.fn();

beforeEach(() => {
	opened = createTestMap();
	const { map } = opened;
	modals.mockClear();
	Object.assign(map.uiManager, {
		showInfoModal: modals,
		showSnackbar: vi.fn(),
		closeSnackbarWithLabel: vi.fn(),
	});
	// One test hides all slides in this shared object, so it is set anew each time.
	app.slidra.partList = [{ part: 'a', visible: 1 }];
	show = new SlideShow(map);
	show.enable();
	// The browser would refuse it without a click.
	HTMLIFrameElement.prototype.requestFullscreen = () => Promise.resolve();
});

const asked = () => opened.sent.filter((line) => String(line).startsWith('downloadas'));
const frames = () => document.querySelectorAll('.tarnel-slideshow').length;

test.each([
	['presentation-disabled-modal', () => Object.assign(opened.map.wopi, { DisablePresentation: true })],
	['allslidehidden-modal', () => Object.assign(app.slidra, { partList: [{ part: 'a', visible: 0 }] })],
	['already-presenting-modal', () => opened.map.fire('fullscreen', {})],
])('a show that can not begin says so: %s', async (id, prepare) => {
	prepare();
	// In the last case a show is already starting. Its request goes out after the promise of the
	// full screen, and has to be counted in `before`.
	await new Promise((done) => setTimeout(done));
	const before = asked().length;
	opened.map.fire('fullscreen', {});
	expect(modals.mock.lastCall?.[0]).toBe(id);
	expect(asked()).toHaveLength(before);
	show._stopFullScreen();
});

test('a show that ends before its file has come leaves the keys and the page to the editor', async () => {
	const { map } = opened;
	map.fire('fullscreen', { startSlideNumber: 3 });
	await expect.poll(() => asked().length).toBe(1);
	expect([show.fullscreen, frames()]).toEqual([true, 1]);
	show._stopFullScreen();
	// Nobody waits for the file any more, so its address isn't even kept.
	map.fire('slidedownloadready', { url: 'http://h/late.svg' });
	expect([show.fullscreen, frames(), show._slideURL]).toEqual([false, 0, '']);

	map.fire('fullscreen', { startSlideNumber: 3 });
	await expect.poll(() => asked().length).toBe(2);
	// The address has a query already and an escaped slash: parameters must be added with "&", and
	// "%2F" must stay as it is.
	map.fire('slidedownloadready', { url: `${location.origin}/a%2Fb.svg?c=1` });
	expect(show._slideShow?.src).toBe(`${location.origin}/a%2Fb.svg?c=1&attachment=0&StartSlideNumber=3`);
	// The file has come, so a failed download no longer ends the show.
	map.fire('error', { cmd: 'downloadas' });
	expect(show.fullscreen).toBe(true);
	show._stopFullScreen();
});

test('links of a show go the way that the page around the editor wants, also two that stand together', () => {
	const file = '<svg xmlns="http://www.w3.org/2000/svg"><g><a href="one">1</a><a href="two">2</a></g></svg>';
	const page = new DOMParser().parseFromString(file, 'image/svg+xml');
	window.processVexaUrl = ({ url, type }) => `${type}:${url}`;
	processLinks(page);
	window.processVexaUrl = undefined;
	// Looked up only now, because processLinks has put a copy of their parent in place of the
	// links it changed.
	const links = [...page.querySelectorAll<SVGAElement>('a')];
	expect(links.map(({ href, target }) => [href.baseVal, target.baseVal])).toEqual([
		['slide:one', '_blank'],
		['slide:two', '_blank'],
	]);
});
