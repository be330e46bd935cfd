/** Messages between the editor and the pages of extensions, which it frames. All are JSON text. */

import type { ProxyCall, ScriptError } from '../extensions';

/** What the name of their frame tells them as they load, as JSON text. */
export interface ExtensionFrameName {
	lang: string;
	theme: EditorTheme;
	/** The extension's texts in that language, if it has any. */
	catalogue?: Record<string, string>;
	/** What an add-on has set on the template that the page is. */
	template?: object | null;
}

export type EditorTheme = 'light' | 'dark';

/**
 * What pages say. They number their calls themselves, from 0 each time they load; the ids of a page in a dialog begin with
 * "dlg-".
 */
export type FromExtension =
	| {
			msgId: 'Extension_Call';
			callId: string;
			kind: 'remote' | 'listen' | 'unlisten';
			name: string;
			args: unknown[];
	  }
	| { msgId: 'Extension_GasReadFile'; callId: string; url: string }
	| { msgId: 'Extension_SaveFile'; saveId: string; filename: string; mimeType: string; bytes: number[] }
	| {
			msgId: 'Extension_ShowDialog';
			dialogId: string;
			url: string;
			title?: string;
			width?: number;
			height?: number;
	  }
	| { msgId: 'Extension_DialogClose'; value: unknown }
	| { msgId: 'Extension_DialogCancel' }
	| { msgId: 'Extension_ProxyReturn'; callId: string; value: unknown }
	| { msgId: 'Extension_Resize'; height: number }
	| { msgId: 'Extension_TeardownDone' }
	/** Somebody works in the page. */
	| { msgId: 'Extension_Active' }
	| { msgId: 'Extension_UrlFetchResult'; requestId: string; value: FetchResult };

export type ToExtension =
	| { msgId: 'Extension_CallResult'; callId: string; ok?: unknown; err?: ScriptError }
	| ({ msgId: 'Extension_ProxyCall' } & ProxyCall)
	| { msgId: 'Extension_DocumentEvent'; name: string; payload: unknown }
	| { msgId: 'Extension_Command'; commandId: string }
	| {
			msgId: 'Extension_SaveFileResult';
			saveId: string;
			how?: 'download' | 'host' | 'filesystem';
			err?: string;
	  }
	| { msgId: 'Extension_DialogResult'; dialogId: string; cancelled: boolean; value?: unknown }
	| { msgId: 'Extension_Theme'; theme: EditorTheme }
	| { msgId: 'Extension_Teardown' }
	| { msgId: 'Extension_UrlFetch'; requestId: string; args: unknown[] };

/** What an add-on gets for a fetch. Without an answer `code` is 0, and `error` says why. */
export interface FetchResult {
	code: number;
	headerNames: string[];
	headerValues: string[];
	/** As base64. */
	body: string;
	error: string;
}

/** Nothing for what isn't such a message. What stands in it is a stranger's word all the same. */
export function readExtensionMessage<Message extends { msgId: string }>(data: unknown): Message | undefined {
	if (typeof data !== 'string') return undefined;
	try {
		const message = JSON.parse(data);
		return /^Extension_/.test(message?.msgId) ? message : undefined;
	} catch {
		return undefined;
	}
}
