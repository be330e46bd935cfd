/** What the page that frames the editor may ask for, and what happens then. Each row is one request. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { callScript } from '../../protocol/input';
import type {
	Envelope,
	HostButton,
	HostFile,
	HostRequests,
} from '../../protocol/windowMessages/hostMessages';
import type { DocumentView } from '../DocumentView';

/**
 * Mapped over the keys of HostRequests, so a request added there without a row in the table below
 * fails to compile, and each row gets the type of its own values.
 */
type Answers = {
	[Id in keyof HostRequests]: (
		map: DocumentView,
		values: HostRequests[Id],
		message: Envelope,
		source: Window,
	) => void;
};

/**
 * Rows may destructure their values without a check because answerRequest passes an empty record
 * when the host sends none.
 */
const answers: Answers = {
	Host_PostmessageReady: () => {
		window.WOPIPostmessageReady = true;
	},

	// --- The engine
	Send_VYX_Command: (map, { Command, Args }) =>
		map.sendVyxCommand(text(Command, 'Command'), record(Args, 'Args')),
	// The file and the function are named in the envelope itself, beside its values, so the values
	// can go to the script whole as its arguments.
	CallPythonScript: (map, values, { ScriptFile, Function: name }, source) => {
		map.wopi.awaitScript(source);
		const script = { file: text(ScriptFile, 'ScriptFile'), function: text(name, 'Function') };
		app.socket.sendMessage(callScript.write({ ...script, arguments: values ?? {} }));
	},

	// --- The document
	Action_Save: (map, values) => {
		// The listener has to be in place before the save starts, or a quick result could go by
		// unheard.
		if (values?.Notify) tellOfNextSave(map);
		map.save(false, false, values?.ExtendedData);
	},
	Action_Close: () => app.dispatcher.dispatch('closeapp'),
	Close_Session: (map) => {
		app.socket.setUnloading();
		app.socket.close();
		map.fire('blockUI', { message: _('This session was ended.') });
	},
	Action_Fullscreen: () => app.util.toggleFullScreen(),
	Action_FullscreenPresentation: () => app.dispatcher.dispatch('fullscreen-presentation'),
	// A Format of "pdf" dispatches "downloadas-pdf"; a missing or empty one throws before anything
	// is dispatched.
	Action_Export: (_map, { Format }) => app.dispatcher.dispatch(`downloadas-${text(Format, 'Format')}`),
	Action_Copy: (map) => map._clip.copyForHost(),
	Action_InsertGraphic: (map, file) => map.fire('insertgraphic', { file: hostFile(file) }),
	Action_InsertMultimedia: (map, file) => map.fire('insertmultimedia', { file: hostFile(file) }),
	Action_CompareDocuments: (map, file) => map.fire('comparedocuments', { file: hostFile(file) }),
	Action_PickLinkedFile: (map, values) => map.fire('linkedfilepicked', { path: values?.RelativePath }),
	Action_Mention: (map, { list }) => map.fire('mentionlist', { list }),
	Get_Export_Formats: (map) =>
		map.fire('postMessage', {
			msgId: 'Get_Export_Formats_Resp',
			args: app.exportFormats
				.filter(({ visible }) => visible)
				.map(({ format, label }) => ({ format, label })),
		}),
	Get_User_State: (map) =>
		map.fire('postMessage', {
			msgId: 'Get_User_State_Resp',
			args: {
				State: app.idleHandler._active ? 'active' : 'idle',
				Elapsed: Math.round(app.idleHandler.getElapsedFromActivity()),
			},
		}),
	// The ttl may come as digits in a string: "3600" is passed on as 3600.
	Reset_Access_Token: (_map, { token, ttl }) =>
		app.socket.replaceAccessToken(text(token, 'token'), Number(ttl)),

	// --- The page around the document
	Action_ChangeUIMode: (map, { Mode }) => map.fire('changeuimode', { mode: text(Mode, 'Mode') }),
	Hide_Menu_Item: (map, { id }) => map.uiManager.showMenuItem(text(id, 'id'), false),
	Show_Menu_Item: (map, { id }) => map.uiManager.showMenuItem(text(id, 'id'), true),
	Hide_Button: (map, { id }) => map.uiManager.showButton(text(id, 'id'), false),
	Show_Button: (map, { id }) => map.uiManager.showButton(text(id, 'id'), true),
	Insert_Button: (map, button) => map.uiManager.insertButton(hostButton(button)),
	Insert_ContextualButton: (map, button) => map.uiManager.insertContextualButton(hostButton(button)),
	// Just the boolean true counts as disabling; a missing value or the string "true" is passed on
	// as false.
	Disable_Default_UIAction: (map, { action, disable }) =>
		map.wopi.setOwnAction(text(action, 'action'), disable === true),
	Show_Menubar: (map) => map.uiManager.showMenubar(),
	Hide_Menubar: (map) => map.uiManager.hideMenubar(),
	Show_Ruler: (map) => map.uiManager.showRuler(),
	Hide_Ruler: (map) => map.uiManager.hideRuler(),
	Show_StatusBar: (map) => map.uiManager.showStatusBar(),
	Hide_StatusBar: (map) => map.uiManager.hideStatusBar(),
	// Unlike the bars above, the sidebar is shown and hidden by a command to the engine, not by
	// the uiManager.
	Show_Sidebar: (map) => map.sendVyxCommand('.vyx:SidebarShow'),
	Hide_Sidebar: (map) => map.sendVyxCommand('.vyx:SidebarHide'),
	Show_Navigator: (map) => map.uiManager.showNavigator(),
	Collapse_Notebookbar: (map) => map.uiManager.collapseNotebookbar(),
	Extend_Notebookbar: (map) => map.uiManager.extendNotebookbar(),
	Hint_OnscreenKeyboard: () => window.keyboard.setHint(true),
	Hint_NoOnscreenKeyboard: () => window.keyboard.setHint(false),
};

