/*
 * Presses keys on a fresh test map and compares what the keyboard handler sent to the server.
 * Messages pile up in `sent`, and `lines()` takes them out in a short form, so a check sees just
 * what came since the last one. Ordinary presses go through `userEvent`; those that need exact
 * codes or modifiers are built by `press()`, which sends no release. State of the document is set
 * by assigning over the map, its layer and `app`, so it has to be in place before the keys are
 * pressed.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { keyTakers } from '../../app/keyTable';
import { PartsPreview } from '../../control/slides/PartsPreview';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { setFeatureFlags } from '../../initialization/featureflags';
import { inputMessages } from '../../layer/tile/messages/inputMessages';
import { cellKeys } from '../../layer/tile/sheets/keys';
import type { TavloTileLayer } from '../../layer/tile/sheets/TavloTileLayer';
import { slideKeys } from '../../layer/tile/slides/keys';
import { VYXKey } from '../../protocol/keys';
import { VYXModifier } from '../../protocol/modifiers';
import type { DocumentView } from '../DocumentView';
import { Keyboard } from './Keyboard';

const { SHIFT, CTRL, ALT } = VYXModifier;

let map: DocumentView;
let sent: (string | Blob)[];
const showViewModeAttention = vi.fn();
/**
 * Engine commands go on to the map and show up in `sent`; other actions, such as 'deletepage', are
 * seen only in the mock's calls.
 */
const dispatch = vi.fn((action: string) => {
	if (action.startsWith('.vyx:')) map.sendVyxCommand(action);
});

// Setting the permission and the focus can send messages, so `sent` is emptied last. The two mocks
// live as long as the module and would carry their calls into the next test if they weren't
// cleared.
beforeEach(() => {
	({ map, sent } = createTestMap({ keyboard: true }));
	setFeatureFlags(Browser);
	addTestLayer(map, {
		...inputMessages,
		_map: map,
		_viewFollowsOwnCursor: () => true,
		isTavlo: () => false,
	});
	Object.assign(map, { _docLoaded: true });
	Object.assign(app.socket, { connected: () => true });
	Object.assign(map.uiManager, { showViewModeAttention });
	showViewModeAttention.mockClear();
	dispatch.mockClear();
	app.dispatcher = { dispatch, dispatchKey: dispatch } as never;
	app.activeDocument = { mouseControl: { flushPendingClick() {} } } as never;
	map.addHandler('keyboard', Keyboard);
	map.initTextInput('text');
	map.setPermission('edit');
	map.focus();
	sent.length = 0;
});

/** "1024" for a key that goes down and "-1024" for one that comes up; other lines without their number. */
function lines(): string[] {
	// Only char=0 and char=13 are cut from a press. One with another character, such as char=32
	// for a space, stays in full and can be told apart.
	return sent.splice(0).map((line) =>
		String(line)
			.replace(/ sequence=\d+\n?$/, '')
			.replace(/^key type=input char=(0|13) key=/, '')
			.replace(/^key type=up char=0 key=/, '-'),
	);
}
const down = (key: number) => String(key);
const tap = (key: number) => [`${key}`, `-${key}`];

