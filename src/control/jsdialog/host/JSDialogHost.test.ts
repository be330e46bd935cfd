/*
 * Runs the host of dialog windows against a test map and checks where the focus ends up, what is
 * sent to the server and which windows remain. Windows are opened, updated and closed by events of
 * the map, as in use, and people's part is played by clicks, key events and focus calls. Each test
 * starts with a new map, layouting service and host, and with a button outside that has the focus,
 * which is the place to return to. Focus mostly moves in layouting tasks, so tests wait for
 * `settled` before they look at it; where one doesn't wait, the move has to be immediate.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { addWidgets } from '../builder/widgetTable';
import type { OpenedWindow } from '../events';
import { firstWidgets } from '../widgets';
import { JSDialogHost } from './JSDialogHost';
import { GetPopoutWindow } from './popoutWindows';

addWidgets(firstWidgets);

let host: JSDialogHost;
let sent: (string | Blob)[];
let outside: HTMLButtonElement;

beforeEach(() => {
	const test = createTestMap();
	sent = test.sent;
	app.layoutingService = new LayoutingService();
	// Other tests run beside this one.
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	host = new JSDialogHost().addTo(test.map);
	outside = document.createElement('button');
	document.body.append(outside);
	outside.focus();
});

/**
 * `more` overrides the defaults, but the result is looked up as '7' in any case: a caller that
 * passes another id must not use it as the container of the new window.
 */
function open(children: WidgetJSON[], more: Partial<OpenedWindow> = {}): HTMLElement {
	const data: OpenedWindow = {
		id: 7,
		jsontype: 'dialog',
		type: 'dialog',
		title: 'T',
		hasClose: true,
		children,
	};
	app.map.fire('jsdialog', { data: { ...data, ...more } });
	return document.getElementById('7')!;
}

const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
const press = (id: string) => document.getElementById(id)!.click();
const edit = (id: string, text = ''): WidgetJSON => ({ type: 'edit', id, text });

test('a window is there at once, its opener has a turn, and then it gets the focus', async () => {
	const order: string[] = [];
	const container = open([edit('a'), edit('b')]);
	container.addEventListener('focusin', () => order.push('focus'));
	// Queued only after `open` has returned, and still it has to run before the focus moves.
	app.layoutingService.appendLayoutingTask(() => order.push('opener'));
	expect(container.querySelector('#b-input')).not.toBeNull();
	await settled();
	expect(order).toEqual(['opener', 'focus']);
	expect(document.activeElement?.id).toBe('a-input');

	// Opened with the number 7 and closed with the text '7': the host keeps its windows by their
	// ids as text.
	app.map.fire('jsdialog', { data: { id: '7', jsontype: 'dialog', action: 'close' } });
	await settled();
	expect(document.activeElement).toBe(outside);
});

test('whoever writes goes on behind a notice that nobody asked for, until they pause', () => {
	vi.useFakeTimers();
	onTestFinished(() => void vi.useRealTimers());
	const field = document.createElement('textarea');
	document.body.append(field);
	field.focus();
	const write = () => field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true }));
	write();
	// An id that isn't all digits marks a window of the client's own. For a server window, or one
	// with a text field in it, the host wouldn't wait for a pause.
	const notice: Partial<OpenedWindow> = { id: 'notice', type: 'modalpopup', init_focus_id: 'ok' };
	open([{ type: 'pushbutton', id: 'ok', text: 'OK' }], notice);
	vi.advanceTimersByTime(900);
	// Writing at 0 and at 900 ms moves the end of the pause from 1000 to 1900. At 1800 the field
	// still has the focus, at 2000 the button has it.
	write();
	vi.advanceTimersByTime(900);
	expect(document.activeElement).toBe(field);
	vi.advanceTimersByTime(200);
	expect(document.activeElement?.textContent).toBe('OK');
});

