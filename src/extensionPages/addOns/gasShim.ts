/** `google.script`, as pages of add-ons know it, and the storage that their sandbox lacks. */

import { toBase64 } from '../../core/base64';
import type { FetchResult, ToExtension } from '../../protocol/windowMessages/extensionFrames';
import type { ExtensionKit } from '../kit/vexa';

const { vexa } = window as unknown as { vexa: ExtensionKit };

type Callback = (...args: unknown[]) => void;

interface Handlers {
	success?: Callback;
	failure?: Callback;
	userObject?: unknown;
}

/** Each handler gives another runner: one call's handlers are none of the next one's. */
function makeRunner(handlers: Handlers): object {
	// The only names that are not taken for functions of the add-on. Copying the handlers leaves
	// the runner that was asked unchanged, so it can be kept and used again.
	const own: Record<string, unknown> = {
		withSuccessHandler: (success: Callback) => makeRunner({ ...handlers, success }),
		withFailureHandler: (failure: Callback) => makeRunner({ ...handlers, failure }),
		withUserObject: (userObject: unknown) => makeRunner({ ...handlers, userObject }),
	};
	const { success, failure, userObject } = handlers;
	const call =
		(name: string) =>
		(...args: unknown[]) => {
			const report = failure ?? ((error) => console.error(`google.script.run.${name}:`, error));
			// The caller gets nothing back; results reach it only through the handlers. Both are
			// passed to one `then`, so an error thrown in the success handler isn't reported as a
			// failure of the call.
			vexa.remote[name](...args).then(
				(value) => success?.(value, userObject),
				(error) => report(error, userObject),
			);
		};
	// Any other string is taken for a function on the server, whether it exists or not. Without
	// the exception for `then`, awaiting a runner would call the server, as it would look like a
	// promise.
	return new Proxy(own, {
		get: (_target, name) =>
			typeof name !== 'string' || name === 'then'
				? undefined
				: Object.hasOwn(own, name)
					? own[name]
					: call(name),
		// Read on every listing, as `assemble` sets the names only after this has run. The set is
		// needed because a proxy may not report a key twice.
		ownKeys: () => [...new Set([...Object.keys(own), ...(window.__gasFunctionNames ?? [])])],
		// `Object.keys` leaves out keys without an enumerable descriptor. They must be
		// configurable too, as a proxy may not claim a fixed property that its target lacks.
		getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
	});
}

const script = {
	run: makeRunner({}),
	host: {
		close: () => vexa.dialog.close(),
		setWidth() {},
		setHeight() {},
		editor: { focus() {} },
	},
	url: {
		getLocation: (then: Callback) => then({ hash: '', parameter: {}, parameters: {} }),
	},
};
Object.assign(window, { google: { script } });

/** For as long as the page is open. */
class MemoryStorage {
	private readonly items = new Map<string, string>();

	get length(): number {
		return this.items.size;
	}
	key(index: number): string | null {
		return [...this.items.keys()][index] ?? null;
	}
	getItem(key: string): string | null {
		// Only a missing key gives null; an empty string that was stored comes back as it is.
		return this.items.get(String(key)) ?? null;
	}
	setItem(key: string, value: unknown): void {
		this.items.set(String(key), String(value));
	}
	removeItem(key: string): void {
		this.items.delete(String(key));
	}
	clear(): void {
		this.items.clear();
	}
}
for (const name of ['localStorage', 'sessionStorage']) {
	// Defined anew, because plain assignment doesn't replace these properties of the window. Each
	// name gets a storage of its own.
	Object.defineProperty(window, name, { value: new MemoryStorage() });
}
// `assemble` waits for this before it puts the page in. Storage in memory is ready at once.
window.__gasStorageReady = Promise.resolve();

// --- The add-on's functions fetch from here, where nothing of the editor's server can be read

type FetchArgs = [
	url: string,
	method: string,
	contentType: string,
	payload: string,
	isBase64: boolean,
	headerNames: string[],
	headerValues: string[],
	followRedirects: boolean,
];

// True tells that the message was taken, not that the fetch is done. The answer follows later and
// carries the same `requestId`.
vexa._handleHostMessage = (message: ToExtension) => {
	if (message.msgId !== 'Extension_UrlFetch') return false;
	const { requestId, args } = message;
	fetchFor(args as FetchArgs)
		.catch((error): FetchResult => {
			// A failed fetch becomes an ordinary answer with code 0 and the error's text, so the
			// step below answers in either case.
			const nothing = { code: 0, headerNames: [], headerValues: [], body: '' };
			return { ...nothing, error: error?.message || String(error) };
		})
		.then((value) => {
			const answer = { msgId: 'Extension_UrlFetchResult', requestId, value };
			window.parent.postMessage(JSON.stringify(answer), '*');
		});
	return true;
};

async function fetchFor([
	url,
	method,
	contentType,
	payload,
	isBase64,
	names,
	values,
	follow,
]: FetchArgs): Promise<FetchResult> {
	// The two lists belong together by index: the first value goes with the first name.
	const headers = new Headers(names.map((name, i): [string, string] => [name, values[i]]));
	if (contentType) headers.set('Content-Type', contentType);
	// `atob` gives one letter for each byte, so "AP8=" becomes the bytes 0 and 255.
	const decode = () => Uint8Array.from(atob(payload), (letter) => letter.charCodeAt(0));
	// `fetch` rejects a GET or HEAD request that has a body, so the payload is left out there.
	const body = method === 'GET' || method === 'HEAD' ? undefined : isBase64 ? decode() : payload;
	const answer = await fetch(url, { method, headers, body, redirect: follow ? 'follow' : 'manual' });
	const bytes = new Uint8Array(await answer.arrayBuffer());
	return {
		code: answer.status,
		headerNames: [...answer.headers.keys()],
		headerValues: [...answer.headers.values()],
		body: toBase64(bytes),
		error: '',
	};
}
