/**
 * The globals of the page: what the server filled into the template, what the page's address asks for,
 * and what device this is. The bootstrap sets them before the client loads, and they don't change; the
 * rooms read them as `window.<name>`.
 */

import { mode, touch } from './deviceTests';
import { PageParameters } from './PageParameters';
import { type Preferences, prefs } from './preferences';

/** What the server's page template tells. */
interface TemplateValues {
	accessToken: string;
	/** When the token expires, in milliseconds since the epoch. */
	accessTokenTTL: string;
	noAuthHeader: string;
	/** Used by hosts that have no token. */
	accessHeader: string;
	/** The document server, such as "ws://localhost:9980". Empty when the server is misconfigured. */
	host: string;
	/** The path prefix under which the server serves. */
	serviceRoot: string;
	/** The folder of the client's files below "/browser/". */
	versionPath: string;
	brandProductName: string;
	/** Where the host keeps the users' settings; empty when it keeps none. */
	wopiSettingBaseUrl: string;
	/** The edge of a tile in core pixels. */
	tileSize: number;
	idleTimeoutSecs: number;
	outOfFocusTimeoutSecs: number;
	enableDebug: boolean;
	enableAccessibility: boolean;
	/** Formats that the server can write beside the common ones, such as "slidra_png" for a slide. */
	extraExportFormats: string[];
}

const text = (value: string) => value;
const flag = (value: string) => value === 'true';
const list = (value: string) => value.split(/[\s,]+/).filter(Boolean);
const number = (absent: number) => (value: string) => Number(value) || absent;

/** Each global, the attribute of the template's "initial-variables" that holds it, and how it is read. */
const template: {
	[Name in keyof TemplateValues]: [attribute: string, read: (value: string) => TemplateValues[Name]];
} = {
	accessToken: ['data-access-token', text],
	accessTokenTTL: ['data-access-token-ttl', text],
	noAuthHeader: ['data-no-auth-header', text],
	accessHeader: ['data-access-header', text],
	host: ['data-host', socketScheme],
	serviceRoot: ['data-service-root', text],
	versionPath: ['data-version-path', text],
	brandProductName: ['data-brand-product-name', text],
	wopiSettingBaseUrl: ['data-wopi-setting-base-url', text],
	tileSize: ['data-tile-size', number(256)],
	idleTimeoutSecs: ['data-idle-timeout-secs', number(900)],
	outOfFocusTimeoutSecs: ['data-out-of-focus-timeout-secs', number(120)],
	enableDebug: ['data-enable-debug', flag],
	enableAccessibility: ['data-enable-accessibility', flag],
	extraExportFormats: ['data-extra-export-formats', list],
};

declare global {
	interface Window extends TemplateValues {
		vexaParams: PageParameters;
		mode: typeof mode;
		touch: typeof touch;
		prefs: Preferences;
		/** The page runs in a native shell. */
		ThisIsAnApp?: boolean;
		/** The connection to the server: the one that the bootstrap opened, later the one of the latest session. */
		socket?: WebSocket;
		/** The server's HTTP address followed by the path. */
		makeHttpUrl(path: string): string;
	}
}

export function setPageGlobals(): void {
	Object.assign(window, readTemplate(document.getElementById('initial-variables')), {
		vexaParams: new PageParameters(location.search),
		mode,
		touch,
		prefs,
		makeHttpUrl: (path: string) => window.host.replace(/^ws/, 'http') + window.serviceRoot + path,
	});
}

/** Without the element, or with placeholders that nobody filled, every value is its "absent" one. */
function readTemplate(variables: Element | null): TemplateValues {
	const values = Object.entries(template).map(([name, [attribute, read]]) => {
		const value = variables?.getAttribute(attribute) ?? '';
		return [name, read(/^%\w+%$/.test(value) ? '' : value)];
	});
	return Object.fromEntries(values);
}

/** The server may name itself without a scheme; then the page's own says whether the line is encrypted. */
function socketScheme(host: string): string {
	if (!host || host.includes('://')) return host;
	return `${location.protocol === 'https:' ? 'wss' : 'ws'}://${host}`;
}