// The expected list is complete, so a release missing from it was not sent. Undo needs Z without
// Shift, which is why Ctrl+Shift+Z and Ctrl+Y both come out as Redo. Ctrl+3 has no row among the
// client's commands and goes to the engine.
test.each<[keys: string, expected: string[]]>([
	['{ArrowDown}', tap(VYXKey.DOWN)],
	['{Escape}', tap(VYXKey.ESCAPE)],
	['{Tab}', tap(VYXKey.TAB)],
	['{Enter}', tap(VYXKey.RETURN)],
	['{Shift>}{Enter}{/Shift}', tap(VYXKey.RETURN | SHIFT)],
	['{Shift>}{End}{/Shift}', tap(VYXKey.END | SHIFT)],
	['{Shift>}{F10}{/Shift}', tap(VYXKey.CONTEXTMENU)],
	['{Shift>}A{/Shift}', ['textinput id=0 text=A']],
	['{Backspace}', ['removetextcontext id=0 before=1 after=0']],
	['{F8}', []],
	['{F12}', []],
	['{Shift>}{F12}{/Shift}', tap(VYXKey.F12 | SHIFT)],
	['{Shift>}{F7}{/Shift}', ['vyx .vyx:SpellOnline']],
	['{Meta}', []],
	// The releases of keys held with Ctrl stay here.
	['{Control>}{ArrowRight}{/Control}', [down(VYXKey.RIGHT | CTRL)]],
	['{Control>}{Backspace}{/Control}', [down(VYXKey.BACKSPACE | CTRL)]],
	['{Control>}e{/Control}e', [down(VYXKey.E | CTRL), 'textinput id=0 text=e']],
	['{Shift>}{Control>}{Home}{/Control}{/Shift}', [down(VYXKey.HOME | CTRL | SHIFT)]],
	// Keys without a number of the engine's keep the browser's: 18 is Alt.
	['{Alt>}{F12}{/Alt}', [down(18 | ALT), ...tap(VYXKey.F12 | ALT), '-18']],
	// The client's own
	['{Control>}b{/Control}', ['vyx .vyx:Bold']],
	['{Control>}z{/Control}', ['vyx .vyx:Undo']],
	['{Shift>}{Control>}z{/Shift}y{/Control}', ['vyx .vyx:Redo', 'vyx .vyx:Redo']],
	['{Control>},.k{/Control}', ['vyx .vyx:SubScript', 'vyx .vyx:SuperScript', 'vyx .vyx:HyperlinkDialog']],
	['{Control>}t{/Control}', []],
	['{Control>}3{/Control}', [down(VYXKey.NUM3 | CTRL)]],
	['{F2}', []],
])('%s', async (keys, expected) => {
	await userEvent.keyboard(keys);
	expect(lines()).toEqual(expected);
});

test('Shift and the space bar select a row of a sheet, but not behind the first letter in a cell', async () => {
	// `app` outlives the test, so the cursor has to be put back even when a check fails.
	app.setCursorVisibility(false);
	onTestFinished(() => app.setCursorVisibility(true));
	Object.assign(map._docLayer, { _docType: 'spreadsheet' });
	await userEvent.keyboard('{Shift>} I {/Shift}');
	expect(lines()).toEqual([...tap(VYXKey.SPACE | SHIFT), 'textinput id=0 text=I', 'textinput id=0 text=%20']);
});

test('Shift and the space bar are for the server to judge while it may begin or end the writing of a cell', async () => {
	Object.assign(map._docLayer, { _docType: 'spreadsheet' });
	// While input is due, the press carries char=32 beside the key code, so the server can take it
	// as a space or as the shortcut.
	const isInputDue = vi.spyOn(app.socket.outbox, 'isInputDue', 'get').mockReturnValue(true);
	await userEvent.keyboard('{Shift>} {/Shift}');
	const code = VYXKey.SPACE | SHIFT;
	expect(lines()).toEqual([`key type=input char=32 key=${code}`, `-${code}`]);
	// Once typing was the last input, the space goes out as text even while input is due.
	const isTypingLast = vi.spyOn(app.socket.outbox, 'isTypingLast', 'get').mockReturnValue(true);
	await userEvent.keyboard('{Shift>}I {/Shift}');
	expect(lines()).toEqual(['textinput id=0 text=I', 'textinput id=0 text=%20']);
	isTypingLast.mockReturnValue(false);
	await userEvent.keyboard('{Shift>} {/Shift}');
	expect(lines()).toEqual([`key type=input char=32 key=${code}`, `-${code}`]);
	// With nothing due the client decides alone. The cursor isn't hidden here, unlike in the test
	// before, so the same keys type a space.
	isInputDue.mockReturnValue(false);
	await userEvent.keyboard('{Shift>} {/Shift}');
	expect(lines()).toEqual(['textinput id=0 text=%20']);
});

