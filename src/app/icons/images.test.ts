/*
 * Runs the icon code against real load errors: the addresses point into a folder that isn't there,
 * so an image walks through its fallbacks by itself and the tests poll until it settles. Requests
 * to the engine are read from what the test map has sent, and its answers are fired on that same
 * map. The engine's icons are remembered by path for as long as the page lives, across tests, so
 * each test that asks for one needs a path of its own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { QFUtil } from '../QFUtil';
import { forcedColorIcons } from './forcedColors';
import { noPicture } from './iconAddresses';
import { ownPicture } from './ownPictures';

const SVG = '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>';
const drawn = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(SVG)}`;
const missing = '/no-such-folder';

let page: TestMap;
let dark = false;

beforeEach(() => {
	page = createTestMap();
	// The mock reads `dark` at every call, so a test switches the theme by assigning the variable.
	vi.spyOn(window.prefs, 'getBoolean').mockImplementation(() => dark);
	Object.assign(window, { druvRemotePage: { base: `${missing}/` } });
	dark = false;
	vi.spyOn(console, 'warn').mockReturnValue();
});

afterEach(() => {
	window.druvRemotePage = undefined;
	vi.restoreAllMocks();
});

function addImage(): HTMLImageElement {
	const image = new Image();
	document.body.append(image);
	return image;
}

const path = (image: HTMLImageElement) => new URL(image.src).pathname;
const requests = () => page.sent.filter((message) => String(message).startsWith('commandvalues'));
const answer = (values: object) =>
	page.map.fire('commandvalues', { commandName: '.vyx:ThemeIcon', commandValues: values });

test('an icon that is missing everywhere goes from the branded over the dark to the light one, then hides', async () => {
	const image = addImage();
	const shown: string[] = [];
	// Added before the fallback's own listener, so it notes the failed address before that
	// listener replaces it.
	image.addEventListener('error', () => shown.push(path(image)));
	QFUtil.checkIfImageExists(image);
	image.src = `${missing}/images/branding/dark/lc_a.svg`;
	await expect.poll(() => image.style.display).toBe('none');
	expect(shown).toEqual([
		`${missing}/images/branding/dark/lc_a.svg`,
		`${missing}/images/dark/lc_a.svg`,
		`${missing}/images/lc_a.svg`,
	]);

	// The second call adds no listener and only changes the flag, so this time the image ends with
	// the empty picture instead of being hidden.
	QFUtil.checkIfImageExists(image, true);
	image.src = `${missing}/images/dark/de/lc_b.svg`;
	await expect.poll(() => image.src).toBe(noPicture);
	// The language folder is dropped first and "dark" stays; the light address, which fails next,
	// lies outside the slice.
	expect(shown.slice(3, 5)).toEqual([
		`${missing}/images/dark/de/lc_b.svg`,
		`${missing}/images/dark/lc_b.svg`,
	]);
});

test('an image that was hidden is seen again with another icon', async () => {
	const image = addImage();
	QFUtil.setImage(image, 'lc_a.svg', page.map);
	await expect.poll(() => image.style.display).toBe('none');
	window.druvRemotePage = { images: { 'images/lc_b.svg': drawn } };
	QFUtil.setImage(image, 'lc_b.svg', page.map);
	// No polling here: the hiding is undone in the same call, before the new picture has loaded.
	expect(image.checkVisibility()).toBe(true);
});

test('the engine helps out where our icon is missing: with a bitmap, or with an icon of its theme', async () => {
	const [withBitmap, withPath] = [addImage(), addImage()];
	QFUtil.showEngineImage(withBitmap, { icon: 'lc_a.svg', image: noPicture }, page.map);
	await expect.poll(() => withBitmap.src).toBe(noPicture);
	expect(console.warn).toHaveBeenCalledWith('engine bitmap used for lc_a.svg');

	QFUtil.showEngineImage(withPath, { icon: 'lc_a.svg', iconpath: 'sd/cmd/own.png' }, page.map);
	// The request goes out only after the addresses of lc_a.svg have failed, hence the poll.
	await expect.poll(requests).toEqual(['commandvalues command=.vyx:ThemeIcon?path=sd%2Fcmd%2Fown.png']);
	answer({ path: 'sd/cmd/own.png', svg: SVG });
	expect(withPath.src).toBe(drawn);
});

test('the engine is asked once for an icon, and anew after a dropped connection', () => {
	const [first, second, changed] = [addImage(), addImage(), addImage()];
	for (const image of [first, second, changed]) {
		QFUtil.showEngineImage(image, { iconpath: 'sd/cmd/once.png' }, page.map);
	}
	expect(requests()).toHaveLength(1);
	// Three images wait for one path, which makes one request; the reconnection repeats it once,
	// because images are still waiting, and that gives two.
	page.map.fire('statusindicator', { statusType: 'reconnected' });
	expect(requests()).toHaveLength(2);

	// The image stays among the waiting ones, but it no longer wants this path, so the answer must
	// pass it by.
	QFUtil.setImage(changed, 'user.svg', page.map);
	answer({ path: 'sd/cmd/once.png', svg: SVG });
	expect([first.src, second.src]).toEqual([drawn, drawn]);
	expect(path(changed)).toBe(`${missing}/images/user.svg`);
});

test('an icon that the engine lacks is not asked for again', () => {
	const image = addImage();
	QFUtil.showThemeIcon(image, 'sd/cmd/lacking.png');
	// An answer with neither `svg` nor `image` marks the path as failed. The error is dispatched
	// synchronously, so the image is hidden by the next line.
	answer({ path: 'sd/cmd/lacking.png' });
	expect(image.style.display).toBe('none');
	QFUtil.showThemeIcon(addImage(), 'sd/cmd/lacking.png');
	expect(requests()).toHaveLength(1);
});

test('before there is a document view an icon of the engine fails at once', () => {
	const image = addImage();
	// Without a view nothing is stored for the path, so the later call can still ask. The error
	// handler must not try the theme icon again here, or it would call itself without end.
	app.map = undefined as unknown as DocumentView;
	QFUtil.setEngineBitmapFallback(image, undefined, 'sd/cmd/early.png');
	QFUtil.showThemeIcon(image, 'sd/cmd/early.png');
	expect(image.style.display).toBe('none');
	app.map = page.map;
	QFUtil.showThemeIcon(image, 'sd/cmd/early.png');
	expect(requests()).toHaveLength(1);
});

test('a change of theme shows visible icons at once and the others in portions', () => {
	vi.useFakeTimers();
	const button = document.createElement('button');
	document.body.append(button);
	button.textContent = 'Bold';
	// Never added to the document, so `checkVisibility` is false for them and they change in
	// portions of 20: 20, 40, then the last 5.
	const hidden = Array.from({ length: 45 }, () => document.createElement('button'));
	for (const element of [button, ...hidden]) QFUtil.setImage(element, 'lc_a.svg', page.map);
	// A second icon for the same element updates its entry, so the theme change shows lc_bold.svg
	// and not lc_a.svg.
	QFUtil.setImage(button, 'lc_bold.svg', page.map);
	const inTheme = () => hidden.filter((element) => element.style.backgroundImage.includes('/dark/')).length;

	dark = true;
	page.map.fire('themechanged');
	expect(button.style.backgroundImage).toContain('images/dark/lc_bold.svg');
	const steps = [inTheme()];
	for (let step = 0; step < 3; step++) {
		// Runs just the timers that are due now; the one that a portion sets for the next portion
		// waits for the following step.
		vi.runOnlyPendingTimers();
		steps.push(inTheme());
	}
	expect(steps).toEqual([0, 20, 40, 45]);

	dark = false;
	page.map.fire('themechanged');
	// One portion turns 20 icons light before the theme changes back. The light round must then
	// stop, and the new one covers all 45.
	vi.runOnlyPendingTimers();
	dark = true;
	page.map.fire('themechanged');
	vi.runAllTimers();
	expect(inTheme()).toBe(45);
	vi.useRealTimers();
});

test('forced colours get an icon as mask: the light file, then the dark one if there is one', async () => {
	const setForcedColors = (value: string) =>
		cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] });
	const mask = () => image.style.getPropertyValue('--icon-url');
	const image = addImage();
	QFUtil.publishIconURL(image, 'picture.png');
	expect(mask()).toBe('');
	QFUtil.publishIconURL(image, 'images/dark/lc_a.svg');
	expect(mask()).toBe('url("images/lc_a.svg")');

	vi.spyOn(forcedColorIcons, 'darkIconURL').mockReturnValue(drawn);
	image.src = `${missing}/images/lc_a.svg`;
	await setForcedColors('active');
	try {
		await expect.poll(mask).toContain(drawn);
		vi.spyOn(forcedColorIcons, 'darkIconURL').mockReturnValue(`${missing}/images/dark/lc_b.svg`);
		QFUtil.publishIconURL(image, 'images/dark/lc_b.svg');
		// That a missing dark file leaves the mask alone gives no signal to poll for, so the test
		// allows some time for a wrong change to show.
		await new Promise((resolve) => setTimeout(resolve, 100));
		expect(mask()).toBe('url("images/lc_b.svg")');
	} finally {
		// The emulation belongs to the browser page and would otherwise outlast a failed test.
		await setForcedColors('none');
	}
});

test('a user without a picture, or with one that fails, gets the user icon', async () => {
	const image = addImage();
	window.druvRemotePage = { images: { 'images/user.svg': drawn } };
	QFUtil.setUserImage(image, page.map, 1);
	expect(image.src).toBe(drawn);
	page.map._viewInfo.set(1, {
		id: 1,
		username: 'A',
		userextrainfo: { avatar: `${missing}/a.png` },
	} as never);
	QFUtil.setUserImage(image, page.map, 1);
	expect(path(image)).toBe(`${missing}/a.png`);
	await expect.poll(() => image.src).toBe(drawn);
});

test('the size of a picture is read from its header', () => {
	const size = { width: 1, height: 1 };
	expect(QFUtil.getEngineImageSize({ image: noPicture, iconwidth: 16, iconheight: 16 })).toEqual(size);
	expect(QFUtil.getEngineImageSize({ iconwidth: 16, iconheight: 24 })).toEqual({ width: 16, height: 24 });
	expect(QFUtil.getEngineImageSize({ iconwidth: 16 })).toBeUndefined();
	// In turn: another type, too short, an altered header and no base64. The cut leaves 28
	// characters after the 22 of the prefix, which is 21 bytes, while a PNG's height ends at byte
	// 24.
	const broken = [
		noPicture.replace('png', 'jpeg'),
		noPicture.slice(0, 50),
		noPicture.replace('SUhEUg', 'SVhEUg'),
		'data:image/png;base64,***',
	];
	for (const uri of broken) expect(QFUtil.getPngDataUriSize(uri)).toBeUndefined();
});

test('only pictures of the server are shown', () => {
	window.host = 'wss://server.example';
	window.serviceRoot = '/office';
	const own = ['images/a.svg', '/images/a.svg', drawn, 'blob:x', 'https://server.example/a.png'];
	expect(own.map(ownPicture)).toEqual(own);
	// Another host, the same without a protocol, the server's host under another protocol, and an
	// address that can't be parsed.
	const others = [
		'https://elsewhere.example/a',
		'//elsewhere.example/a',
		'http://server.example/a',
		'http://',
	];
	expect(others.map(ownPicture)).toEqual(others.map(() => ''));
	const image = addImage();
	QFUtil.showEngineImage(image, { image: others[0] }, page.map);
	expect(image.hasAttribute('src')).toBe(false);
});
