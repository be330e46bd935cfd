/**
 * The page that frames the editor; `map.wopi`. It hears what happens here and asks for things in window
 * messages (`requests.ts`), and it says, through the server, what the user may do with the file. Those
 * properties are members of this object.
 */

import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import type { CommandResult } from '../../protocol/commands';
import type { HostProperties } from '../../protocol/session';
import { type Envelope, type HostNotice, writeHostMessage } from '../../protocol/windowMessages/hostMessages';
import { readWindowMessage } from '../../protocol/windowMessages/readWindowMessage';
import type { DocumentView } from '../DocumentView';
import { answerRequest } from './requests';

export interface HostPage extends HostProperties {}

export class HostPage extends Handler {
	private _isDocumentKnown = false;
	private readonly _ownActions = new Set<string>();
	/** The window that waits for the result of its script. */
	private _scriptCaller?: Window;

	constructor(map: DocumentView) {
		super(map);
		// A document without a storage host has properties too.
		map.on('wopiprops', ({ type: _type, target: _target, ...properties }) =>
			this._takeProperties(properties),
		);
	}

	/** Only a page that is framed has somebody to talk to. */
	override addHooks(): void {
		if (!hasHost()) return;
		window.addEventListener('message', (event) => this._onMessage(event), { signal: this.signal });
		const { _map: map, signal } = this;
		map.on('postMessage', (notice) => this._post(notice), signal);
		const tellTitle = () =>
			map.fire('postMessage', { msgId: 'Doc_Title', args: { Title: this.BaseFileName ?? '' } });
		map.on('doclayerinit', tellTitle, signal);
		map.on('docloaded', ({ status }) => status && this._tellOfDocument(), signal);
	}

	_supportsRename(): boolean {
		return this.SupportsRename === true;
	}

	/** The host's properties begin with a capital letter. No other may take the place of a member. */
	private _takeProperties(properties: HostProperties): void {
		for (const [name, value] of Object.entries(properties)) {
			if (/^[A-Z]/.test(name)) (this as HostProperties)[name] = value;
			else app.console.error(`The host sent a property that isn't one: ${name}`);
		}
		// Nobody else would put the document under another name.
		if (!hasHost()) this.UserCanNotWriteRelative = true;
		if (this.UserCanWrite === false) this._map._onlyLetRead();
		app.updateExportFormatsVisibility();
		app.serverConnectionService.onWopiProps(properties);
	}

	/** Lets the host do something in the client's place, such as "UI_Save", or no longer. */
	setOwnAction(action: string, isOwn: boolean): void {
		if (isOwn) this._ownActions.add(action);
		else this._ownActions.delete(action);
	}

	/** The client only tells the host of such an action. */
	doesItself(action: string): boolean {
		return this._ownActions.has(action);
	}

	awaitScript(caller: Window): void {
		this._scriptCaller = caller;
	}

	/** Hands on the result of the next command that ends after a request for a script: it is that script. */
	answerScriptCaller(result: CommandResult): void {
		this._scriptCaller?.postMessage(writeHostMessage('CallPythonScript-Result', result), hostOrigin());
		this._scriptCaller = undefined;
	}

	/** Once: the document loads anew after each drop of the connection. */
	private _tellOfDocument(): void {
		if (this._isDocumentKnown) return;
		this._isDocumentKnown = true;
		this._map.fire('postMessage', { msgId: 'App_LoadingStatus', args: { Status: 'Document_Loaded' } });
	}

	private _post({ msgId, args }: HostNotice): void {
		window.parent.postMessage(writeHostMessage(msgId, args), hostOrigin());
	}

	private _onMessage({ source, origin, data }: MessageEvent): void {
		if (source !== window.parent || origin !== hostOrigin()) return;
		const message = readWindowMessage<Envelope>(data);
		if (!message) return;
		try {
			answerRequest(this._map, message, window.parent);
		} catch (error) {
			app.console.error(`The host's request "${message.MessageId}" failed:`, error);
		}
	}
}

function hasHost(): boolean {
	return window.parent !== window;
}

/** The server knows it from the host's own description. Without one, the host is a page of this server. */
function hostOrigin(): string {
	return window.hostOrigin || location.origin;
}
