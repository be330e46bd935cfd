/** What the page asks of the editor that frames it, and what comes back. Both only know each other by messages. */

import { console } from '../../core/console';
import type { ScriptError } from '../../protocol/extensions';
import type { FromExtension, ToExtension } from '../../protocol/windowMessages/extensionFrames';

interface DialogResult {
	cancelled: boolean;
	value?: unknown;
}

type Kinds = 'call' | 'listener' | 'dialog' | 'save';

/** The letters by which the ids of each kind differ. */
const letters: Record<Kinds, string> = { call: '', listener: 'p', dialog: 'd', save: 's' };

export class Host {
	/** In a dialog: so the editor knows which page has asked. */
	readonly idPrefix = new URLSearchParams(location.search).get('vexaRole') === 'dialog' ? 'dlg-' : '';
	private readonly counts: Record<Kinds, number> = { call: 0, listener: 0, dialog: 0, save: 0 };
	private readonly calls = new Map<string, PromiseWithResolvers<unknown>>();
	private readonly saves = new Map<string, PromiseWithResolvers<string>>();
	private readonly dialogs = new Map<string, (result: DialogResult) => void>();

	/** `take` gets what is no answer. */
	constructor(take: (message: ToExtension) => void) {
		window.addEventListener('message', ({ data, source, origin }) => {
			// In its sandbox the page has an origin of its own; its address still says where it is from.
			if (source !== window.parent || origin !== location.origin) return;
			const message = readMessage(data);
			if (message && !this.takeAnswer(message)) take(message);
		});
	}

	makeId(kind: Kinds): string {
		return `${this.idPrefix}${letters[kind]}${this.counts[kind]++}`;
	}

	post(message: FromExtension): void {
		window.parent.postMessage(JSON.stringify(message), '*');
	}

	/** Throws at once when it can't be written. */
	call(message: { msgId: string; [name: string]: unknown }): Promise<unknown> {
		const callId = this.makeId('call');
		const text = JSON.stringify({ callId, ...message });
		const answer = Promise.withResolvers<unknown>();
		this.calls.set(callId, answer);
		window.parent.postMessage(text, '*');
		return answer.promise;
	}

	/** How it was saved. */
	save(filename: string, content: string | Uint8Array | number[], mimeType?: string): Promise<string> {
		const saveId = this.makeId('save');
		const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
		if (!(bytes instanceof Uint8Array) && !Array.isArray(bytes)) {
			return Promise.reject(new Error('saveFile: content must be a string or bytes'));
		}
		const answer = Promise.withResolvers<string>();
		this.saves.set(saveId, answer);
		const type = mimeType || 'application/octet-stream';
		this.post({ msgId: 'Extension_SaveFile', saveId, filename, mimeType: type, bytes: [...bytes] });
		return answer.promise;
	}

	openDialog(options: {
		url: string;
		title?: string;
		width?: number;
		height?: number;
	}): Promise<DialogResult> {
		const dialogId = this.makeId('dialog');
		const { url, title, width, height } = options;
		const answer = Promise.withResolvers<DialogResult>();
		this.dialogs.set(dialogId, answer.resolve);
		this.post({ msgId: 'Extension_ShowDialog', dialogId, url, title, width, height });
		return answer.promise;
	}

	private takeAnswer(message: ToExtension): boolean {
		if (message.msgId === 'Extension_CallResult') {
			const { callId, ok, err } = message;
			const call = this.calls.get(callId);
			if (!call) console.warn(`Extension_CallResult: unknown callId ${callId}`);
			else if ('err' in message) call.reject(makeStructuredError(err));
			else call.resolve(ok);
			this.calls.delete(callId);
		} else if (message.msgId === 'Extension_SaveFileResult') {
			const { saveId, how, err } = message;
			const save = this.saves.get(saveId);
			if (err === undefined) save?.resolve(how ?? 'download');
			else save?.reject(new Error(err));
			this.saves.delete(saveId);
		} else if (message.msgId === 'Extension_DialogResult') {
			const { dialogId, cancelled, value } = message;
			const close = this.dialogs.get(dialogId);
			if (!close) console.warn(`Extension_DialogResult: unknown dialogId ${dialogId}`);
			close?.(cancelled ? { cancelled } : { cancelled: false, value });
			this.dialogs.delete(dialogId);
		} else return false;
		return true;
	}
}

/** Also what only other scripts of the page know. */
function readMessage(data: unknown): ToExtension | undefined {
	try {
		const message = JSON.parse(String(data));
		if (message && typeof message === 'object') return message;
		console.warn(`postMessage is not an object: ${JSON.stringify(message)}`);
	} catch {
		console.warn(`postMessage is not JSON: ${data}`);
	}
	return undefined;
}

/** With the place in the script on the server where it was thrown. */
function makeStructuredError(thrown: ScriptError | undefined): Error {
	if (!thrown || typeof thrown !== 'object') return new Error(String(thrown));
	const error = Object.assign(new Error(thrown.message), thrown);
	console.error(error.stack);
	return error;
}