test('an update keeps the focus, and ends what the old widget listened to', async () => {
	let heard = 0;
	const listening: WidgetJSON = { type: 'test-listener', id: 'ears' };
	addWidgets([
		[
			'test-listener',
			(parent, data, builder) => {
				builder._createIdentifiable('input', '', parent, data);
				// Bound to the builder's signal, so it must end when an update replaces the
				// widget. If the old listener stayed, one zoom would count 2 instead of 1.
				app.map.on('zoomend', () => heard++, builder.signal);
				return false;
			},
		],
	]);
	const container = open([listening, edit('b')]);
	await settled();
	const update = (control: WidgetJSON) =>
		app.map.fire('jsdialogupdate', { data: { id: 7, jsontype: 'dialog', action: 'update', control } });
	container.querySelector<HTMLElement>('#b-input')!.focus();
	update(edit('b', 'new'));
	update(listening);
	// An update for a widget that isn't there must disturb neither the focus nor the other
	// widgets.
	update({ type: 'edit', id: 'unknown' });
	await settled();
	expect(document.activeElement).toMatchObject({ id: 'b-input', value: 'new' });
	app.map.fire('zoomend');
	expect(heard).toBe(1);
	host.closeAll();
	app.map.fire('zoomend');
	expect(heard).toBe(1);
});

test('who comes back to a text with formats goes on at the caret', async () => {
	const comment = document.createElement('div');
	comment.contentEditable = 'true';
	comment.textContent = 'Draft comment';
	document.body.append(comment);
	comment.focus();
	// Offset 5 is just behind "Draft". Focus alone wouldn't prove that the caret is restored, so
	// the offset is compared at the end.
	getSelection()!.collapse(comment.firstChild, 5);
	open([edit('a')]);
	await settled();
	expect(document.activeElement?.id).toBe('a-input');
	app.map.fire('jsdialog', { data: { id: 7, jsontype: 'dialog', action: 'close' } });
	await settled();
	expect([document.activeElement, getSelection()!.focusOffset]).toEqual([comment, 5]);
	comment.remove();
});

test('the focus goes back to where it was, whatever has become of that place', async () => {
	const close = (id: string | number) =>
		app.map.fire('jsdialog', { data: { id, jsontype: 'dialog', action: 'close' } });
	const container = open([edit('a'), edit('b')]);
	await settled();
	container.querySelector<HTMLElement>('#b-input')!.focus();
	// Window 8 is opened from 7, and 9 from 8. When 8 closes first, 9 takes over its opener and
	// place of return, so closing 9 leads to 7.
	open([edit('b')], { id: 8, type: 'dropdown' });
	await settled();
	open([edit('c')], { id: 9, type: 'modalpopup' });
	await settled();
	expect(document.activeElement?.id).toBe('c-input');
	const control = edit('b', 'new');
	// Replaces the field that 7 remembers as its last focus. The host then has to find the new one
	// by its id.
	app.map.fire('jsdialogupdate', { data: { id: 7, jsontype: 'dialog', action: 'update', control } });
	// A menu goes before the question that it has asked.
	close(8);
	await settled();
	expect(document.activeElement?.id).toBe('c-input');
	close(9);
	await settled();
	expect(document.activeElement).toBe(container.querySelector('#b-input'));
	expect(document.activeElement).toHaveProperty('value', 'new');

	// The place of return is gone and nothing stands in for it, so the host falls back to the
	// focus of the map.
	outside.replaceWith(document.createElement('hr'));
	host.handleKeyEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
	await settled();
	expect([host.dialogs.size, document.activeElement]).toEqual([0, document.body]);
});

test('what is typed behind an answer is for the place before, unless the server asks something about it', async () => {
	const answers: WidgetJSON[] = [{ type: 'pushbutton', id: 'ok', text: 'OK' }];
	const container = open([edit('a'), ...answers], { responses: [{ id: 'ok', response: 1 }] });
	await settled();
	press('ok-button');
	// Checked without waiting, as the focus must go back within the click. Window 7 is still open
	// here, but an answered one doesn't count.
	expect([document.activeElement, host.hasDialogOpened()]).toEqual([outside, false]);
	// Opening 8 takes back the answer to 7 and makes 7 its opener, so 7 has the focus and counts
	// again once 8 is closed.
	open([edit('b')], { id: 8, type: 'modalpopup' });
	await settled();
	app.map.fire('jsdialog', { data: { id: 8, jsontype: 'dialog', action: 'close' } });
	await settled();
	expect([container.contains(document.activeElement), host.hasDialogOpened()]).toEqual([true, true]);
});

