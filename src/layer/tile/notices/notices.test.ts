/*
 * Feeds lines to the notice handlers as the server would and checks what comes of them: state of
 * the app, events, notices and messages sent back. The rows are registered once, while the map and
 * its layer are made anew before each test. Most tests go through tell(), which finds the row for
 * a line and runs it on that layer. Those for dropped files and for the document's steps add the
 * methods they need to the layer and call them directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../../test/testMap';
import { addMessages, rowOf } from '../../../app/connection/messageTable';
import { messages as dialogMessages } from '../../../control/painted/feature';
import { app } from '../../../core/app';
import { repairCommand } from '../../../protocol/repair';
import { commands } from '../messages/commands';
import { colorPalettes } from './colorPalettes';
import { documentNotices } from './documentNotices';
import { droppedFiles } from './droppedFiles';
import { noticeMessages } from './messages';

addMessages(noticeMessages, dialogMessages);

let page: TestMap;
beforeEach(() => {
	page = createTestMap();
	addTestLayer(page.map, { _map: page.map, _viewId: 1, ...documentNotices, ...colorPalettes });
	// Room for two pictures only, so that the third hash in the test of dialogs pushes one out.
	Object.assign(app.socket, { TunnelledDialogImageCacheSize: 2 });
});

function tell(line: string, payload?: Uint8Array): void {
	// A line that no registered row takes makes the test throw here, so a missing handler can't
	// pass unnoticed.
	rowOf(line)!.handle(page.map._docLayer, line, payload);
}

test('a report of colours changes only the palettes that it names', () => {
	const palette = (id: string, name: string) => ({ id, name, colors: [[id]] });
	const keys = () => [...app.colorPalettes.keys()];
	app.colorPalettes = new Map();
	// The palette with the id "standard" becomes StandardColors and goes first, though it is
	// second in this list.
	const installed = [palette('7', 'Seven'), palette('standard', ''), palette('1', 'One')];
	tell(`colorpalettes: ${JSON.stringify({ Palettes: installed, DocumentColors: [['red']] })}`);
	expect(keys()).toEqual(['StandardColors', 'palette-7', 'palette-1', 'DocumentColors']);
	tell('colorpalettes: {"ThemeColors":[["blue"]]}');
	expect(keys()).toEqual(['StandardColors', 'palette-7', 'palette-1', 'ThemeColors', 'DocumentColors']);
	// An empty list takes its palettes away, while StandardColors stays. ThemeColors isn't named,
	// so it stays too.
	tell('colorpalettes: {"DocumentColors":[],"Palettes":[]}');
	expect(keys()).toEqual(['StandardColors', 'ThemeColors']);
	const red = { hexCode: 'FF0000', name: 'Red' };
	// Entries that are null or have no hexCode are left out of the names.
	tell(`colorpalettes: ${JSON.stringify({ ColorNames: [null, { name: 'None' }, red] })}`);
	expect(app.colorNames).toEqual([red]);
});

test('the context is told when the component or a structure around the selection is another one', () => {
	const heard: string[] = [];
	app.events.on('contextchange', ({ detail }) => heard.push(`${detail.oldContexts}>${detail.contexts}`));
	// No structure is named yet, so nothing is heard. The repeated line further down is silent as
	// well.
	tell('context: text');
	tell('context: text Text');
	tell('context: text Text');
	tell('context: text Text Table');
	expect(heard).toEqual(['>Text', 'Text>Text,Table']);
});

test('files that were dropped on the window go in at that place, or at the caret', () => {
	const files = 'file:///home/ada/größe.png\nfile:///home/ada/b.png\n';
	// btoa() takes no character above U+00FF and would write "ö" as one byte. Encoding first gives
	// the two bytes of UTF-8 that the handler decodes.
	const base64 = btoa(String.fromCharCode(...new TextEncoder().encode(files)));
	const moved = vi.fn();
	const layer = Object.assign(page.map._docLayer, droppedFiles, { _moveCursorToDropPoint: moved });
	// Without permission to edit, this call neither moves the cursor nor sends anything.
	layer.insertDroppedFiles(10, 20, base64);
	page.map.setPermission('edit');
	layer.insertDroppedFiles(-1, -1, base64);
	expect([moved.mock.calls, page.sent]).toEqual([[], [`insertfilelist\n${files}`]]);
	layer.insertDroppedFiles(10, 20, base64);
	expect(moved).toHaveBeenCalledExactlyOnceWith(10, 20);
});

test('who asks twice for the steps of the document gets one list', async () => {
	const shown: object[] = [];
	class DocumentRepair {
		addTo() {}
		fillActions() {}
		show = () => void shown.push(this);
		isVisible = () => shown.includes(this);
	}
	Object.assign(app.definitions, { documentRepair: async () => ({ DocumentRepair }) });
	const layer = Object.assign(page.map._docLayer, commands);
	const steps = { commandName: repairCommand, commandValues: { steps: [] } };
	// Both calls come before the definition has loaded, so the second can't yet see a list that is
	// shown. The timeout lets the pending promises finish before the count.
	for (let i = 0; i < 2; i++) layer._onCommandValuesMsg(steps);
	await new Promise((done) => setTimeout(done));
	expect(shown).toHaveLength(1);
});

test('recording for everybody is announced by name, or without one', () => {
	// "$&" in a replacement string stands for the matched text, so this name would come out
	// garbled if it were put in as a plain replacement. View 1 is the layer's own and gets no
	// notice; view 3 has no known name.
	page.map._viewInfo.set(2, { username: 'Ada $&' } as never);
	for (const viewId of [1, 2, 3]) tell(`redlinerecordingforallviews: {"viewId":${viewId}}`);
	expect(page.notices).toEqual([
		'Ada $& started recording changes for all users.',
		'Recording changes was started for all users.',
	]);
});

test('pictures of dialogs are kept, and come in order', async () => {
	const canvas = new OffscreenCanvas(3, 2);
	canvas.getContext('2d');
	const png = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
	const painted: string[] = [];
	page.map.on('windowpaint', ({ id, img }) => painted.push(`${id}: ${img?.width}`));

	tell('windowpaint: id=1 hash=a nopng');
	tell('windowpaint: id=2 hash=a', png);
	tell('windowpaint: id=3 hash=a nopng');
	tell('windowpaint: id=4 hash=b', png);
	// With a third one the oldest goes.
	tell('windowpaint: id=5 hash=c', png);
	// The cache holds b and c by now, so a is painted without an image and reported as missing, as
	// it was for id=1.
	tell('windowpaint: id=6 hash=a nopng');
	tell('windowpaint: id=7 hash=c', png);
	// Nine zero bytes are no picture. Nothing is painted for id=8, and id=9 still gets its turn.
	tell('windowpaint: id=8 hash=bad', new Uint8Array(9));
	tell('windowpaint: id=9 hash=c nopng');

	// Pictures are decoded asynchronously. Eight of the nine messages lead to a paint.
	await expect.poll(() => painted.length).toBe(8);
	expect(painted).toEqual(['1: undefined', '2: 3', '3: 3', '4: 3', '5: 3', '6: undefined', '7: 3', '9: 3']);
	expect(page.sent).toEqual([
		'ERROR windowpaint: message assumed PNG for hash a is cached here in the client but not found',
		'ERROR windowpaint: message assumed PNG for hash a is cached here in the client but not found',
		'ERROR windowpaint: message included PNG for hash c even if it was already cached here in the client',
	]);
});
