/** The page that frames the editor, and what others get who try the same. */

import { createCanvas } from '@napi-rs/canvas';
import type { AppState } from '../src/core/app';
import type { HostRequests } from '../src/protocol/windowMessages/hostMessages';
import { dispatch, expect, test } from './editor';
import { HostPage } from './hostPage';

/** As the page publishes it. */
declare const app: AppState;

/**
 * A data URL, so the picture needs no server and can be found whole in the document's text.
 */
const picture = createCanvas(40, 20).toDataURL('image/png');

test('the host hears what happens, and what it asks for is done', async ({ page, server }) => {
	await server.write('A short text.');
	const host = await HostPage.open(page, server.pageOf('notes.txt'));
	// Both states come under the same id, so they are taken in the order in which they arrive.
	expect(await host.next('App_LoadingStatus')).toEqual({ Status: 'Initialized' });
	expect(await host.next('App_LoadingStatus')).toEqual({ Status: 'Document_Loaded' });
	expect(await host.next('Doc_Title')).toEqual({ Title: 'notes.txt' });
	expect(await host.next('View_Added')).toMatchObject({ UserName: 'UserA' });

	await host.ask('Host_PostmessageReady');
	// This selection serves three requests: it is what gets copied, what becomes bold and what the
	// picture then replaces.
	await host.ask('Send_VYX_Command', { Command: '.vyx:SelectAll' });
	await host.ask('Action_Copy');
	expect(await host.next('Action_Copy_Resp')).toEqual({ content: expect.stringContaining('A short text.') });
	await host.ask('Send_VYX_Command', { Command: '.vyx:Bold' });
	await expect.poll(server.text).toBe('<b>A short text.</b>');
	expect(await host.next('Doc_ModifiedStatus')).toEqual({ Modified: true });
	await host.ask('Action_InsertGraphic', { filename: 'picture.png', url: picture });
	await expect.poll(server.text).toBe(`<img src="${picture}">`);

	await host.ask('Action_Save', { Notify: true });
	expect(await host.next('Action_Save_Resp')).toEqual({ success: true });
	expect(await host.next('Doc_ModifiedStatus')).toEqual({ Modified: false });
	// The script goes beside the values, which are null here. One that can't be run has to be
	// answered too, with `success: false`.
	await host.ask('CallPythonScript', null, { ScriptFile: 'a.py', Function: 'run' });
	expect(await host.next('CallPythonScript-Result')).toMatchObject({ success: false });
	await host.ask('Get_Export_Formats');
	expect(await host.next('Get_Export_Formats_Resp')).toContainEqual(
		expect.objectContaining({ format: 'pdf' }),
	);
	await host.ask('Get_User_State');
	expect(await host.next('Get_User_State_Resp')).toMatchObject({ State: 'active' });
	// The waiting starts before the request, or a quick download could be missed.
	const download = page.waitForEvent('download');
	await host.ask('Action_Export', { Format: 'pdf' });
	expect((await download).suggestedFilename()).toBe('notes.pdf');

	// Saving becomes the host's.
	await host.editor.locator('#document-canvas').click();
	// The document has to be changed again, so that a save would show itself by
	// `Doc_ModifiedStatus`.
	await page.keyboard.type('!');
	expect(await host.next('Doc_ModifiedStatus')).toEqual({ Modified: true });
	await host.ask('Disable_Default_UIAction', { action: 'UI_Save', disable: true });
	const save = () => dispatch(host.editor, 'save');
	await save();
	expect(await host.next('UI_Save')).toEqual({ source: 'toolbar' });
	await host.ask('Disable_Default_UIAction', { action: 'UI_Save', disable: false });
	// The earlier notices of this kind were taken by `next`, so one found here would mean that the
	// editor had saved although the host had taken that over.
	expect((await host.notices()).map(({ MessageId }) => MessageId)).not.toContain('Doc_ModifiedStatus');
	await save();
	expect(await host.next('Doc_ModifiedStatus')).toEqual({ Modified: false });
	await host.ask('Close_Session');
	await expect(host.editor.getByText('This session was ended.')).toBeVisible();
});