/** A key that this machine's keyboard can't press; gives whether its default was prevented. */
function press(init: KeyboardEventInit, target: Element = map._textInput._textArea): boolean {
	// The event must bubble to reach the listeners on the container and the document, and must be
	// cancelable, or `defaultPrevented` would stay false. Dispatching is synchronous, so the
	// handlers are done when it returns. The browser types nothing for an event made by a script.
	const event = new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init });
	target.dispatchEvent(event);
	return event.defaultPrevented;
}

test('what AltGr types on Windows is text, and Ctrl with the left Alt is a command', () => {
	// The same press, with the code of P, is made twice; only the Alt key that went down before it
	// tells the two cases apart.
	const p = { key: 'ö', keyCode: 80, ctrlKey: true, altKey: true };
	press({ key: 'AltGraph', keyCode: 18, location: 2, ctrlKey: true, altKey: true });
	// A default that isn't prevented is the sign of text here, since a scripted press leaves no
	// text in `lines()`.
	expect([press(p), lines(), dispatch.mock.lastCall]).toEqual([false, [], undefined]);
	press({ key: 'Alt', keyCode: 18, location: 1, ctrlKey: true, altKey: true });
	// Drops what the press of Alt itself sent.
	lines();
	expect([press(p), dispatch.mock.lastCall]).toEqual([true, ['userlist', undefined]]);
	press({ key: 'q', keyCode: 81, ctrlKey: true, altKey: true });
	expect(lines()).toEqual([down(VYXKey.Q | CTRL | ALT)]);
});

test('a held key comes up once, wherever the focus was when it first went down', async () => {
	await userEvent.keyboard('{ArrowDown>3/}');
	// Three presses and one release: the last `tap` holds the third press and the only release.
	expect(lines()).toEqual([down(VYXKey.DOWN), down(VYXKey.DOWN), ...tap(VYXKey.DOWN)]);
	// Key tips on the page follow Alt, and keep the rest of what the document has used to themselves.
	const onPage = vi.fn();
	document.addEventListener('keydown', ({ key }) => onPage(key), { signal: map.keyboard.signal });
	await userEvent.keyboard('{ArrowDown}{Alt}');
	expect(onPage.mock.calls).toEqual([['Alt']]);
});

test('a tooltip goes when the page is turned', async () => {
	const dismiss = vi.fn();
	map.tooltip = { dismiss, showFor() {}, beginShow() {}, beginHide() {}, renew() {} };
	await userEvent.keyboard('{ArrowDown}{PageDown}');
	expect(dismiss).toHaveBeenCalledOnce();
});

test('a spreadsheet has keys of its own', async () => {
	Object.assign(map._docLayer, {
		_docType: 'spreadsheet',
		_parts: 3,
		_selectedPart: 0,
		canMoveCellCursorHere: () => false,
	});
	// Key takers are asked before the client's own rows, so Ctrl+3 becomes a column width command
	// here instead of going to the engine.
	keyTakers.add('cells', cellKeys(map._docLayer as TavloTileLayer), map.signal);
	const setPart = vi.spyOn(map, 'setPart').mockReturnValue();
	app.setCursorVisibility(false);
	await userEvent.keyboard('{Control>}35{/Control}{Shift>} {/Shift}{Control>}{Alt>}{PageUp}{/Alt}{/Control}');
	expect(lines()).toEqual([
		'vyx .vyx:SetOptimalColumnWidthDirect',
		'commandvalues command=.vyx:ViewRowColumnHeaders',
		'vyx .vyx:Strikeout',
		...tap(VYXKey.SPACE | SHIFT),
		down(18 | CTRL | ALT),
	]);
	// Going back from part 0 of 3 wraps round to the last one, 2.
	expect(setPart).toHaveBeenCalledExactlyOnceWith(2);

	// Where the client can move the cell cursor, the engine gets neither press nor release.
	const moves = vi.fn();
	Object.assign(map._docLayer, {
		canMoveCellCursorHere: () => true,
		canExtendCellSelectionHere: () => true,
		// From right to left, the left arrow is a step of +1 column, hence [1, 0] below; [0, 1] is
		// one row down and [1] one page down.
		isTavloRTL: () => true,
		moveCellCursorHere: moves,
		pageCellSelectionHere: moves,
	});
	await userEvent.keyboard('{ArrowLeft}{ArrowDown}{Shift>}{PageDown}{/Shift}{Home}');
	expect(moves.mock.calls).toEqual([[1, 0], [0, 1], [1]]);
	expect(lines()).toEqual(tap(VYXKey.HOME));
});

