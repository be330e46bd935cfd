/**
 * What extensions say of themselves, and how their scripts are run: those of its own kind, and add-ons that were written for
 * Apps Script. Scripts run on the server, and call back what only the page can do.
 */

import { sentAs } from './delivery';
import { excerpt, jsonForm, MessageError, type MessageForm, payloadOf, readJson } from './forms';

/** Also a folder's name, and part of actions and addresses. */
export const isExtensionId = (id: unknown): id is string => typeof id === 'string' && /^[\w-]+$/.test(id);

/** `manifest.json`, once its contributions have been put into it. */
export interface ExtensionManifest {
	manifestVersion?: string;
	name?: string;
	/** Beside it, as all its files are named. */
	icon?: string;
	/** The page of its panel. */
	entry?: string;
	/** The types of documents in which it is there; all if there are none. */
	supports?: string[];
	/** Scripts whose functions its pages call. */
	remote?: string[];
	contributes?: Contributions;
	/** An add-on for Apps Script. */
	isGasExtension?: boolean;
	/** It has functions to run. */
	gasContext?: object;
}

export interface Contributions {
	commands?: ExtensionCommand[];
	/** What stands in its own menu, and by the ids of our menus, what it adds to those. */
	extensionsMenu?: { command?: string; separator?: boolean }[];
	menus?: Record<string, string[]>;
	notebookbar?: ExtensionTab[];
	/** `key` is what `event.key` is called; of `modifier`, "ctrl", "alt" and "shift" count. */
	keybindings?: { command: string; key: string; modifier?: string[] }[];
}

export interface ExtensionCommand {
	id: string;
	title?: string;
	icon?: string;
	/** Its panel runs it, and not a script on the server. */
	panel?: boolean;
	/** Of an add-on: what runs. */
	gasFunctionName?: string;
}

/** What an extension adds to the ribbon. */
export interface ExtensionTab {
	tab: string;
	/** The name of the tab behind which it stands; else behind our own. */
	after?: string;
	groups?: { label?: string; items?: ExtensionTabItem[] }[];
}

/** A command as a button, or several in a menu. */
export interface ExtensionTabItem {
	type?: string;
	command?: string;
	title?: string;
	items?: { command?: string }[];
}

// --- Scripts on the server

/**
 * "remote" runs a function of the extension's scripts, "command" one of its commands, "gas" a function of an add-on; "listen"
 * and "unlisten" concern an event of the document. What happens then comes by the proxy.
 */
export const extensionCallKinds = ['remote', 'command', 'gas', 'listen', 'unlisten'] as const;

export interface ExtensionCall {
	/** Made by the page, for the result. */
	callId: string;
	extensionId: string;
	kind: (typeof extensionCallKinds)[number];
	name: string;
	/** Under which the script calls back. */
	proxyId: string | null;
	args: readonly unknown[];
}

/** → Runs it. `write` refuses names that would break the line. What the line loses the caller sends again, under the same id. */
export const extensionCall = sentAs<MessageForm<ExtensionCall>>('question', {
	prefix: 'callextension',
	write({ callId, extensionId, kind, name, proxyId, args }) {
		const words = [callId, extensionId, kind, name];
		if (words.some((word) => !/^\S+$/.test(word)))
			throw new MessageError(`Not the name of a function: ${name}`);
		return `callextension ${words.join(' ')}\n${JSON.stringify([proxyId, args])}`;
	},
	read(line) {
		const [, callId, extensionId, kind, name, json] =
			/^callextension (\S+) (\S+) (\S+) (\S+)\n([\s\S]*)$/.exec(line) ?? [];
		const call = json && readJson(json, 'callextension');
		if (!isExtensionId(extensionId) || !isKind(kind) || !Array.isArray(call) || !Array.isArray(call[1])) {
			throw new MessageError(`Not a call of an extension: ${excerpt(line)}`);
		}
		return { callId, extensionId, kind, name, proxyId: call[0] ?? null, args: call[1] };
	},
});

const isKind = (kind: string): kind is ExtensionCall['kind'] =>
	(extensionCallKinds as readonly string[]).includes(kind);

/** As scripts throw it; some engines write only its text. */
export type ScriptError = string | { name?: string; message?: string; stack?: string };

/** ← What a call has given: one result each. */
export interface ScriptResult {
	id: string;
	ok?: unknown;
	err?: ScriptError;
}
export const scriptResult = jsonForm<ScriptResult>('executescriptresult:');

/** ← A script asks the page for something. With a `callId` it waits for the answer. */
export interface ProxyCall {
	proxyId: string;
	method: string;
	args?: unknown[];
	callId?: string | null;
}
export const proxyCall = jsonForm<ProxyCall>('proxycall:');

/** → The answer, `null` for none. */
export const proxyReturn = sentAs<MessageForm<{ callId: string; value: unknown }>>('question', {
	prefix: 'proxyreturn',
	write: ({ callId, value }) => `proxyreturn ${callId} ${JSON.stringify(value ?? null)}`,
	read(line) {
		const [, callId, json] = /^(\S+) ([\s\S]*)$/.exec(payloadOf(line, 'proxyreturn')) ?? [];
		if (!callId) throw new MessageError(`Not an answer to a script: ${excerpt(line)}`);
		return { callId, value: readJson(json, 'proxyreturn') };
	},
});

/** ← What a script writes to its console. */
export const consoleMessage = jsonForm<{ extensionId: string; text: string }>('consolemsg:');
