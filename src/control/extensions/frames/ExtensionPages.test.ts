import { beforeEach, expect, test } from 'vitest';
import { addTestLayer, createTestMap } from '../../../../test/testMap';
import type { FromExtension } from '../../../protocol/windowMessages/extensionFrames';
import { ExtensionControl } from '../ExtensionControl';
import { ScriptServices } from '../ScriptServices';

beforeEach(() => {
	const { map } = createTestMap();
	document.body.insertAdjacentHTML('beforeend', '<div id="sidebar-dock-wrapper"></div>');
	addTestLayer(map, { recalculateZoomOnResize() {} });
	new ExtensionControl(
		map,
		'notes',
		{ entry: 'data:,' },
		'extensions/notes/',
		new ScriptServices(map),
	).toggle();
});

const frameIn = (place: string) => document.querySelector<HTMLIFrameElement>(`${place} iframe`);

function say(place: string, message: FromExtension): void {
	const { contentWindow: source } = frameIn(place)!;
	window.dispatchEvent(new MessageEvent('message', { source, data: JSON.stringify(message) }));
}

test('a page that opens a dialog as soon as the last one has closed keeps it', async () => {
	say('section', { msgId: 'Extension_ShowDialog', dialogId: 'd0', url: 'first.html' });
	say('dialog', { msgId: 'Extension_DialogClose', value: 1 });
	say('section', { msgId: 'Extension_ShowDialog', dialogId: 'd1', url: 'second.html' });
	// Browsers tell only later that a dialog has closed.
	await new Promise((done) => setTimeout(done, 100));
	expect(frameIn('dialog[open]')?.src).toContain('second.html');
});
