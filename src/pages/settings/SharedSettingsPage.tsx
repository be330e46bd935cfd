/**
 * What a user has set beside any one document: how the editor looks, which words are right, which assistant answers, and
 * which files come along to every document. The editor shows the page in a dialog, whose Save button saves all.
 */

import { console } from '../../core/console';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { BrowserSettings } from '../../protocol/settings';
import type { FramedPageMessage, SettingsSaved } from '../../protocol/windowMessages/framedPages';
import { readWindowMessage } from '../../protocol/windowMessages/readWindowMessage';
import { note } from './fields';
import { showScope } from './files/documentSettings';
import { SettingsServer, type SharedFiles } from './SettingsServer';
import { type SettingsSection, sections } from './sections';
import { getDefaultViewSettings, type ViewSettingsRecord } from './viewSettings';
import './settings.css';

/** By the names of the page template, in the manner of `dataset`. Those that nobody has filled in are empty. */
export type PageVariables = Record<
	| 'accessToken'
	| 'wopiSettingBaseUrl'
	| 'serviceRoot'
	| 'scrollTarget'
	| 'mobile'
	| 'desktopApp'
	| 'disableAiSettings'
	| 'iframeType',
	string
> &
	DOMStringMap;

export class SharedSettingsPage {
	readonly variables: PageVariables;
	readonly server: SettingsServer;
	browserSettings: BrowserSettings = {};
	files: SharedFiles = {};
	view: ViewSettingsRecord = getDefaultViewSettings();
	/** As it was before anything was changed here. */
	readonly storedView = getDefaultViewSettings();
	/** What follows for the editor. Sections add to it as they save. */
	readonly saved: Partial<SettingsSaved> = {};
	/** Until then the fields are empty, and saving them would delete what is stored. */
	private isLoaded = false;
	private isSaving = false;
	private readonly area = document.getElementById('allConfigSection')!;
	private readonly failure = (<p role="alert" />) as HTMLElement;

	constructor() {
		this.variables = document.getElementById('initial-variables')!.dataset as PageVariables;
		this.server = new SettingsServer(this.variables);
	}

	async init(): Promise<void> {
		const { variables, server, area, failure } = this;
		window.addEventListener('message', (event) => this.onMessage(event));
		// The editor has a main part, too.
		area.ariaLabel = _('Settings');
		area.append(<h1 class="visuallyhidden">{_('Settings')}</h1>, failure);
		if (!variables.accessToken && !variables.wopiSettingBaseUrl) {
			failure.textContent = _('Shared Config URL is missing in initial variables.');
		}
		try {
			const [browserSettings, view, files] = await Promise.all([
				server.browserSettings(),
				server.viewSettings(),
				server.files(),
			]);
			Object.assign(this, { browserSettings, files });
			Object.assign(this.view, view);
			Object.assign(this.storedView, view);
		} catch {
			failure.textContent = unreadable();
			this.tellEditor({ MessageId: 'settings-show' });
			return;
		}
		const offered = sections.filter((section) => section.isOffered?.(this) ?? true);
		area.before(this.makeNavigation(offered));
		for (const section of offered) area.append(await this.makeSection(section));
		showScope(variables.userPresetsApplied !== 'false', variables.documentSettingsLive !== 'false');
		this.isLoaded = true;
		this.tellEditor({ MessageId: 'settings-show' });
		if (variables.scrollTarget) goTo(variables.scrollTarget);
	}

	private makeNavigation(offered: readonly SettingsSection[]): HTMLElement {
		return (
			<nav aria-label={_('Settings')}>
				{offered.map(({ id, title }) => (
					<a
						href={`#${id}`}
						onClick={(event) => {
							// The page's address stays as it is: it is none that could be opened again.
							event.preventDefault();
							goTo(id);
						}}
					>
						{title}
					</a>
				))}
			</nav>
		) as HTMLElement;
	}

	private async makeSection(section: SettingsSection): Promise<HTMLElement> {
		const { id, title } = section;
		return (
			<section id={id} aria-labelledby={`${id}-title`} tabindex={-1}>
				<h2 id={`${id}-title`}>{title}</h2>
				{await this.contentOf(section)}
			</section>
		) as HTMLElement;
	}

	/** People can still use the other sections when one can't be read. */
	private async contentOf(section: SettingsSection): Promise<Node> {
		try {
			return await section.make(this);
		} catch (error) {
			console.error(`The section ${section.id} can't be shown:`, error);
			return note(unreadable());
		}
	}

	// --- The editor around it

	private tellEditor(message: FramedPageMessage): void {
		window.parent.postMessage(JSON.stringify(message), location.origin);
	}

	private onMessage({ source, origin, data }: MessageEvent): void {
		if (source !== window.parent || origin !== location.origin) return;
		const message = readWindowMessage<FramedPageMessage>(data);
		if (message?.MessageId === 'settings-save-all') void this.save();
		else if (message?.MessageId === 'settings-scope') {
			showScope(message.user_presets_applied, message.document_settings_live);
		}
	}

	/** Whoever presses Save again while something is asked has to answer first. */
	private async save(): Promise<void> {
		if (!this.isLoaded || this.isSaving) return;
		this.isSaving = true;
		await this.saveAll();
		this.isSaving = false;
	}

	/** Files first, then the rest. What can't be saved is named, and the page stays. */
	private async saveAll(): Promise<void> {
		const { failure, server, saved, view } = this;
		failure.textContent = '';
		for (const section of sections) {
			try {
				if ((await section.save?.(this)) === false) return;
			} catch (error) {
				failure.textContent = `${section.title}: ${(error as Error).message}`;
				failure.scrollIntoView();
				return;
			}
		}
		try {
			const settings = JSON.stringify(this.browserSettings);
			await server.ask('uploadSettings', { browser_settings: settings });
		} catch {
			failure.textContent = _('The settings could not be saved.');
			return;
		}
		this.tellEditor({
			...saved,
			MessageId: 'settings-save-complete',
			browserSettings: this.browserSettings,
			viewSettings: view,
		});
	}
}

const unreadable = () => _('Something went wrong. Please try to refresh the page.');

/** Tab leads on from there. */
function goTo(id: string): void {
	const section = document.getElementById(id);
	section?.scrollIntoView();
	section?.focus({ preventScroll: true });
}
