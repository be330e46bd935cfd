/**
 * What pages of extensions load first: `window.vexa`, their way to the editor. They stand in a sandbox, and reach neither the
 * editor's objects nor its storage.
 */

import { console } from '../../core/console';
import type { ToExtension } from '../../protocol/windowMessages/extensionFrames';
import { Listeners, runHandler } from './documentEvents';
import { Host } from './Host';
import { showTheme } from './theme';
import { applyL10n, dir, lang, loadTranslations, translate, translateCount } from './translations';

type Remote = Record<string, (...args: unknown[]) => Promise<unknown>>;

const host = new Host(take);
const listeners = new Listeners(host);
/** Commands wait until the page can run them. */
const commands: string[] = [];
let onCommand: ((commandId: string) => void) | null = null;

const kit = {
	lang,
	dir,
	_: translate,
	_n: translateCount,
	l10n: { apply: applyL10n, ready: loadTranslations() },
	idPrefix: host.idPrefix,
	/** Its members are the functions of the extension's scripts on the server. */
	remote: new Proxy({} as Remote, {
		get(_target, name) {
			// Else it would pass for a promise.
			if (typeof name !== 'string' || name === 'then') return undefined;
			return (...args: unknown[]) => host.call({ msgId: 'Extension_Call', kind: 'remote', name, args });
		},
	}),
	_postCall: host.call.bind(host),
	_showTheme: () => showTheme(),
	saveFile: host.save.bind(host),
	dialog: {
		open: host.openDialog.bind(host),
		close: (value: unknown = null) => host.post({ msgId: 'Extension_DialogClose', value }),
		cancel: () => host.post({ msgId: 'Extension_DialogCancel' }),
	},
	document: listeners.document,
};

export type ExtensionKit = typeof kit & {
	onCommand: typeof onCommand;
	/** For other scripts of the page: whether they have used a message. */
	_handleHostMessage?(message: ToExtension): unknown;
};

const page = window as unknown as { vexa: ExtensionKit };
page.vexa = Object.assign(page.vexa ?? {}, kit) as ExtensionKit;
Object.defineProperty(page.vexa, 'onCommand', {
	enumerable: true,
	configurable: true,
	get: () => onCommand,
	set(handler: unknown) {
		onCommand = typeof handler === 'function' ? (handler as typeof onCommand) : null;
		while (onCommand && commands.length) runCommand(commands.shift()!);
	},
});

const runCommand = (id: string) => runHandler('vexa.onCommand', onCommand as (id: unknown) => void, id);

function take(message: ToExtension): void {
	if (message.msgId === 'Extension_ProxyCall') void listeners.take(message);
	else if (message.msgId === 'Extension_DocumentEvent') listeners.tell(message.name, message.payload);
	else if (message.msgId === 'Extension_Command') {
		if (onCommand) runCommand(message.commandId);
		else commands.push(message.commandId);
	} else if (message.msgId === 'Extension_Theme') showTheme(message.theme);
	else if (message.msgId === 'Extension_Teardown') {
		listeners.detachAll();
		host.post({ msgId: 'Extension_TeardownDone' });
	} else if (!page.vexa._handleHostMessage?.(message)) {
		console.warn(`postMessage has unexpected msgId: ${message.msgId}`);
	}
}

showTheme();
document.addEventListener('DOMContentLoaded', () => showTheme());

window.addEventListener('pagehide', () => listeners.detachAll());

// --- The frame is as high as the page

/** The document's own height is never less than that of its frame. */
const tellHeight = () => {
	if (document.body) host.post({ msgId: 'Extension_Resize', height: document.body.offsetHeight });
};
const followBody = () => new ResizeObserver(tellHeight).observe(document.body);
if (document.body) followBody();
else document.addEventListener('DOMContentLoaded', followBody);
window.addEventListener('load', tellHeight);

// --- People at work in it

/** Milliseconds. The editor dims its page over people who seem to be away. */
const ACTIVE_INTERVAL = 60_000;
let lastActive = 0;
for (const type of ['keydown', 'pointerdown']) {
	window.addEventListener(type, () => {
		if (Date.now() - lastActive < ACTIVE_INTERVAL) return;
		lastActive = Date.now();
		host.post({ msgId: 'Extension_Active' });
	});
}

/** Whoever had to wait for the connection writes on where they were. */
let lastField: Element | null = null;
window.addEventListener('focusin', ({ target }) => {
	lastField = target as Element;
});
window.addEventListener('focus', () => {
	if (document.activeElement === document.body) (lastField as HTMLElement | null)?.focus();
});

// The editor hears no keys from here.
window.addEventListener('keydown', ({ key, defaultPrevented }) => {
	if (key === 'Escape' && !defaultPrevented && host.idPrefix) page.vexa.dialog.cancel();
});
