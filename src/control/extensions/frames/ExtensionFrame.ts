/**
 * One page of an extension in a frame, and what goes on between them. The page is a stranger's: it has no way to the editor,
 * its storage or the server's files but by messages, and it gets answers only to what it has asked itself.
 */

import { app } from '../../../core/app';
import type { CommentReport } from '../../../protocol/comments';
import { type ProxyCall, proxyReturn, type ScriptError } from '../../../protocol/extensions';
import {
	type EditorTheme,
	type ExtensionFrameName,
	type FromExtension,
	readExtensionMessage,
	type ToExtension,
} from '../../../protocol/windowMessages/extensionFrames';
import { loadedCatalogue } from '../catalogues';
import type { ExtensionControl } from '../ExtensionControl';
import { uiLanguage } from '../pageLanguage';
import { ScriptFailure } from '../ScriptCalls';
import type { ScriptServices } from '../ScriptServices';
import { readOwnFile, saveFile } from './files';

/** Milliseconds that a page has to end what it does. */
const TEARDOWN_TIME = 1000;

type Message<Name extends FromExtension['msgId']> = Extract<FromExtension, { msgId: Name }>;

export class ExtensionFrame {
	readonly element = document.createElement('iframe');
	/** Its messages wait until the page is there. */
	private waiting: ToExtension[] | undefined = [];
	/** What it has asked and waits for, by its own ids. Each load counts them anew, and begins to ask before it is whole. */
	private readonly asked = new Map<string, symbol>();
	/** Of the events that it hears: its own id, ours, and the event. */
	private readonly listeners = new Map<string, { proxyId: string; name: string }>();
	/** Scripts that wait for its answer, by the calls, and the listener that each has called. */
	private readonly openCalls = new Map<string, string>();
	private readonly gone = new AbortController();
	private readonly isTornDown = Promise.withResolvers<void>();