/** The rest of what a host may ask for: most of it is about bars. */
const others: Partial<HostRequests> = {
	Action_Fullscreen: undefined,
	Action_PickLinkedFile: { RelativePath: 'b.odt' },
	Action_Mention: { list: [{ username: 'Ada', profile: 'http://host/ada' }] },
	Reset_Access_Token: { token: 'new', ttl: 0 },
	Action_ChangeUIMode: { Mode: 'classic' },
	Hide_Menu_Item: { id: 'a' },
	Show_Menu_Item: { id: 'a' },
	Insert_Button: { id: 'a', hint: 'A' },
	Hide_Button: { id: 'a' },
	Show_Button: { id: 'a' },
	Insert_ContextualButton: { id: 'a', hint: 'A', vyxCommand: 'Bold' },
	Show_Menubar: undefined,
	Hide_Menubar: undefined,
	Show_Ruler: undefined,
	Hide_Ruler: undefined,
	Show_StatusBar: undefined,
	Hide_StatusBar: undefined,
	Show_Sidebar: undefined,
	Hide_Sidebar: undefined,
	Show_Navigator: { id: 'Navigator' },
	Collapse_Notebookbar: undefined,
	Extend_Notebookbar: undefined,
	Hint_OnscreenKeyboard: undefined,
	Hint_NoOnscreenKeyboard: undefined,
};

test('every other request is understood, and one without what it needs changes nothing', async ({
	page,
	server,
}) => {
	await server.write('');
	const host = await HostPage.open(page, server.pageOf('notes.txt'));
	// Listened for only after the editor has opened, so that just the errors caused by the
	// requests are counted.
	const errors: string[] = [];
	page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
	page.on('pageerror', ({ message }) => errors.push(message));
	for (const [id, values] of Object.entries(others))
		await host.ask(id as keyof HostRequests, values as never);
	// Most requests above give no answer. This one does, and as it was sent last, its answer tells
	// that the others have been dealt with before the errors are looked at.
	await host.ask('Get_User_State');
	await host.next('Get_User_State_Resp');
	expect(errors).toEqual([]);
	expect(await host.editor.evaluate(() => window.accessToken)).toBe('new');

	// Three requests in a wrong form: no token, a number instead of values, and a text as
	// arguments. Each has to give one error, and the token has to stay the one set before.
	await host.ask('Reset_Access_Token', {} as never);
	await host.ask('Insert_Button', 5 as never);
	await host.ask('Send_VYX_Command', { Command: '.vyx:Bold', Args: 'all' } as never);
	await expect.poll(() => errors).toHaveLength(3);
	expect(await host.editor.evaluate(() => window.accessToken)).toBe('new');
});

test('the host has its own buttons in the bars, and takes some of ours out, whatever is built anew', async ({
	page,
	server,
}) => {
	await server.write('one');
	const host = await HostPage.open(page, server.pageOf('notes.txt'));
	const { editor } = host;
	const header = editor.locator('#toolbar-wrapper');
	// Looked up at each use, so it finds the buttons of whichever bar was built last.
	const button = (name: string) => header.getByRole('button', { name, exact: true });
	// The bar has to be there before the requests that change it.
	await expect(button('Bold')).toBeVisible();
	// The hint holds markup that has to be shown as plain text; `check` looks for the button under
	// just this name.
	await host.ask('Insert_Button', { id: 'stamp', hint: 'Stamp <b>it</b>', imgurl: picture });
	// With a command of its own this button works in the document, while the one above tells the
	// host of each click.
	await host.ask('Insert_Button', {
		id: 'loud',
		hint: 'Loud',
		vyxCommand: '.vyx:Bold',
		insertBefore: 'print',
	});
	await host.ask('Insert_Button', { id: 'plain', hint: 'Words only' });
	await host.ask('Hide_Button', { id: 'save' });
	await host.ask('Hide_Menu_Item', { id: 'table' });
	// For the scripts that a host adds to the page.
	await editor.evaluate(() => {
		app.map.uiManager.showCommand('.vyx:Italic', false);
		app.map.uiManager.showNotebookTab('Review', false);
	});
	// Run after each rebuilding of the bars: what was added has to be there, and what was hidden
	// has to stay hidden. It clicks only the button that reports to the host, so the document's
	// text stays as it is.
	const check = async () => {
		await button('Stamp <b>it</b>').click();
		expect(await host.next('Clicked_Button')).toEqual({ Id: 'stamp' });
		// Exactly one: a bar that is built again must not get the button twice.
		await expect(button('Loud')).toHaveCount(1);
		await expect(button('Words only')).toHaveText('Words only');
		// Without `imgurl` the button shows its hint as words and no picture.
		await expect(button('Words only').locator('img')).toHaveCount(0);
		await expect(button('Bold')).toBeVisible();
		for (const name of ['Save', 'Italic']) await expect(button(name)).toBeHidden();
		await expect(header.getByRole('tab', { name: 'Review' })).toBeHidden();
		await expect(header.getByRole('menuitem', { name: 'Table', exact: true })).toBeHidden();
	};
	await check();
	// Another theme and another kind of bar are two ways to have the bars built anew.
	await dispatch(editor, 'toggledarktheme');
	await check();
	await host.ask('Action_ChangeUIMode', { Mode: 'classic' });
	await expect(editor.getByRole('menubar')).toBeVisible();
	await check();
	await editor.locator('#document-canvas').click();
	await page.keyboard.press('Control+a');
	await button('Loud').click();
	await expect.poll(server.text).toBe('<b>one</b>');
	await host.ask('Hide_Menubar');
	await host.ask('Hide_StatusBar');
	await expect(editor.getByRole('menubar')).toBeHidden();
	await expect(editor.getByRole('contentinfo')).toBeHidden();

	// Readers find them in the menus, which come back for them only when it was they who had hidden these.
	await host.ask('Show_Menubar');
	// Without the right to edit, the host's button is looked for as a menu item, and it still has
	// to report its click.
	await editor.evaluate(() => app.map.setPermission('readonly'));
	await editor.getByRole('menuitem', { name: 'Stamp <b>it</b>' }).click();
	expect(await host.next('Clicked_Button')).toEqual({ Id: 'stamp' });
	await editor.evaluate(() => app.map.setPermission('edit'));
	await host.ask('Action_ChangeUIMode', { Mode: 'notebookbar' });
	// The menu bar belongs to the classic mode, so it has to go again with the other one, although
	// the host asked for it above.
	await expect(editor.getByRole('menubar')).toBeHidden();
	await check();

	// What was hidden by a call is shown by a call, and the menu item hidden by a request is shown
	// by a request.
	await editor.evaluate(() => {
		app.map.uiManager.showCommand('.vyx:Italic', true);
		app.map.uiManager.showNotebookTab('Review', true);
	});
	await host.ask('Show_Menu_Item', { id: 'table' });
	await expect(button('Italic')).toBeVisible();
	await expect(editor.getByRole('tab', { name: 'Review' })).toBeVisible();
	await host.ask('Action_ChangeUIMode', { Mode: 'classic' });
	await expect(editor.getByRole('menuitem', { name: 'Table', exact: true })).toBeVisible();
});

