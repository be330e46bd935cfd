/*
 * Plays the user, the browser and the server against a real map and checks what its clipboard code
 * does. Keys go through the browser's own copy, cut and paste events, while the server's answers
 * are given by hand, chiefly through setTextSelectionHTML, which settles the oldest request still
 * waiting. Results are read in three places: the messages in `sent`, the messages to people in
 * `notices`, and the system's clipboard, which the tests share. After an answer a test awaits
 * settled() before it looks at the clipboard, because the copy ends asynchronously.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { clipboardActions } from './actions';
import { copyByCommand } from './systemClipboard';

const request = 'gettextselection mimetype=text/html,text/plain;charset=utf-8';
const engineCopy = 'vyx .vyx:Copy';

/** A map whose text input has the focus, in a browser that does or doesn't offer the asynchronous clipboard. */
function createEditor(clipboardApiAvailable: boolean): TestMap {
	// Goes before the map is created, since the Clipboard takes this flag over into _takesPromises
	// when it is constructed.
	Browser.clipboardApiAvailable = clipboardApiAvailable;
	const editor = createTestMap();
	editor.map.initTextInput('text');
	addTestLayer(editor.map);
	editor.map.setPermission('edit');
	editor.map.focus();
	// Whatever the setup has sent is dropped, so that a test can compare the whole list, beginning
	// with its own first message.
	editor.sent.length = 0;
	return editor;
}

/** What another program would get from the clipboard. */
async function clipboardContent(): Promise<{ html: string; text: string }> {
	const area = document.createElement('textarea');
	document.body.append(area);
	// With the focus in this field the paste isn't meant for the document: _onPaste returns early
	// and the browser's own event delivers the data.
	area.focus();
	const pasted = new Promise<{ html: string; text: string }>((resolve) => {
		area.addEventListener('paste', ({ clipboardData }) =>
			resolve({
				html: clipboardData?.getData('text/html') ?? '',
				text: clipboardData?.getData('text/plain') ?? '',
			}),
		);
	});
	await userEvent.keyboard('{Control>}v{/Control}');
	area.remove();
	return pasted;
}

/**
 * Without a mock implementation the spy still calls the real method. It is here for its recorded
 * results, the promises that settled() waits for.
 */
const write = vi.spyOn(navigator.clipboard, 'write');

beforeEach(() => {
	// Just these two are faked: the fetch delay and the longest wait pass when a test advances
	// them, while requestAnimationFrame, which settled() needs, goes on running.
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
	vi.spyOn(app.console, 'warn').mockImplementation(() => {});
});
afterEach(() => vi.useRealTimers());

const copy = () => userEvent.keyboard('{Control>}c{/Control}');

/** What has come from the server is on the clipboard, or was refused there. */
async function settled(): Promise<void> {
	// A refused write is one of the cases tested, so a rejection must not end the wait. Without
	// the asynchronous clipboard there may be nothing to wait for here, and the frame below does
	// the work.
	await Promise.allSettled(write.mock.results.map(({ value }) => value));
	// What _write and _copyOnArrival do after the promise, such as falling back on copyByCommand
	// or keeping the content, gets a frame to finish.
	await new Promise(requestAnimationFrame);
}

test.each([
	['waits for the promised content', true],
	['is written as the content arrives', false],
])('Ctrl+C once is enough right after selecting: the clipboard %s', async (_how, clipboardApiAvailable) => {
	const { map, sent, notices } = createEditor(clipboardApiAvailable);
	map._clip.setTextSelectionType('text');
	// In the second round a fetch is already planned, but the faked time stands still and the copy
	// cancels its timer. So one request leaves in both rounds.
	await copy();
	expect(sent).toEqual([request, engineCopy]);
	// The flag in the text tells the rounds apart: "word true" left over on the clipboard can't
	// pass for "word false".
	map._clip.setTextSelectionHTML('<b>word</b>', `word ${clipboardApiAvailable}`);
	await settled();
	const content = await clipboardContent();
	expect(content.text).toBe(`word ${clipboardApiAvailable}`);
	expect(content.html).toMatch(/<b data-vexa-origin="[^"]+">word<\/b>/);
	expect(notices).toEqual([]);
});

