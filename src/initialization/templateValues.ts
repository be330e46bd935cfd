/**
 * What the document server fills into the page template. Each value is an attribute of the template's
 * "initial-variables", called like the global here: `serviceRoot` comes from "data-service-root".
 */

import { readUIDefaults } from './preferences';

const text = (value: string) => value;
const flag = (value: string) => value === 'true';
/** A flag for which it matters that nobody has set it. */
const choice = (value: string) => (value ? value === 'true' : undefined);
const number = (absent: number) => (value: string) => Number(value) || absent;
const list = (value: string) => value.split(/[\s,]+/).filter(Boolean);

const readers = {
	// --- Access to the document, and the connection
	accessToken: text,
	/** When the token expires, in milliseconds since the epoch. */
	accessTokenTTL: text,
	noAuthHeader: text,
	/** Used by hosts that have no token. */
	accessHeader: text,
	/** The document server, such as "ws://localhost:9980". Empty when the server is misconfigured. */
	host: socketScheme,
	/** The origin of the page that frames the editor; empty for a page of this server. */
	hostOrigin: text,
	/** The document's address in the host's storage. */
	wopiSrc: text,
	/** The path prefix under which the server serves. */
	serviceRoot: text,
	/** The folder of the client's files below "/browser/". */
	versionPath: text,
	/** The server is reached through a proxy. */
	socketProxy: flag,
	indirectSocket: flag,
	routeToken: text,
	wopiHostId: text,
	/** Goes ahead of log lines that are posted. */
	vexaLogging: text,

	// --- Times and sizes
	idleTimeoutSecs: number(900),
	outOfFocusTimeoutSecs: number(120),
	/** So long after saving, the page doesn't say when it was. */
	minSavedMessageTimeoutSecs: number(0),
	/** The edge of a tile in core pixels. */
	tileSize: number(256),

	// --- What is switched on
	enableDebug: flag,
	enableAccessibility: flag,
	enableExperimentalFeatures: flag,
	enableMacrosExecution: flag,
	enableWelcomeMessage: flag,
	autoShowWelcome: flag,
	autoShowFeedback: flag,
	zoteroEnabled: flag,
	documentSigningEnabled: flag,
	translationEnabled: flag,
	canvasSlideshowEnabled: flag,
	wasmEnabled: flag,
	remoteLinksEnabled: flag,
	showAISidebar: flag,
	showAINotebookbar: flag,
	aiFirstUseNotice: choice,
	aiEthicalRatingMessage: choice,
	hideLegacyScriptWarning: flag,
	allowUpdateNotification: flag,
	/** False: the host's defaults win over what the user had chosen earlier. */
	savedUIState: choice,
	/** The host's defaults for preferences. */
	uiDefaults: readUIDefaults,
	/** "classic" or "notebookbar". */
	userInterfaceMode: text,

	// --- Addresses and texts
	feedbackUrl: text,
	/** Where the deployment's users help each other, and where they tell of faults. Without one, no menu offers it. */
	forumUrl: text,
	issueTrackerUrl: text,
	/** Where the host keeps the users' settings; empty when it keeps none. */
	wopiSettingBaseUrl: text,
	/** The administrator's settings for this page, which may bring extensions of their own. */
	presetConfigId: text,
	/** Where lists lie that change more often than the client, such as that of cloud services. */
	packageHost: text,
	/** Where people keep the sources that they cite. */
	zoteroUrl: text,
	accessibilityStatementUrl: text,
	/** The integrator's logo; "none" hides it. */
	logoURL: text,
	brandProductName: text,
	brandProductURL: text,
	brandWebsiteURL: text,
	vexawsdVersion: text,
	copyrightYear: text,
	vendor: text,
	/** The language of the user interface, such as "en-US"; empty when nobody asked for one. */
	langParam: text,
	extraExportFormats: list,
};

export type TemplateValues = { [Name in keyof typeof readers]: ReturnType<(typeof readers)[Name]> };

/** Without the element, or with placeholders that nobody filled, every value is its "absent" one. */
export function readTemplate(variables: Element | null): TemplateValues {
	const values = Object.entries(readers).map(([name, read]) => {
		const value = variables?.getAttribute(attributeOf(name)) ?? '';
		return [name, read(/^%\w+%$/.test(value) ? '' : value)];
	});
	return Object.fromEntries(values);
}

/** "data-access-token-ttl" for `accessTokenTTL`, "data-show-ai-sidebar" for `showAISidebar`. */
function attributeOf(name: string): string {
	const words = name.replace(/([a-z])([A-Z])/g, '$1-$2').replace(/([A-Z]+)([A-Z][a-z])/g, '$1-$2');
	return `data-${words.toLowerCase()}`;
}

/** The server may name itself without a scheme; then the page's own says whether the line is encrypted. */
function socketScheme(host: string): string {
	if (!host || host.includes('://')) return host;
	return `${location.protocol === 'https:' ? 'wss' : 'ws'}://${host}`;
}