test('strangers who frame the editor, or stand beside it, hear and change nothing', async ({
	page,
	server,
}) => {
	await server.write('Private.');
	const editor = server.pageOf('notes.txt');
	const stranger = await HostPage.open(page, editor, new URL(editor).host.replace('localhost', '127.0.0.1'));
	/** Counts what reaches the editor, whatever it does with it. */
	const listen = async ({ editor }: HostPage) => {
		// The handle keeps the counting object alive in the editor's page, so the function
		// returned here can read the count later.
		const arrived = await editor.evaluateHandle(() => {
			const arrived = { messages: 0 };
			addEventListener('message', () => arrived.messages++);
			return arrived;
		});
		return () => arrived.evaluate(({ messages }) => messages);
	};
	const commands = [{ Command: '.vyx:SelectAll' }, { Command: '.vyx:Delete' }];
	const fromOutside = await listen(stranger);
	for (const command of commands) await stranger.ask('Send_VYX_Command', command);
	// Both messages have to have arrived, or an unchanged document would prove nothing.
	await expect.poll(fromOutside).toBe(2);
	expect(await stranger.notices()).toEqual([]);

	const host = await HostPage.open(page, editor);
	const fromBeside = await listen(host);
	await page.evaluate((commands) => {
		// An empty iframe shares the origin of the page that makes it. A script run inside it
		// therefore sends from the host's origin, but from another window than the one that frames
		// the editor.
		const { contentDocument: sibling } = document.body.appendChild(document.createElement('iframe'));
		// Each message is a JSON text, and the list of them is encoded once more below to become a
		// literal in the script.
		const messages = commands.map((Values) => JSON.stringify({ MessageId: 'Send_VYX_Command', Values }));
		const script = sibling!.createElement('script');
		// The editor's frame was there first, so it is `frames[0]`; the new one comes behind it.
		script.textContent = `for (const message of ${JSON.stringify(messages)}) parent.frames[0].postMessage(message, '*')`;
		sibling!.body.append(script);
	}, commands);
	await expect.poll(fromBeside).toBe(2);
	// Typing still works, and once it has reached the server the old text is there beside it:
	// neither page got its Delete carried out.
	await host.editor.locator('#document-canvas').click();
	await page.keyboard.type('Still ');
	await expect.poll(server.text).toContain('Still ');
	expect(await server.text()).toContain('Private.');
});
