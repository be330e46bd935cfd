/**
 * `framed.doc.html`: frames the editor without a host of its own, sends it each message that hosts can send, and shows what
 * it answers. The controls of the page call the functions that are published here.
 */

import '../../kit/look';
import './hosts.css';
import { sampleNames } from '../../../protocol/storage';
import type { Envelope } from '../../../protocol/windowMessages/hostMessages';
import { publish } from '../publish';
import { answerMention, describeMessage, post, readMessage } from './messages';

const elementOf = <Type extends HTMLElement>(id: string) => document.getElementById(id) as Type;

const people = [
	...[
		'Abigail',
		'Alexandra',
		'Alison',
		'Amanda',
		'Amelia',
		'Amy',
		'Andrea',
		'Angela',
		'Anna',
		'Anne',
		'Audrey',
	],
	...['Ava', 'Bella', 'Bernadette', 'Carol', 'Caroline', 'Carolyn', 'xyz abc'],
].map((username) => ({ username, profile: `${username} profile link` }));

const ownParameters = new URLSearchParams(location.search);
const frameAddress = new URL('vexa.html', location.href);
frameAddress.search = location.search;
frameAddress.hash = location.hash;
frameAddress.searchParams.append('NotWOPIButIframe', 'true');

function startVexa(address: URL, path?: string | null): void {
	const editor = new URL(address);
	if (path) editor.searchParams.set('file_path', path);
	elementOf<HTMLIFrameElement>('frame').src = editor.href;
	elementOf<HTMLAnchorElement>('link').href = editor.href;
}

/** Opens the sample of a type, which lies beside the page's own document. */
function selectApp(extension: string): void {
	if (!Object.hasOwn(sampleNames, extension)) {
		console.error(`Invalid app ${extension}`);
		return;
	}
	const path = ownParameters.get('file_path') || '/samples/';
	const folder = path.slice(0, path.lastIndexOf('/') + 1);
	startVexa(frameAddress, folder + sampleNames[extension as keyof typeof sampleNames]);
}

function send(MessageId: string, Values?: unknown): void {
	post({ MessageId, Values });
}

function callScript(ScriptFile: string, name: string, Values: unknown): void {
	post({ MessageId: 'CallPythonScript', SendTime: Date.now(), ScriptFile, Function: name, Values });
}

const text = (value: string) => ({ type: 'string', value });

function hide_commands(id: string): void {
	send('Hide_Menu_Item', { id });
	send('Hide_Button', { id });
}

function show_commands(id: string): void {
	send('Show_Menu_Item', { id });
	send('Show_Button', { id });
}

/** Says at the area what is wrong with its text. */
function checkParameter(): boolean {
	const area = elementOf<HTMLTextAreaElement>('execute-param');
	try {
		JSON.parse(area.value);
		area.setCustomValidity('');
	} catch (error) {
		area.setCustomValidity(`Not valid json : \n${error}`);
	}
	return area.reportValidity();
}