	constructor(
		private readonly extension: ExtensionControl,
		private readonly services: ScriptServices,
		address: string,
		title: string,
		/** What concerns its place on the page, and not the page itself. */
		private readonly onMessage: (message: FromExtension, frame: ExtensionFrame) => void,
		/** What an add-on has set on the template of its page. */
		template?: object | null,
	) {
		const { element, gone } = this;
		element.className = 'extension-frame';
		element.title = title;
		element.setAttribute('sandbox', 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox');
		element.addEventListener('load', () => this.onLoad());
		const { signal } = gone;
		window.addEventListener('message', (event) => this.take(event), { signal });
		extension.map.on('proxycall', this.onProxyCall, this, signal);
		extension.map.on('viewreplaced', () => this.listenAgain(), signal);
		extension.map.on('comment', ({ comment }) => this.tellOfComment(comment), signal);
		extension.map.on(
			'darkmodechanged',
			() => this.post({ msgId: 'Extension_Theme', theme: theme() }),
			signal,
		);
		// It may fetch nothing itself, so its translations come in its name, which it keeps from its first moment on. So do
		// the values of a template: an address has no room for many, and servers write it down.
		const catalogue = loadedCatalogue(extension.folder);
		const name: ExtensionFrameName = { lang: uiLanguage(), theme: theme(), catalogue, template };
		element.name = JSON.stringify(name);
		element.src = address;
	}

	get window(): Window | null {
		return this.element.contentWindow;
	}

	post(message: ToExtension): void {
		if (this.waiting) this.waiting.push(message);
		// Its origin is none that could be named.
		else this.window?.postMessage(JSON.stringify(message), '*');
	}

	/** Lets the page end what it does, for a moment. */
	async close(): Promise<void> {
		if (!this.waiting) {
			this.post({ msgId: 'Extension_Teardown' });
			const late = new Promise((resolve) => window.setTimeout(resolve, TEARDOWN_TIME));
			await Promise.race([this.isTornDown.promise, late]);
		}
		for (const id of this.listeners.keys()) this.forget(id);
		this.gone.abort();
		this.element.remove();
	}

	private onLoad(): void {
		const messages = this.waiting ?? [];
		this.waiting = undefined;
		for (const message of messages) this.post(message);
	}

	// --- What the page says

	private take({ data, source }: MessageEvent): void {
		if (!source || source !== this.window) return;
		const message = readExtensionMessage<FromExtension>(data);
		if (message) this.handle(message);
	}

	private handle(message: FromExtension): void {
		switch (message.msgId) {
			case 'Extension_Call':
				void this.answer(message, () => this.call(message));
				break;
			case 'Extension_GasReadFile':
				void this.answer(message, () => readOwnFile(this.extension, message.url));
				break;
			case 'Extension_SaveFile':
				this.save(message);
				break;
			case 'Extension_ProxyReturn':
				if (this.openCalls.has(message.callId)) this.answerScript(message.callId, message.value);
				break;
			case 'Extension_Active':
				app.idleHandler.notifyActive();
				break;
			case 'Extension_TeardownDone':
				this.isTornDown.resolve();
				break;
			default:
				this.onMessage(message, this);
		}
	}

	private async answer({ callId }: { callId: string }, run: () => Promise<unknown>): Promise<void> {
		const request = Symbol(callId);
		this.asked.set(callId, request);
		const answer = await run().then(
			(ok) => ({ ok }),
			(failure: Error) => ({ err: errorOf(failure) }),
		);
		// Else it is for a page that has gone since, and another one has taken its id.
		if (this.asked.get(callId) !== request) return;
		this.asked.delete(callId);
		this.post({ msgId: 'Extension_CallResult', callId, ...answer });
	}

	private async call({ kind, name, args }: Message<'Extension_Call'>): Promise<unknown> {
		const { extension, services } = this;
		if (!Array.isArray(args)) throw new Error('A call needs a list of arguments');
		if (kind === 'listen') return this.listen(String(args[0]), name);
		if (kind === 'unlisten') return this.unlisten(String(args[0]));
		if (kind !== 'remote') throw new Error(`No such call: ${kind}`);
		if (extension.options.manifest.isGasExtension) {
			return extension.runAddOn(name, args, this.window ?? undefined);
		}
		return services.calls.run({ extensionId: extension.id, kind, name, proxyId: null, args });
	}

	private save({ saveId, filename, mimeType, bytes }: Message<'Extension_SaveFile'>): void {
		try {
			saveFile(String(filename), String(mimeType), bytes);
			this.post({ msgId: 'Extension_SaveFileResult', saveId, how: 'download' });
		} catch (error) {
			this.post({ msgId: 'Extension_SaveFileResult', saveId, err: (error as Error).message });
		}
	}

	// --- Events of the document

	private async listen(id: string, name: string): Promise<void> {
		// A page that loads anew counts anew. Its last one may have gone without a word.
		this.forget(id);
		const proxyId = this.services.calls.makeId('listener');
		this.listeners.set(id, { proxyId, name });
		await this.attach('listen', proxyId, name);
	}

	/** Nobody waits for its answers any more. */
	private async unlisten(id: string): Promise<void> {
		const listener = this.listeners.get(id);
		if (!listener) return;
		this.listeners.delete(id);
		for (const [callId, called] of this.openCalls) if (called === id) this.answerScript(callId, null);
		await this.attach('unlisten', listener.proxyId, listener.name);
	}

	private forget(id: string): void {
		this.unlisten(id).catch((error) => app.console.warn('An extension is still told of events:', error));
	}

	private attach(kind: 'listen' | 'unlisten', proxyId: string, name: string): Promise<unknown> {
		return this.services.calls.run({ extensionId: this.extension.id, kind, name, proxyId, args: [] });
	}

	/** The server has another view of the document for this page now, which knows of nobody who listens. */
	private listenAgain(): void {
		for (const { proxyId, name } of this.listeners.values()) {
			this.attach('listen', proxyId, name).catch((error) =>
				app.console.warn('An extension hears nothing:', error),
			);
		}
	}

	private onProxyCall({ proxyId, method, args, callId }: ProxyCall): void {
		const [id] = [...this.listeners].find(([, listener]) => listener.proxyId === proxyId) ?? [];
		if (id === undefined) return;
		if (callId) this.openCalls.set(callId, id);
		this.post({ msgId: 'Extension_ProxyCall', proxyId: id, method, args, callId });
	}

	private answerScript(callId: string, value: unknown): void {
		this.openCalls.delete(callId);
		app.socket.sendMessage(proxyReturn.write({ callId, value }));
	}

	private tellOfComment(comment: CommentReport | undefined): void {
		const name = comment?.action && commentEvents[comment.action];
		if (name) this.post({ msgId: 'Extension_DocumentEvent', name, payload: comment });
	}
}

const theme = () => document.documentElement.dataset.theme as EditorTheme;

const commentEvents: Partial<Record<string, string>> = {
	Add: 'commentAdded',
	Modify: 'commentChanged',
	Resolve: 'commentChanged',
	Remove: 'commentRemoved',
};

function errorOf(failure: Error): ScriptError {
	return failure instanceof ScriptFailure ? failure.error : failure.message;
}