test.each([true, false])('copying nothing leaves the clipboard as it is', async (clipboardApiAvailable) => {
	const { map, notices } = createEditor(clipboardApiAvailable);
	// No request is waiting, so this becomes the content at hand, and the first copy takes it
	// without asking the server.
	map._clip.setTextSelectionHTML('kept', 'kept');
	await copy();
	// Drops the content at hand. The second copy therefore has to ask, and gets the empty answer
	// below, for which _write returns before it writes or tells anything.
	map._clip.clearSelection();
	await copy();
	map._clip.setTextSelectionHTML('', '');
	await settled();
	expect((await clipboardContent()).text).toBe('kept');
	expect(notices).toEqual([]);
});

test('a page that may not write to the clipboard still copies', async () => {
	const { map } = createEditor(true);
	// After the refusal _write gives up promises for this Clipboard and puts the same content on
	// the clipboard with copyByCommand, so the user needn't copy twice.
	write.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'));
	map._clip.setTextSelectionType('text');
	await copy();
	map._clip.setTextSelectionHTML('framed', 'framed');
	await settled();
	expect((await clipboardContent()).text).toBe('framed');
});

test('without the asynchronous clipboard the content is fetched ahead, and again when it changes', async () => {
	const { map, sent } = createEditor(false);
	map._clip.setTextSelectionType('text');
	// The second call clears the timer of the first, which is why 100 ms later there is one
	// request and not two.
	map._clip.setTextSelectionType('text');
	vi.advanceTimersByTime(100);
	expect(sent).toEqual([request]);
	map._clip.setTextSelectionHTML('<i>old</i>', 'old');
	// The fetched content has to be kept before the state changes, because a change is ignored as
	// long as no content is at hand.
	await settled();
	map.fire('commandstatechanged', { commandName: '.vyx:Bold', state: 'true' });
	vi.advanceTimersByTime(100);
	expect(sent).toEqual([request, request]);
	map._clip.setTextSelectionHTML('<b>new</b>', 'new');
	await settled();
	await copy();
	expect((await clipboardContent()).text).toBe('new');
	// Two requests came from the fetching ahead. The copy adds none, as it finds "new" at hand.
	expect(sent.slice(2)).toEqual([engineCopy]);
});

test.each<[string, (map: TestMap['map']) => void]>([
	[
		'with the view',
		(map) => {
			// When the rejected request is handled, no engine copy is left to stand in for the
			// content, so the copy fails and puts no mark on the clipboard.
			map.fire('viewreplaced');
			map.fire('statusindicator', { statusType: 'reconnected' });
		},
	],
	['on the server', () => vi.advanceTimersByTime(30_000)],
])('an answer that was lost %s is not waited for', async (_where, lose) => {
	const { map, sent } = createEditor(true);
	map._clip.setTextSelectionType('text');
	await copy();
	lose(map);
	await settled();
	await userEvent.keyboard('{Control>}v{/Control}');
	expect(sent).not.toContain('vyx .vyx:Paste');
	map._clip.setTextSelectionType('text');
	await copy();
	map._clip.setTextSelectionHTML('after', 'after');
	await settled();
	expect((await clipboardContent()).text).toBe('after');
});

test('a cut whose content was lost with the line is pasted from the engine, until something else is copied', async () => {
	const { map, sent, notices } = createEditor(true);
	map._clip.setTextSelectionType('text');
	await userEvent.keyboard('{Control>}x{/Control}');
	map.fire('statusindicator', { statusType: 'reconnected' });
	await settled();
	expect(notices).toEqual([]);
	sent.length = 0;
	await userEvent.keyboard('{Control>}v{/Control}');
	expect(sent.splice(0)).toEqual(['vyx .vyx:Paste']);
	await navigator.clipboard.writeText('foreign');
	await userEvent.keyboard('{Control>}v{/Control}');
	expect(sent).toEqual([expect.any(Blob)]);
});