test('the slide list has the arrows, Delete and Enter until something is typed', async () => {
	const sorter = new PartsPreview();
	sorter.partsFocused = true;
	vi.spyOn(sorter, '_selectPartRange').mockReturnValue();
	map.addControl(sorter);
	Object.assign(map._docLayer, { _docType: 'presentation', _parts: 5, _selectedPart: 2, _preview: sorter });
	// The mock leaves `_selectedPart` at 2, so ArrowUp asks for 1; End asks for 4, the last of 5,
	// and Ctrl+Home for 0.
	const setPart = vi.spyOn(map, 'setPart').mockReturnValue();
	const clip = vi.spyOn(map._clip, 'setTextSelectionType');
	map.blur();
	await userEvent.keyboard('{ArrowUp}{End}{Shift>}{End}{/Shift}{Delete}{Enter}{Control>}{Home}ca{/Control}');
	map.fire('inputanswered', { inputSequence: app.file.inputSequence });
	expect(setPart.mock.calls).toEqual([[1], [4], [0]]);
	expect(sorter._selectPartRange).toHaveBeenCalledExactlyOnceWith(undefined, 4);
	expect(clip).toHaveBeenCalledExactlyOnceWith('slide');
	// Inserting and copying a slide don't pass through the dispatcher, so they are looked for
	// among the sent lines.
	expect(dispatch.mock.calls.map(([action]) => action)).toEqual(['deletepage', 'selectallslides']);
	const commands = lines().filter((line) => line.startsWith('vyx'));
	expect(commands).toEqual(['vyx .vyx:InsertPage', 'vyx .vyx:CopySlide']);
	// None of these keys moved the focus into the document; the letter that follows does, and
	// still arrives as text.
	expect(map.hasFocus()).toBe(false);
	await userEvent.keyboard('a');
	expect([map.hasFocus(), lines()]).toEqual([true, ['textinput id=0 text=a']]);
});

test('master pages take no text', async () => {
	keyTakers.add('slides', slideKeys, map.signal);
	// This fires no event, so the keys have to find the state in the store when they are pressed.
	map.stateChangeHandler.setItemValue('.vyx:SlideMasterPage', 'true');
	await userEvent.keyboard('a{ArrowDown}{Backspace}');
	expect(lines()).toEqual([]);
});

test('keys that an input method uses stay with it', () => {
	press({ key: 'ArrowDown', keyCode: 40, isComposing: true });
	press({ key: 'Process', keyCode: 229 });
	// Enter comes up here without a press that the engine got, and releases are passed on only for
	// keys noted in `_pressed`.
	map._textInput._textArea.dispatchEvent(
		new KeyboardEvent('keyup', { bubbles: true, key: 'Enter', keyCode: 13 }),
	);
	expect(lines()).toEqual([]);
});

test('on a Mac, Command and Option do what they do there', () => {
	// `Browser` is shared between tests, so the flag is put back even when a check fails;
	// `beforeEach` then sets the feature flags again.
	Browser.mac = true;
	setFeatureFlags(Browser);
	try {
		const command = (key: string, keyCode: number) => press({ key, keyCode, metaKey: true });
		command('z', 90);
		command('b', 66);
		command('Backspace', 8);
		command('ArrowLeft', 37);
		press({ key: 'Backspace', keyCode: 8, altKey: true });
		press({ key: 'ArrowLeft', keyCode: 37, altKey: true });
		// Command takes the place of Ctrl for the client's commands, so the real Ctrl with Z or K
		// reaches the engine as a plain key code.
		press({ key: 'z', keyCode: 90, ctrlKey: true });
		command('k', 75);
		press({ key: 'k', keyCode: 75, ctrlKey: true });
		expect(lines()).toEqual([
			'vyx .vyx:Undo',
			'vyx .vyx:Bold',
			down(VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH),
			down(VYXKey.HOME),
			down(VYXKey.BACKSPACE | CTRL),
			down(VYXKey.LEFT | CTRL),
			down(VYXKey.Z | CTRL),
			'vyx .vyx:HyperlinkDialog',
			down(VYXKey.K | CTRL),
		]);
		// Minimising the window is the system's.
		expect([command('m', 77), lines()]).toEqual([false, []]);
	} finally {
		Browser.mac = false;
	}
});

