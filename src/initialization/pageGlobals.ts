/**
 * The globals of the page: what the server filled into the template, what the page's address asks for, what
 * device this is, and where the server's things are. The bootstrap sets them before the client loads, and
 * they don't change; the rooms read them as `window.<name>`.
 */

import { mode, touch } from './deviceTests';
import { keyboard } from './keyboardMode';
import { memo } from './memo';
import type {} from './nativeShell';
import { PageParameters } from './PageParameters';
import { getFocusRingColor } from './pageElements';
import { Preferences } from './preferences';
import { logServer } from './serverLog';
import { readTemplate, type TemplateValues } from './templateValues';

/** An address that an embedding page may want to be another. */
export interface ProcessedAddress {
	url: string;
	type: 'print' | 'export' | 'insertfile' | 'slideshow' | 'slide';
}

const functions = {
	/** The server's HTTP address followed by the path. */
	makeHttpUrl: (path: string): string => window.host.replace(/^ws/, 'http') + window.serviceRoot + path,

	/** The document's address on the server: "/vexa/", the document, "/insertfile". */
	makeHttpUrlWopiSrc: (prefix: string, document: string, suffix: string, query?: string): string =>
		window.makeHttpUrl(prefix + encodeURIComponent(document) + suffix) + (query ? `?${query}` : ''),

	/** The address of a socket by way of the proxy, for a page that reaches the server through one. */
	makeWsUrl(address: string): string {
		const server = window.makeHttpUrl('');
		if (address.startsWith(server)) return address;
		const { pathname, search } = new URL(address, location.href);
		return server + pathname + search;
	},

	/** The early connection, or the one that followed it, is open. */
	isRawSocketOpen: (): boolean => window.socket?.readyState === WebSocket.OPEN,

	/** Whether a document of the type is drawn from its objects, and not from tiles. */
	startsDrawnFromVectors: (_docType: string): boolean => window.vexaParams.get('vector') === 'true',

	logServer,
	getFocusRingColor,
};

type PageFunctions = typeof functions;

declare global {
	interface Window extends TemplateValues, PageFunctions {
		vexaParams: PageParameters;
		mode: typeof mode;
		touch: typeof touch;
		keyboard: typeof keyboard;
		prefs: Preferences;
		memo: typeof memo;
		/** Its `language` names the language of the user interface. */
		langParamLocale: Intl.Locale;
		/** The connection to the server: the one that the bootstrap opened, later the one of the latest session. */
		socket?: WebSocket;
		/** The document is on its way to another server, and the page hears of the route to that. */
		migrating?: boolean;
		/** The page that frames the editor listens to it. */
		WOPIPostmessageReady?: boolean;
		/** An embedding page may define it. */
		processVexaUrl?(address: ProcessedAddress): string;
	}
}

export function setPageGlobals(): void {
	const values = readTemplate(document.getElementById('initial-variables'));
	Object.assign(window, values, functions, {
		langParamLocale: localeOf(values.langParam),
		vexaParams: new PageParameters(location.search),
		mode,
		touch,
		keyboard,
		prefs: new Preferences(),
		memo,
	});
}

function localeOf(language: string): Intl.Locale {
	try {
		return new Intl.Locale(language);
	} catch {
		return new Intl.Locale('en-US');
	}
}