const operations = {
	post,
	receiveMessage,
	startVexa,
	selectApp,
	hide_commands,
	show_commands,
	sendBoldVYXCommand: () => send('Send_VYX_Command', { Command: '.vyx:Bold' }),
	sendInsertBookMarkVYXCommand: () =>
		send('Send_VYX_Command', {
			Command: '.vyx:InsertBookmark',
			Args: {
				Bookmark: text('Test Insert BookMark'),
				BookmarkText: text('Text of the Test Insert BookMark'),
			},
		}),
	insertText: (value: string) => callScript('InsertText.py', 'InsertText', { text: text(value) }),
	capitalize: () => callScript('Capitalise.py', 'capitalisePython', null),
	insertGraphic: () =>
		send('Action_InsertGraphic', {
			filename: 'date.png',
			url: new URL('images/lc_datefield.svg', location.href).href,
		}),
	save: () =>
		send('Action_Save', {
			Notify: true,
			ExtendedData: 'CustomFlag=Custom Value;AnotherFlag=AnotherValue',
		}),
	closeDocument: () => send('Action_Close', null),
	closeSession: () => send('Close_Session', null),
	fullscreenDocument: () => send('Action_Fullscreen', null),
	startPresentation: () => send('Action_FullscreenPresentation', null),
	exportAsHtml: () => send('Action_Export', { Format: 'html' }),
	exportAsPdfWithNotify: () => send('Action_Export', { Format: 'pdf', Notify: true }),
	getExportFormats: () => send('Get_Export_Formats', null),
	ShowSave(isShown: boolean) {
		for (const id of ['save', 'file-save']) (isShown ? show_commands : hide_commands)(id);
	},
	disable_default_uiaction: (action: string, disable: boolean) =>
		send('Disable_Default_UIAction', { action, disable }),
	HintOnscreenKeyboard: (hint: boolean) =>
		send(hint ? 'Hint_OnscreenKeyboard' : 'Hint_NoOnscreenKeyboard', null),
	ShowMenubar: (visible: boolean) => send(visible ? 'Show_Menubar' : 'Hide_Menubar'),
	ShowRuler: (visible: boolean) => send(visible ? 'Show_Ruler' : 'Hide_Ruler'),
	ShowSidebar: (visible: boolean) => send(visible ? 'Show_Sidebar' : 'Hide_Sidebar'),
	ShowNavigator: (visible: boolean) =>
		visible ? send('Show_Navigator', { id: 'Navigator' }) : send('Hide_Sidebar'),
	ShowStatusBar: (visible: boolean) => send(visible ? 'Show_StatusBar' : 'Hide_StatusBar'),
	ShowInsertButton: () =>
		send('Insert_Button', {
			id: 'Save',
			imgurl: 'images/lc_save.svg',
			hint: '',
			mobile: false,
			label: 'Show additional btns via Insert_Button',
			insertBefore: 'Save',
			vyxCommand: '.vyx:Save',
		}),
	ShowInsertContextualButton: () =>
		send('Insert_ContextualButton', {
			id: 'context-cut',
			imgurl: 'lc_cut.svg',
			hint: 'Cut (added via postmessage)',
			vyxCommand: '.vyx:Cut',
		}),
	ShowNotebookbar: (notebookbar: boolean) =>
		send('Action_ChangeUIMode', { Mode: notebookbar ? 'notebookbar' : 'classic' }),
	CollapseNotebookbar: (collapse: boolean) =>
		send(collapse ? 'Collapse_Notebookbar' : 'Extend_Notebookbar', null),
	reset_access_token: (token: string, ttl: number) => send('Reset_Access_Token', { token, ttl }),
	GetUserState: () => send('Get_User_State', null),
	Execute: send,
	executeMessage() {
		if (!checkParameter()) return;
		try {
			const id = elementOf<HTMLInputElement>('execute-message').value;
			send(id, JSON.parse(elementOf<HTMLTextAreaElement>('execute-param').value));
		} catch (error) {
			console.error('Execute message error:', error);
		}
	},
	ClearMessages: () => elementOf('messages').replaceChildren(),
};

const showState = (state: string) => {
	elementOf('ModifiedStatus').textContent = state;
};

/** By the message's id. */
const reactions: Record<string, (values: Record<string, unknown>) => void> = {
	App_LoadingStatus({ Status }) {
		if (Status === 'Document_Loaded') send('Host_PostmessageReady');
	},
	Doc_ModifiedStatus: ({ Modified }) => showState(Modified ? 'Modified' : 'Saved'),
	Action_Save_Resp: ({ success }) => showState(success ? 'Saved' : 'Error during save'),
	Get_User_State_Resp({ State, Elapsed }) {
		elementOf('UserState_State').textContent = String(State);
		elementOf('UserState_Elapsed').textContent = String(Elapsed);
	},
	UI_Mention({ type, text }) {
		if (type !== 'autocomplete') return;
		answerMention(people.filter(({ username }) => username.includes(String(text))));
	},
	Get_Export_Formats_Resp: (formats) => alert(JSON.stringify(formats)),
};

function receiveMessage(event: MessageEvent): void {
	const message = readMessage(event);
	if (!message) return;
	const described = describeMessage(message);
	console.log(`==== framed.doc.html receiveMessage: ${described}`);
	const line = document.createElement('p');
	line.textContent = described;
	elementOf('messages').append(line);
	const { MessageId, Values } = message as Envelope & { Values?: Record<string, unknown> | null };
	if (Values && Object.hasOwn(reactions, MessageId)) reactions[MessageId](Values);
	else if (MessageId === 'Get_Export_Formats_Resp') alert('Response is empty');
}

publish(operations);
window.addEventListener('message', receiveMessage);
if (location.protocol === 'file:' || !location.search) {
	elementOf('usage').style.display = 'block';
	alert('Incorrect usage, please follow the instructions at the top of this page.');
}
startVexa(frameAddress, ownParameters.get('file_path'));