test('a view that only reads moves, selects and zooms', async () => {
	map.setPermission('readonly');
	// Reading this line also takes it out of `sent`, so the next check starts empty.
	expect(lines()).toEqual(['viewreadonly true']);
	const levels: number[] = [];
	// The level stays at 10 whatever is asked for, so = asks for 11 and - for 9.
	app.zoomControl = { level: 10, zoomTo: (level: number) => levels.push(level) } as never;
	await userEvent.keyboard('a{Enter}{Backspace}{ArrowDown}{Control>}{Home}abz{/Control}=-');
	expect(lines()).toEqual([down(VYXKey.DOWN), down(VYXKey.HOME | CTRL), down(VYXKey.A | CTRL)]);
	expect(levels).toEqual([11, 9]);
	// For the letter, and for Ctrl and B.
	expect(showViewModeAttention).toHaveBeenCalledTimes(2);
	// Readers without a mouse have to get out of the document.
	expect(press({ key: 'Tab', keyCode: 9 })).toBe(false);
});

test('who reads elsewhere is taken back to the caret by a key that does something there', async () => {
	const followUser = vi.fn();
	Object.assign(map, { userList: { followUser } });
	// Replaces the `true` from `beforeEach`: the view now follows something other than its own
	// cursor, and only then is there a way back to test.
	Object.assign(map._docLayer, { _viewId: 1, _viewFollowsOwnCursor: () => false, followNextCursorJump() {} });
	await userEvent.keyboard(
		'{Alt}{Shift>}{Control}{/Shift}{Control>}{Shift}{/Control}{CapsLock}{Escape}{Meta}',
	);
	expect(followUser).not.toHaveBeenCalled();
	await userEvent.keyboard('{Control>}{Delete}{/Control}');
	expect(followUser).toHaveBeenCalledExactlyOnceWith(1, false);
});

test('beside the document, undo works but leaves text fields alone', async () => {
	const button = document.createElement('button');
	const field = document.createElement('input');
	document.body.append(button, field);
	// `_passesShortcutToDocument` refuses text fields, which have an undo of their own, but lets
	// Ctrl+Z through from the button. The arrow is sent from neither, because a plain key goes to
	// the document only when the body is the active element.
	field.focus();
	await userEvent.keyboard('a{Control>}z{/Control}{ArrowLeft}');
	expect(lines()).toEqual([]);
	button.focus();
	await userEvent.keyboard('{Control>}z{/Control}{ArrowLeft}');
	expect(lines()).toEqual(['vyx .vyx:Undo']);
});

test('a letter typed while nothing has the focus is not lost', async () => {
	// With the body active, `_globalKeyEvent` focuses the map and handles the press itself. This
	// happens during keydown, before the browser types, so the letter lands in the text input.
	map.blur();
	await userEvent.keyboard('ab');
	expect(lines()).toEqual(['textinput id=0 text=a', 'textinput id=0 text=b']);
	map.blur();
	await userEvent.keyboard('{Enter}{ArrowLeft}');
	expect(lines()).toEqual([...tap(VYXKey.RETURN), ...tap(VYXKey.LEFT)]);
});

test('the page reloads by keys only when the connection is lost', () => {
	// Sent to the body, F5 doesn't pass the document's container and meets only the listeners on
	// the page.
	const reload = () => press({ key: 'F5', keyCode: 116 }, document.body);
	map._textInput.remove();
	expect(reload()).toBe(true);
	Object.assign(app.socket, { connected: () => false });
	expect(reload()).toBe(false);
});
