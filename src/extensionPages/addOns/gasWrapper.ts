/**
 * Shows a page of an add-on for Apps Script as `HtmlService` would: its includes are put in, its template is evaluated, and
 * its scripts run one after another, as they stand. The page comes through the editor, as this one may fetch none.
 */

import { console } from '../../core/console';
import { given } from '../kit/given';
import type { ExtensionKit } from '../kit/vexa';
import { evaluateTemplate } from './template/evaluateTemplate';

const { vexa } = window as unknown as { vexa: ExtensionKit };

declare global {
	interface Window {
		/** The add-on's functions on the server. */
		__gasFunctionNames?: string[];
		__gasStorageReady?: Promise<unknown>;
	}
}

/** Milliseconds after which nothing more waits for a script. */
const SCRIPT_TIME = 10_000;

const INCLUDE = /<\?!=\s*include\(\s*['"]([^'"]+)['"]\s*\)\s*;?\s*\?>/g;

const parameters = new URLSearchParams(location.search);

function parameter(name: string): string {
	const value = parameters.get(name);
	if (!value) throw new Error(`missing "${name}" query parameter`);
	return value;
}

const fetchText = (address: string) =>
	vexa._postCall({ msgId: 'Extension_GasReadFile', url: address }) as Promise<string>;

async function assemble(): Promise<void> {
	const base = new URL(parameter('base'), document.baseURI).href;
	const sidebar = parameter('sidebar');
	const values: object | null = given.template ?? JSON.parse(parameters.get('template') ?? 'null');
	// A library's page includes the library's files.
	const library = /^_vexa-gas-libraries\/[^/]+\/[^/]+\//.exec(sidebar)?.[0] ?? '';
	const project = new URL(library, base).href;

	const listing = JSON.parse(await fetchText(new URL('_vexa-gas.json', base).href));
	window.__gasFunctionNames = listing.functions ?? [];
	await window.__gasStorageReady;
	const page = await expandScriptlets(await fetchText(new URL(sidebar, base).href), project);
	if (!values && page.includes('<?')) {
		console.warn('gas-wrapper: unhandled template scriptlets remain in', sidebar);
	}
	const markup = values ? evaluateTemplate(page, values) : page;
	const parsed = new DOMParser().parseFromString(markup, 'text/html');
	await injectNodes(parsed.head, document.head);
	vexa._showTheme();
	for (const { name, value } of parsed.body.attributes) document.body.setAttribute(name, value);
	await injectNodes(parsed.body, document.body);
	vexa.l10n.apply();
	document.getElementById('gas-loading')?.remove();
}

/** What is included is not searched for more. */
async function expandScriptlets(html: string, project: string): Promise<string> {
	let expanded = '';
	let end = 0;
	for (const { 0: whole, 1: name, index } of html.matchAll(INCLUDE)) {
		const text = await fetchText(new URL(`${name}.html`, project).href).catch((error) => {
			console.warn(`gas-wrapper: include(${name}) failed:`, error);
			return `<!-- gas-wrapper: include(${name}) failed: ${messageOf(error).replace(/[<>]/g, '')} -->`;
		});
		expanded += html.slice(end, index) + text;
		end = index + whole.length;
	}
	return expanded + html.slice(end);
}

async function injectNodes(source: Element, target: Element): Promise<void> {
	for (const node of [...source.childNodes]) {
		if (node instanceof HTMLTitleElement) document.title = node.text;
		else if (node instanceof HTMLScriptElement) await insertScript(node, (script) => target.append(script));
		else {
			target.append(node);
			if (!(node instanceof Element)) continue;
			for (const script of node.querySelectorAll('script')) {
				await insertScript(script, (fresh) => script.replaceWith(fresh));
			}
		}
	}
}

/** Scripts that were parsed elsewhere never run; copies do. */
async function insertScript(
	parsed: HTMLScriptElement,
	put: (script: HTMLScriptElement) => void,
): Promise<void> {
	const script = document.createElement('script');
	for (const { name, value } of parsed.attributes) script.setAttribute(name, value);
	if (!parsed.src) {
		script.text = parsed.text;
		put(script);
		return;
	}
	script.async = false;
	const ended = new Promise((resolve) => {
		script.onload = script.onerror = resolve;
		setTimeout(resolve, SCRIPT_TIME);
	});
	put(script);
	await ended;
}

const messageOf = (error: unknown) => (error as Error)?.message || String(error);

function fail(error: unknown): void {
	const note = document.createElement('div');
	note.id = 'gas-error';
	note.textContent = `Apps Script wrapper: ${messageOf(error)}`;
	document.body.append(note);
	console.warn(`gas-wrapper: ${messageOf(error)}`);
}

if (parameters.get('vexaRole') === 'dialog') document.documentElement.classList.add('gas-dialog');
// Without a page to show it only fetches for the add-on.
if (location.search) assemble().catch(fail);
