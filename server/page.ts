/** Serves the built page and its files over HTTP. */

import { readFile } from 'node:fs/promises';
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { join, posix } from 'node:path';
import sirv from 'sirv';
import { userOfToken } from '../src/protocol/storage';
import { ConsoleLogin } from './admin/login';
import { LIBRARY_PATH } from './citations/library';
import { asDesktopPage } from './desktop/desktopPages';
import { userNameIn } from './Library';
import { log } from './log';
import { serveExtensions } from './scripts/files';
import { serveSettings } from './settings/requests';
import { settingsAddress, settingsPageValues } from './settings/settingsPage';
import type { UserSettings } from './settings/UserSettings';

export const SERVER_VERSION = '1.0';
/** The files lie under "/browser/" and their version. */
const VERSION_PATH = 'dist';
export const FILES = `/browser/${VERSION_PATH}`;
const PAGE = `${FILES}/vexa.html`;
/** The page without bars, for looking into a document. */
const PREVIEW = `${FILES}/vexa-preview.html`;
const SETTINGS_PAGE = `${FILES}/adminIntegratorSettings.html`;
/** A form with an access token is far smaller, and so is a log line. */
const LARGEST_BODY = 100_000;

/** The address of the page that opens a document. */
export function pageFor(document: string): string {
	return `${PAGE}?WOPISrc=${encodeURI(document)}&revisionhistory=true`;
}

/** However it is written: "//admin/" and "%61dmin/" lead to the same files. */
const isOfConsole = (pathname: string): boolean =>
	posix.normalize(decodeURI(pathname)).toLowerCase().startsWith(`${FILES}/admin/`);

/** `preset` names the folder of an administrator's own extensions. */
export function servePage(
	folder: string,
	firstDocument: string,
	settings: UserSettings,
	preset?: string,
	login = new ConsoleLogin(),
): RequestListener {
	const extensions = serveExtensions(folder, {
		folderOf: (name) => settings.extensionsOfPreset(name),
		preset,
	});
	const settingsRequests = serveSettings(FILES, settings);
	const serveFile = sirv(folder, {
		// Looks for the files anew each time: a build may have replaced them.
		dev: true,
		// The build puts compressed files beside the others.
		brotli: true,
		gzip: true,
		setHeaders(response, path) {
			// Another content has another name.
			if (path.startsWith('/assets/')) {
				response.setHeader('Cache-Control', 'public, max-age=31536000, immutable');
			}
		},
	});
	return async (request, response) => {
		try {
			const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
			if (settingsRequests(request, response)) return;
			if (pathname === '/') response.writeHead(302, { Location: pageFor(firstDocument) }).end();
			else if (pathname === PAGE || pathname === PREVIEW) {
				const form = request.method === 'POST' ? await readForm(request) : searchParams;
				const source = searchParams.get('WOPISrc') ?? '';
				// Nobody sends a token along with the path of a document.
				const token = source && (form.get('access_token') ?? '');
				const user = userNameIn(source) ?? userOfToken(token) ?? '';
				const values = valuesFor(request, searchParams, form, user);
				const isDesktop = searchParams.get('app') === 'desktop';
				const change = pathname === PREVIEW ? asPreview : isDesktop ? asDesktopPage : undefined;
				const all = { ...values, PRESET_CONFIG_ID: settings.presetOf(user) ?? preset };
				await sendPage(response, join(folder, 'vexa.html'), all, change);
			} else if (pathname === SETTINGS_PAGE) {
				const values = settingsPageValues(await readForm(request));
				await sendPage(response, join(folder, 'adminIntegratorSettings.html'), values);
			} else if (pathname === `${FILES}/browser-logging` && isJsonPost(request)) {
				log(await readBody(request), 'page');
				response.writeHead(204).end();
			} else if (pathname.startsWith(`${FILES}/`)) {
				if (isOfConsole(pathname) && !login.letsIn(request, response)) return;
				request.url = request.url!.slice(FILES.length);
				if (extensions(request, response)) return;
				serveFile(request, response, () => void response.writeHead(404).end('Not found'));
			} else response.writeHead(404).end('Not found');
		} catch (error) {
			log(`Request failed: ${(error as Error).message}`);
			if (!response.headersSent) response.writeHead(500);
			response.end();
		}
	};
}

