/*
 * Exercises the shared helpers through the joined `QFUtil` object, for the most part on real
 * elements of the page. A new test map is made before each test, and the tests set its permission,
 * file name and flags directly to reach the case they want. Spies stand in where a call would open
 * a picker or send a command.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import type { Preferences } from '../initialization/preferences';
import type { DocumentView } from '../map/DocumentView';
import { QFUtil } from './QFUtil';

let map: DocumentView;

beforeEach(() => {
	({ map } = createTestMap());
});

test('the colours of views go round, and keep their leading zeros', () => {
	// The ids 8 and -1 must land on the same colour. The last colour has a red part of 0, which
	// would come out too short if the hex digits weren't padded.
	const colors = [0, 8, -1, 4].map((viewId) => QFUtil.rgbToHex(QFUtil.getViewIdColor(viewId)));
	expect(colors).toEqual(['#116ade', '#916e00', '#916e00', '#007f76']);
});

test('rectangles', () => {
	// The first rectangle ends at x = 10, where the second begins: a shared edge alone is no
	// intersection.
	expect(QFUtil._getIntersectionRectangle([0, 0, 10, 10], [10, 0, 10, 10])).toBeUndefined();
	expect(QFUtil._getIntersectionRectangle([0, 0, 10, 10], [5, 5, 10, 10])).toEqual([5, 5, 5, 5]);
	// The text holds x, y, width and height, so the far corner is 10 + 30 = 40 and -20 + 40 = 20.
	expect(String(QFUtil.stringToBounds('10, -20, 30, 40'))).toBe('[Point(10, -20), Point(40, 20)]');
	const [corners] = QFUtil.stringToRectangles('10, 20, 30, 40');
	// The corners with the larger y (20 + 40 = 60) come first, and in each pair the left one is
	// ahead of the right one.
	expect(corners.map(({ x, y }) => [x, y])).toEqual([
		[10, 60],
		[40, 60],
		[10, 20],
		[40, 20],
	]);
	expect(QFUtil.stringToRectangles('EMPTY')).toEqual([]);
	// Shared edges still count as contained. Moved by 1, the inner rectangle ends at 11, beyond
	// the outer edge at 10.
	expect(QFUtil.containsDOMRect(new DOMRect(0, 0, 10, 10), new DOMRect(0, 5, 10, 5))).toBe(true);
	expect(QFUtil.containsDOMRect(new DOMRect(0, 0, 10, 10), new DOMRect(1, 5, 10, 5))).toBe(false);
});

test('a widget is found in the description of its dialog, depth first', () => {
	interface Widget {
		id: string;
		at?: number;
		children?: Widget[];
	}
	const tree: Widget = {
		id: 'a',
		children: [
			{ id: 'b', children: [{ id: 'd', at: 1 }] },
			{ id: 'd', at: 2 },
		],
	};
	expect(QFUtil.findItemWithAttributeRecursive(tree, 'id', 'a')).toBe(tree);
	// The nested "d" wins over the one nearer to the root, because the branch of "b" is searched
	// to its end first.
	expect(QFUtil.findItemWithAttributeRecursive(tree, 'id', 'd')).toEqual({ id: 'd', at: 1 });
	// Here the direct children count: the "d" inside "b" doesn't make index 0 the answer.
	expect(QFUtil.findIndexInParentByAttribute(tree, 'id', 'd')).toBe(1);
	expect(QFUtil.findIndexInParentByAttribute({}, 'id', 'd')).toBe(-1);
});

test.each([
	['archive.tar.gz', 'archive.tar_1.gz', false],
	['notes', 'notes_1', false],
	['a.fodt', 'a_1.fodt', true],
	['a.ODT', 'a_1.ODT', false],
])('%s gets a suffix as %s; it is an open format: %s', (name, renamed, isOpen) => {
	map.wopi.BaseFileName = name;
	// The suffix goes before the last dot alone, or to the end when there is none.
	expect(QFUtil.generateNewFileName(name, '_1')).toBe(renamed);
	expect(QFUtil.isFileODF(map)).toBe(isOpen);
});

test('a file picker opens the input of its name, and in the desktop app asks the engine', () => {
	const input = document.createElement('input');
	Object.assign(input, { type: 'file', id: 'insertgraphic' });
	document.body.append(input);
	// Counts the calls and keeps the browser from opening a picker of its own.
	const click = vi.spyOn(input, 'click').mockReturnValue();
	// Who only reads has nothing to choose a file for.
	const hint = vi.fn();
	Object.assign(map, { uiManager: { showViewModeAttention: hint } });
	QFUtil.openFilePicker('insertgraphic');
	// The map hasn't been given the permission to edit yet, so the call ends with the hint and the
	// input stays untouched.
	expect([hint.mock.calls.length, click.mock.calls.length]).toEqual([1, 0]);
	map.setPermission('edit');
	QFUtil.openFilePicker('insertgraphic');
	expect(click).toHaveBeenCalledOnce();
	// The input was made without `accept`, so the list of types is filled in by the call itself.
	expect(input.accept.split(',')).toHaveLength(31);

	const error = vi.spyOn(console, 'error').mockReturnValue();
	QFUtil.openFilePicker('none');
	expect(error).toHaveBeenCalledWith('openFilePicker: no input element "none"');

	const send = vi.spyOn(map, 'sendVyxCommand').mockReturnValue();
	vi.spyOn(window.mode, 'isOVDesktop').mockReturnValue(true);
	QFUtil.openFilePicker('insertgraphic');
	expect(send).toHaveBeenCalledWith('.vyx:InsertGraphic');
	// `window.mode` and `console` outlive this test: left mocked, they would make later tests run
	// as the desktop app.
	vi.restoreAllMocks();
});

test('an element that leaves the page is noticed once, one that moves is not', async () => {
	const element = document.createElement('p');
	document.body.append(element);
	const onRemoved = vi.fn();
	QFUtil.onRemoveHTMLElement(element, onRemoved);
	// Appending an element that is in the page already takes it out and puts it back within one
	// step. When the microtask below runs, it is connected again, so this mustn't count as a
	// removal.
	document.getElementById('map')!.append(element);
	await Promise.resolve();
	expect(onRemoved).not.toHaveBeenCalled();
	// The parent goes, not the element itself: leaving the page along with an ancestor counts too.
	element.parentElement!.remove();
	document.body.append(document.createElement('p'));
	await Promise.resolve();
	// One more change to the page after the removal, which would show a callback that is still
	// listening.
	document.body.append(document.createElement('p'));
	await Promise.resolve();
	expect(onRemoved).toHaveBeenCalledOnce();
});

test('markup from outside loses what is dangerous', async () => {
	// `sanitize` answers synchronously, so what it needs has to be loaded beforehand.
	await QFUtil.loadSanitizer();
	const html =
		'<b onclick="x()" style="color: red">a</b><script>x()</script><img src="x" alt="b" onerror="x()">';
	expect(QFUtil.sanitize(html)).toBe('<b>a</b><img alt="b">');
	// Without the "svg" argument a drawing is dropped with all it contains, while the text next to
	// it stays.
	expect(QFUtil.sanitize('<svg><g></g></svg>a')).toBe('a');
	// Nothing that others write has its readers call elsewhere.
	const callers = [
		'<style>@import "//x.example"</style>',
		'<form action="//x.example"></form>',
		'<link rel="stylesheet" href="//x.example">',
		'<iframe src="//x.example"></iframe>',
	];
	expect(QFUtil.sanitize(`<i>a</i>${callers.join('')}`)).toBe('<i>a</i>');
	const elements =
		'<table background="//x.example"></table><video poster="//x.example" src="//x.example"></video>';
	// Only the addresses matter here: whether the table and the video themselves remain is left
	// open.
	expect(QFUtil.sanitize(elements)).not.toContain('x.example');
	const slide =
		'<svg><g tzk:slide="1" other="1"><foreignObject><p onclick="x()">a</p><script>x()</script></foreignObject></g></svg>';
	expect(QFUtil.sanitize(slide, 'svg')).toBe(
		'<svg><g tzk:slide="1"><foreignObject><p>a</p></foreignObject></g></svg>',
	);
	expect(QFUtil.escapeHtml('a & <b> "c"\u00a0')).toBe('a &amp; &lt;b&gt; "c"&nbsp;');
});

test('a pasted text comes without its format, and can be undone', () => {
	const field = document.createElement('div');
	field.contentEditable = 'true';
	field.addEventListener('paste', QFUtil.onPastePlainText);
	document.body.append(field);
	field.focus();
	const clipboardData = new DataTransfer();
	clipboardData.setData('text/plain', 'a <b>');
	clipboardData.setData('text/html', '<b>a</b>');
	// The browser inserts nothing for a paste event made by script, so the text found below comes
	// from the listener. Without `cancelable`, `defaultPrevented` would stay false.
	const paste = new ClipboardEvent('paste', { clipboardData, cancelable: true });
	field.dispatchEvent(paste);
	expect(paste.defaultPrevented).toBe(true);
	expect(field.innerHTML).toBe('a &lt;b&gt;');
});

test('a drag over comments carries their texts alone', () => {
	const cards = document.createElement('div');
	cards.innerHTML = ['one', 'two']
		.map((text) => `<div>Author<p class="text"><i>${text}</i></p></div>`)
		.join('');
	document.body.append(cards);
	QFUtil.dragSelectionOnly(cards, '.text');
	const drag = (selected: Node) => {
		document.getSelection()!.selectAllChildren(selected);
		const dataTransfer = new DataTransfer();
		// Stands for what a browser may have put into the drag already. The types expected below
		// show that it must be gone.
		dataTransfer.setData('text/uri-list', 'https://a.example');
		cards.dispatchEvent(new DragEvent('dragstart', { dataTransfer }));
		expect(dataTransfer.types).toEqual(['text/plain', 'text/html']);
		return dataTransfer.getData('text/html');
	};
	// Across several cards each text gets a paragraph of its own, without the author. A selection
	// within one text, as in the next line, comes without that wrapping.
	expect(drag(cards)).toBe('<p><i>one</i></p><p><i>two</i></p>');
	expect(drag(cards.querySelector('.text')!)).toBe('<i>one</i>');
});

test('the logo tells what it is and where it leads', async () => {
	const logo = document.createElement('a');
	QFUtil.syncDocumentLogoAriaLabel(logo);
	expect(logo.ariaLabel).toBe('file type icon');
	logo.setAttribute('data-vexatip', 'Pennar');
	logo.href = 'https://a.example';
	// The label follows changes of the attributes only after a while, hence the polling.
	await expect.poll(() => logo.ariaLabel).toBe('Pennar website, opens in new tab');
	logo.removeAttribute('href');
	await expect.poll(() => logo.ariaLabel).toBe('Pennar');

	const show = vi.fn();
	QFUtil.openTemplatesFromDocumentLogo(logo, map);
	// There is no backstage view yet, so this click does nothing. The two calls counted at the end
	// come from the second click and the space key.
	logo.click();
	map.backstageView = { show, hide: vi.fn(), toggle: vi.fn(), isOpen: () => false };
	logo.click();
	logo.dispatchEvent(new KeyboardEvent('keydown', { key: ' ', cancelable: true }));
	expect(show.mock.calls).toEqual([['new'], ['new']]);
});

test('the assistant is there for who can use it or set it up', () => {
	const preferences = { canPersist: true, getBoolean: () => false };
	window.prefs = preferences as unknown as Preferences;
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(false);
	window.wopiSettingBaseUrl = 'https://a.example';
	// An address for the settings isn't enough as long as no assistant is defined.
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(false);
	app.definitions.aiAssistant = async () => {};
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(true);
	map.wopi.DisableAISettings = true;
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(false);
	// Once it is configured, the assistant is available even though its settings are disabled.
	map.isAIConfigured = true;
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(true);
	// The stubbed preferences answer false to every question, and still the assistant counts as
	// on.
	expect(QFUtil.isAIAssistantOn(map)).toBe(true);
	map.wopi.IsAnonymousUser = true;
	expect(QFUtil.isAIAssistantAvailable(map)).toBe(false);
	preferences.canPersist = false;
	window.ThisIsAnApp = true;
	expect(QFUtil.canOpenSettings()).toBe(false);
	window.ThisIsAnApp = undefined;
});