test('cutting asks for the content before the text goes; a reading view only copies', async () => {
	const { map, sent } = createEditor(true);
	map._clip.setTextSelectionType('text');
	await userEvent.keyboard('{Control>}x{/Control}');
	expect(sent).toEqual([request, 'vyx .vyx:Cut']);
	map.setPermission('readonly');
	await userEvent.keyboard('{Control>}x{/Control}');
	// Without edit mode _copy turns the cut into a copy, so the text stays. The first two messages
	// are those of the cut before.
	expect(sent.slice(2)).toEqual([request, engineCopy]);
});

test('what this view has copied is pasted from the engine, until the clipboard has something else', async () => {
	const { map, sent } = createEditor(true);
	const paste = () => userEvent.keyboard('{Control>}v{/Control}');
	await navigator.clipboard.writeText('before');
	map._clip.setTextSelectionType('text');
	await copy();
	// The answer is still missing, so a copy is under way and the paste goes to the engine, along
	// with what the event finds on the clipboard.
	await paste();
	// If nothing was selected, the engine pastes that.
	const before = '{"text/plain":{"type":"string","value":"before"}}';
	expect(sent.splice(0)).toEqual([request, engineCopy, `vyx .vyx:Paste ${before}`]);
	map._clip.setTextSelectionHTML('new', 'new');
	await settled();
	await paste();
	expect(sent.splice(0)).toEqual(['vyx .vyx:Paste']);
	// Nothing is selected in between.
	await copy();
	// The empty answer takes the second copy's origin off the list again. The first one's is last
	// once more and matches the mark still on the clipboard.
	map._clip.setTextSelectionHTML('', '');
	await settled();
	sent.length = 0;
	await paste();
	expect(sent.splice(0)).toEqual(['vyx .vyx:Paste']);
	copyByCommand({ html: '<b>foreign</b>', text: 'foreign' });
	await paste();
	expect(sent).toEqual([expect.any(Blob)]);

	// The engine of another session has nothing.
	await copy();
	map._clip.setTextSelectionHTML('<i>old</i>', 'old');
	await settled();
	// The mark on the clipboard stays, but the list of engine copies is now empty, so the HTML
	// itself is sent.
	map.fire('viewreplaced');
	sent.length = 0;
	await paste();
	expect(sent).toEqual([expect.any(Blob)]);
});

test('a host may forbid copying', async () => {
	const { map, sent, notices } = createEditor(true);
	map.fire('wopiprops', { DisableCopy: true });
	map._clip.setTextSelectionType('text');
	await userEvent.keyboard('{Control>}x{/Control}');
	// The check comes before everything else in _copy: neither the request nor the cut leaves, and
	// the text stays in the document.
	expect(sent).toEqual([]);
	expect(notices).toHaveLength(1);
});

test('pasting sends what the clipboard has, HTML before text, and leaves fields to the browser', async () => {
	const { map, sent } = createEditor(false);
	const pasted = async () => {
		await userEvent.keyboard('{Control>}v{/Control}');
		// Gives undefined when nothing was sent, which is what the field and the reading view are
		// expected to show.
		const message = sent.pop();
		return message instanceof Blob ? message.text() : message;
	};
	copyByCommand({ html: '<b>grün</b>', text: 'grün' });
	expect(await pasted()).toBe('paste mimetype=text/html\n<b>grün</b>');
	copyByCommand({ html: '', text: 'grün' });
	expect(await pasted()).toBe('paste mimetype=text/plain;charset=utf-8\ngrün');

	const field = document.createElement('input');
	document.body.append(field);
	field.focus();
	expect(await pasted()).toBeUndefined();
	expect(field.value).toBe('grün');

	map.focus();
	map.setPermission('readonly');
	expect(await pasted()).toBeUndefined();
});

test('a native app gets what is pasted as text', async () => {
	const { map, sent } = createEditor(true);
	window.ThisIsAnApp = true;
	const data = new DataTransfer();
	data.setData('text/plain', 'grün');
	map._clip.dataTransferToDocument(data);
	// _paste has looked at the flag before the call above returns, so it can be reset while the
	// content is still being read.
	window.ThisIsAnApp = undefined;
	await expect.poll(() => sent).toEqual(['paste mimetype=text/plain;charset=utf-8\nZ3LDvG4=']);
});

