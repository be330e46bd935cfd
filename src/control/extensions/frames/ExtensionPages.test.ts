/*
 * Drives the pages of an extension through a real DOM, with messages sent as the frames' own
 * windows would send them. Setup builds a map, a dock wrapper and a new set of pages for each
 * test. The first test runs a panel through opening, closing and reopening a dialog, then waits,
 * since the late close event is what could harm the second dialog. The other checks how a large
 * template reaches its page.
 */
import { beforeEach, expect, test } from 'vitest';
import { addTestLayer, createTestMap } from '../../../../test/testMap';
import type { FromExtension } from '../../../protocol/windowMessages/extensionFrames';
import { ExtensionControl } from '../ExtensionControl';
import { ScriptServices } from '../ScriptServices';
import { ExtensionPages } from './ExtensionPages';

let pages: ExtensionPages;

beforeEach(() => {
	const { map } = createTestMap();
	// The panel column looks this element up and places itself after it.
	document.body.insertAdjacentHTML('beforeend', '<div id="sidebar-dock-wrapper"></div>');
	addTestLayer(map, { recalculateZoomOnResize() {} });
	const services = new ScriptServices(map);
	const extension = new ExtensionControl(map, 'notes', { entry: 'data:,' }, 'extensions/notes/', services);
	pages = new ExtensionPages(extension, services);
});

const frameIn = (place: string) => document.querySelector<HTMLIFrameElement>(`${place} iframe`);

function say(place: string, message: FromExtension): void {
	const { contentWindow: source } = frameIn(place)!;
	window.dispatchEvent(new MessageEvent('message', { source, data: JSON.stringify(message) }));
}

test('a page that opens a dialog as soon as the last one has closed keeps it', async () => {
	pages.togglePanel();
	say('section', { msgId: 'Extension_ShowDialog', dialogId: 'd0', url: 'first.html' });
	say('dialog', { msgId: 'Extension_DialogClose', value: 1 });
	say('section', { msgId: 'Extension_ShowDialog', dialogId: 'd1', url: 'second.html' });
	// Browsers tell only later that a dialog has closed.
	await new Promise((done) => setTimeout(done, 100));
	expect(frameIn('dialog[open]')?.src).toContain('second.html');
});

test('a page of an add-on opens however much stands in its template', () => {
	// Four characters 10,000 times make 40,000, ten times what the address may hold below.
	const template = { names: 'Ada '.repeat(10_000) };
	// Not awaited: the promise settles only when the dialog closes, which never happens here.
	void pages.showDialog(['names.html', 'Names', template]);
	const { src, name } = frameIn('dialog')!;
	// Servers take no address much longer than that.
	expect(src.length).toBeLessThan(4000);
	expect(JSON.parse(name).template).toEqual(template);
});