test('what is typed behind a button is for the field that it leads to, or for the place before', async () => {
	const before = document.createElement('input');
	outside.replaceWith(before);
	before.focus();
	const container = open([{ type: 'pushbutton', id: 'more', text: 'More' }, edit('a', 'old')]);
	await settled();
	const [button, field] = [
		container.querySelector<HTMLElement>('#more-button')!,
		container.querySelector('input')!,
	];
	button.focus();
	const type = (...keys: string[]) => {
		for (const key of keys) button.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
	};
	// Comes before the click, and keys are held only from the click on, so "z" must not turn up in
	// the field.
	type('z');
	button.click();
	// The leading blank is dropped and Backspace takes away the "x", which leaves "a b". It
	// replaces "old", because the field's text is selected.
	type(' ', 'a', ' ', 'x', 'Backspace', 'b');
	field.focus();
	field.select();
	await Promise.resolve();
	expect(field.value).toBe('a b');

	button.focus();
	button.click();
	type('c');
	// The host takes the held keys before it takes the window down, then returns the focus at once
	// and presses them again there.
	app.map.fire('jsdialog', { data: { id: 7, jsontype: 'dialog', action: 'close' } });
	expect([document.activeElement, before.value]).toEqual([before, 'c']);
	before.remove();
});

test('in a window of its own, a dialog closes by Escape, but not by that of an input method', async () => {
	window.ThisIsTheQtApp = true;
	// An iframe stands in for the separate window, so the dialog gets a document of its own within
	// the test page.
	window.origOpen = () => {
		const frame = document.createElement('iframe');
		document.body.append(frame);
		return frame.contentWindow;
	};
	onTestFinished(() => {
		window.ThisIsTheQtApp = window.origOpen = undefined;
	});
	open([edit('a')]);
	const { body } = GetPopoutWindow(7)!.document;
	// Returns how many windows are left: the composing Escape must leave 1, the plain one 0.
	const pressEscape = (isComposing: boolean) => {
		const key = new KeyboardEvent('keydown', { key: 'Escape', isComposing, bubbles: true });
		body.querySelector('input')!.dispatchEvent(key);
		return host.dialogs.size;
	};
	expect([pressEscape(true), pressEscape(false)]).toEqual([1, 0]);
});

test('what people do is told to the server, and a broken widget leaves the others alone', () => {
	// A null child makes the grid fail while it is built; the buttons after it must work all the
	// same.
	const broken = { type: 'grid', id: 'broken', children: [null] } as unknown as WidgetJSON;
	open(
		[
			broken,
			{ type: 'nonsense' },
			{ type: 'pushbutton', id: 'ok', text: '~OK' },
			{ type: 'pushbutton', id: 'more', text: 'More' },
		],
		{ responses: [{ id: 'ok', response: 1 }] },
	);
	press('ok-button');
	press('more-button');
	document.querySelector<HTMLElement>('.ui-dialog-titlebar-close')!.click();
	// Only "ok" has a response, so it reports 1 as a response button, while "more" is a plain push
	// button. The click on the title bar reports the closing before the window goes.
	expect(sent.filter((line) => String(line).startsWith('dialogevent'))).toEqual([
		'dialogevent 7 {"id":"ok","cmd":"click","data":"1","type":"responsebutton"}',
		'dialogevent 7 {"id":"more","cmd":"click","data":"","type":"pushbutton"}',
		'dialogevent 7 {"id":"__DIALOG__","cmd":"close","data":"","type":"dialog"}',
	]);
	expect(host.dialogs.size).toBe(0);
	expect(document.getElementById('7')).toBeNull();
});