test("only the clipboard's own commands are carried out here", () => {
	const { map, sent } = createEditor(true);
	map._clip.setTextSelectionType('text');
	expect(map._clip.filterExecCopyPaste('.vyx:Bold')).toBe(false);
	expect(map._clip.filterExecCopyPaste('.vyx:Copy')).toBe(true);
	expect(sent).toEqual([request, engineCopy]);
});

const png = new File(['PNG'], 'a.png', { type: 'image/png' });
const video = new File(['MP4'], 'a.mp4', { type: 'video/mp4' });
/**
 * One image and no text, which isHtmlImage accepts. The file is then preferred to the HTML;
 * "<b>a</b>" has no image, and there the HTML wins.
 */
const onlyPicture = '<meta charset="utf-8"><img src="http://example.com/a.png">';

test.each<[string, { html?: string; text?: string; files?: File[] }, string[]]>([
	['a picture', { files: [png] }, ['paste mimetype=image/png\nPNG']],
	['a picture from a page', { html: onlyPicture, files: [png] }, ['paste mimetype=image/png\nPNG']],
	['a text with its picture', { html: '<b>a</b>', files: [png] }, ['paste mimetype=text/html\n<b>a</b>']],
	['two files', { text: '/a.png', files: [png, video] }, ['paste mimetype=image/png\nPNG', 'upload a.mp4']],
])('dropped on the document: %s', async (_, { html, text, files = [] }, expected) => {
	const { map, sent } = createEditor(true);
	const data = new DataTransfer();
	if (html) data.setData('text/html', html);
	if (text) data.setData('text/plain', text);
	for (const file of files) data.items.add(file);
	const uploads: string[] = [];
	// The video is no image, so it is handed over by this event instead of being sent. The
	// picture, with its 3 bytes far below LARGEST_PASTE, is pasted directly.
	map.on('insertmultimedia', ({ file }) => uploads.push(`upload ${(file as File).name}`));
	map._clip.dataTransferToDocument(data);
	const pasted = await Promise.all(sent.map((message) => (message as Blob).text()));
	expect([...pasted, ...uploads]).toEqual(expected);
});

test('merging takes over the format of the new place, for one paste', async () => {
	const { map, sent } = createEditor(true);
	const item = new ClipboardItem({ 'text/html': new Blob(['<b>a</b>'], { type: 'text/html' }) });
	// Both pastes read this same item, so their headers can differ in nothing but the merge
	// request.
	vi.spyOn(map._clip, '_readClipboardItems').mockResolvedValue([item]);
	clipboardActions.find(([name]) => name === 'paste-merged')![1]();
	// The first paste must have taken the merge request before the second starts, as both read the
	// clipboard asynchronously.
	await expect.poll(() => sent).toHaveLength(1);
	map._clip.filterExecCopyPaste('.vyx:Paste');
	await expect.poll(() => sent).toHaveLength(2);
	const headers = sent.map(async (message) => (await (message as Blob).text()).split('\n')[0]);
	expect(await Promise.all(headers)).toEqual([
		'paste mimetype=text/html merge=true',
		'paste mimetype=text/html',
	]);
});

test('Markdown is copied as plain text', async () => {
	const { map, sent } = createEditor(true);
	map._clip.filterExecCopyPaste('copy-markdown');
	// No copy command for the engine follows, as Markdown goes straight to _write, without HTML
	// and without a mark of origin.
	expect(sent).toEqual(['gettextselection mimetype=text/markdown']);
	map._clip.setTextSelectionHTML('', '**a**');
	await settled();
	expect(await clipboardContent()).toEqual({ html: '', text: '**a**' });
});

test('an object that is selected takes no content away from a copy that waits', async () => {
	const { map, notices } = createEditor(true);
	map._clip.setTextSelectionType('text');
	await copy();
	// This clears the selection and any content at hand, but not the queue of requests, so the
	// next answer still reaches the copy.
	map._clip.onComplexSelection('');
	map._clip.setTextSelectionHTML('waited for', 'waited for');
	await settled();
	expect((await clipboardContent()).text).toBe('waited for');
	await copy();
	map._clip.refuseContent();
	// The refusal rejects the second copy's request and gives one notice. That there is just one
	// shows that the first copy ended without any.
	await expect.poll(() => notices).toHaveLength(1);
});