/** What stands for the placeholders of the template; what is missing here becomes empty. */
function valuesFor(
	{ headers: { host } }: IncomingMessage,
	parameters: URLSearchParams,
	form: URLSearchParams,
	user: string,
): Record<string, string | null | undefined> {
	const server = `http://${host}`;
	const defaults = form.get('ui_defaults') ?? '';
	return {
		ACCESS_TOKEN: form.get('access_token'),
		ACCESS_TOKEN_TTL: form.get('access_token_ttl'),
		HOST: host,
		VERSION_PATH,
		WOPI_SRC: parameters.get('WOPISrc'),
		VEXA_LOGGING: 'page',
		MIN_SAVED_MESSAGE_TIMEOUT_SECS: '60',
		TILE_SIZE: '256',
		// So that nobody has to wait for a quarter of an hour to see it.
		IDLE_TIMEOUT_SECS: parameters.get('idletimeout'),
		OUT_OF_FOCUS_TIMEOUT_SECS: parameters.get('outoffocustimeout'),
		ENABLE_ACCESSIBILITY: 'true',
		ENABLE_EXPERIMENTAL_FEATURES: 'true',
		// Where lists for the client lie that change without it.
		PACKAGE_HOST: server + FILES,
		DOCUMENT_SIGNING_ENABLED: 'true',
		ZOTERO_ENABLED: 'true',
		ZOTERO_URL: server + LIBRARY_PATH,
		ENABLE_WELCOME_MESSAGE: 'true',
		REMOTE_LINKS_ENABLED: 'true',
		// Older servers play presentations from files.
		CANVAS_SLIDESHOW_ENABLED: parameters.get('canvasslideshow') ?? 'true',
		USER_INTERFACE_MODE: 'notebookbar',
		UI_DEFAULTS: defaults,
		SAVED_UI_STATE: String(!/(^|;)SavedUIState=false(;|$)/.test(defaults)),
		LANG_PARAM: parameters.get('lang'),
		BRAND_PRODUCT_NAME: 'Vexa',
		BRAND_PRODUCT_URL: `${server}/`,
		BRAND_WEBSITE_URL: `${server}/`,
		COPYRIGHT_YEAR: String(new Date().getFullYear()),
		VENDOR: 'Vexa',
		VEXAWSD_VERSION: SERVER_VERSION,
		FEEDBACK_URL: `${server}${FILES}/feedback/feedback.html`,
		FORUM_URL: process.env.FORUM_URL,
		ISSUE_TRACKER_URL: process.env.ISSUE_TRACKER_URL,
		WOPI_SETTING_BASE_URL: settingsAddress(server, user),
	};
}

const asPreview = (page: string) => page.replace('<html', '<html data-interactive-preview');

async function sendPage(
	response: ServerResponse,
	file: string,
	values: Record<string, string | null | undefined>,
	change = (page: string) => page,
): Promise<void> {
	const template = await readFile(file, 'utf8');
	const page = change(template.replace(/%([A-Z_]+)%/g, (_, name) => escapeAttribute(values[name] ?? '')));
	response
		.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' })
		.end(page);
}

function escapeAttribute(text: string): string {
	return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

async function readForm(request: IncomingMessage): Promise<URLSearchParams> {
	return new URLSearchParams(await readBody(request));
}

async function readBody(request: IncomingMessage): Promise<string> {
	let body = '';
	for await (const chunk of request.setEncoding('utf8')) {
		body += chunk;
		if (body.length > LARGEST_BODY) throw new Error('the body is too large');
	}
	return body;
}

/** Browsers let pages of other sites post many things unasked, but not this type. */
function isJsonPost({ method, headers }: IncomingMessage): boolean {
	return method === 'POST' && headers['content-type'] === 'application/json';
}
