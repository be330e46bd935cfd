/**
 * Add-ons fetch from pages of their own, which can read nothing of this server: from the one that has begun the run, or else
 * from one that nobody sees.
 */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import {
	type FetchResult,
	type FromExtension,
	readExtensionMessage,
	type ToExtension,
} from '../../../protocol/windowMessages/extensionFrames';

/**
 * Passes an add-on's fetch to a frame as a message and settles the promise when that frame
 * answers. Requests wait in one map under an id of their own; the message listener and the timer
 * that looks for closed frames run only while it has entries. A frame that is gone gives a result
 * with an error, not a rejection.
 */
export const failedFetch = (error: string): FetchResult => ({
	...{ code: 0, headerNames: [], headerValues: [], body: '' },
	error,
});

const waiting = new Map<string, { frame: Window; settle(result: FetchResult): void }>();
let lastId = 0;
let watch: number | undefined;
let hiddenFrame: Promise<Window> | undefined;

export async function fetchForAddOn(args: unknown[], page?: Window): Promise<FetchResult> {
	// The promise is kept, not the window, so calls that come while the frame is still loading
	// share it.
	hiddenFrame ??= page ? undefined : openHiddenFrame();
	const frame = page ?? (await hiddenFrame!);
	if (frame.closed) return failedFetch('the frame that made the call is gone');
	const requestId = String(lastId++);
	const { promise, resolve } = Promise.withResolvers<FetchResult>();
	if (!waiting.size) startWatch();
	waiting.set(requestId, { frame, settle: resolve });
	const message: ToExtension = { msgId: 'Extension_UrlFetch', requestId, args };
	// Its origin is none that could be named.
	frame.postMessage(JSON.stringify(message), '*');
	return promise;
}

async function openHiddenFrame(): Promise<Window> {
	const frame = document.createElement('iframe');
	frame.hidden = true;
	// Without allow-same-origin the frame gets an opaque origin, which keeps this server's data
	// from its scripts.
	frame.setAttribute('sandbox', 'allow-scripts');
	frame.src = QFUtil.getURL('extensions/gas-wrapper.html');
	const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
	document.body.append(frame);
	// A message posted before the page has loaded would find no listener there.
	await loaded;
	return frame.contentWindow!;
}

/** A page that is closed answers nothing more. */
function startWatch(): void {
	window.addEventListener('message', onMessage);
	watch ??= window.setInterval(() => {
		for (const [id, { frame, settle }] of waiting) {
			if (!frame.closed) continue;
			waiting.delete(id);
			settle(failedFetch('the frame that made the call is gone'));
		}
		stopWatch();
	}, 1000);
}

function stopWatch(): void {
	if (waiting.size) return;
	window.clearInterval(watch);
	watch = undefined;
	window.removeEventListener('message', onMessage);
}

function onMessage({ data, source }: MessageEvent): void {
	const message = readExtensionMessage<FromExtension>(data);
	if (message?.msgId !== 'Extension_UrlFetchResult') return;
	const { requestId, value } = message;
	const request = waiting.get(requestId);
	// The id alone isn't enough: the answer must come from the very window that was asked.
	if (request?.frame !== source) {
		app.console.warn(`Extension_UrlFetchResult: unknown requestId ${requestId}`);
		return;
	}
	waiting.delete(requestId);
	request.settle(value);
	stopWatch();
}