/**
 * A Map finds nothing for names that a plain object inherits, such as "constructor". The cast
 * gives the rows one common signature, since the id is known only at run time; each row therefore
 * checks the values it needs by itself.
 */
const table = new Map(Object.entries(answers)) as Map<string, Answers['Action_Save']>;

/** A request that there is no row for is none of ours. Throws when one lacks what it needs. */
export function answerRequest(map: DocumentView, message: Envelope, source: Window): void {
	// Null and undefined both count as no values and reach the row as an empty record, while a
	// string or a number throws.
	const values = message.Values ?? undefined;
	if (values !== undefined && typeof values !== 'object') throw new Error('its values are no record');
	table.get(message.MessageId)?.(map, (values ?? {}) as HostRequests['Action_Save'], message, source);
}

/**
 * Listens for one result and then stops. Results of other commands are passed over without ending
 * the wait, and the next save result counts, whoever started that save.
 */
function tellOfNextSave(map: DocumentView): void {
	const told = new AbortController();
	map.on(
		'commandresult',
		({ commandName, success }) => {
			if (commandName !== '.vyx:Save') return;
			// Ends the listening before the host is told, so that a later save isn't reported for
			// this request too.
			told.abort();
			// A result that carries no success is reported as false, not as undefined.
			map.fire('postMessage', { msgId: 'Action_Save_Resp', args: { success: success === true } });
		},
		told.signal,
	);
}

/**
 * Returns the string unchanged. It throws for anything else and for an empty string, and as the
 * rows call it while building arguments, the call that needed the value isn't made.
 */
function text(value: unknown, name: string): string {
	if (typeof value !== 'string' || value === '') throw new Error(`it has no usable "${name}"`);
	return value;
}

/** It may be left out. */
function record(value: object | null | undefined, name: string): object | undefined {
	// Null passes this test, as its typeof is "object", and becomes undefined in the return; an
	// array throws.
	const isRecord = typeof value === 'object' && !Array.isArray(value);
	if (value !== undefined && !isRecord) throw new Error(`its "${name}" is no record`);
	return value ?? undefined;
}

function hostFile({ filename, url }: HostFile): HostFile {
	// Builds a new record of just these two fields, so whatever else the host put beside them goes
	// no further.
	return { filename: text(filename, 'filename'), url: text(url, 'url') };
}

/** The hint may be empty. */
function hostButton(button: HostButton): HostButton {
	// Called only for its check. The other fields are kept as they came, and a missing hint
	// becomes an empty string.
	text(button.id, 'id');
	return { ...button, hint: String(button.hint ?? '') };
}
