/**
 * The user's settings; `map.settings`. They are a page of the server, which stores them too. What was saved
 * there takes effect in the open document at once.
 */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { reloadConfig, updateViewSettings } from '../../protocol/settings';
import type { FramedPageMessage, SettingsSaved } from '../../protocol/windowMessages/framedPages';
import type { MapEvents } from '../events';
import { EngineList } from './EngineList';
import { FramedPageHandler } from './FramedPageHandler';

const readList = (answer: unknown) => (Array.isArray(answer) ? answer : []);
const readRecord = (answer: unknown) => (typeof answer === 'object' ? answer : null);

export class SettingsHandler extends FramedPageHandler {
	readonly _url = app.QFUtil.getURL('adminIntegratorSettings.html');

	readonly sentenceCheckingPackages = new EngineList(
		'.vyx:SentenceCheckingPackages',
		'sentenceCheckingPackages',
		readList,
	);
	readonly remoteGrammarCheckers = new EngineList(
		'.vyx:RemoteGrammarCheckers',
		'remoteGrammarCheckers',
		readList,
	);
	readonly translationProviders = new EngineList(
		'.vyx:TranslationProviders',
		'translationProviders',
		readRecord,
	);
	private readonly _lists: EngineList[] = [
		this.sentenceCheckingPackages,
		this.remoteGrammarCheckers,
		this.translationProviders,
	];

	override addHooks(): void {
		super.addHooks();
		const { _map: map, signal } = this;
		// So that the answers are there before anybody opens the dialog.
		map.on('doclayerinit', () => void this._askEngine(), signal);
		map.on('commandvalues', (event) => this.onCommandValues(event), signal);
		// The engine says this when it has taken over the settings of a user.
		map.stateChangeHandler.follow('.vyx:Translate', () => this.forgetEngineSettings(), signal);
		map.on('documentsettingsscope', () => this.sendSettingsScope(), signal);
	}

	/** `target` is the id of the element in the page that is to be in view. */
	async showSettingsDialog(target?: string): Promise<void> {
		await this._askEngine();
		// The page is to show what holds here.
		window.prefs.sendPendingBrowserSettingsUpdate();
		const params = {
			ui_theme: window.prefs.getBoolean('darkTheme') ? 'dark' : 'light',
			lang: window.langParam,
			mobile: window.mode.isSmallScreenDevice(),
			desktop_app: window.mode.isOVDesktop(),
			access_token: window.accessToken,
			access_token_ttl: window.accessTokenTTL,
			wopi_setting_base_url: window.wopiSettingBaseUrl,
			disable_ai_settings: this._map.wopi.DisableAISettings,
			show_left_nav: true,
			scroll_target: target,
			sentence_checking: JSON.stringify(app.sentenceCheckingPackages ?? []),
			remote_checkers: JSON.stringify(app.remoteGrammarCheckers ?? []),
			translation_providers: JSON.stringify(app.translationProviders ?? null),
			...scope(),
		};
		// The page's first script looks for the language in the address.
		await this._load(`${this._url}?lang=${encodeURIComponent(window.langParam)}`, params, {
			prefix: 'iframe-settings',
			titlebar: _('Options'),
			modalButtons: [
				{ id: 'iframe-settings-cancel', text: _('Cancel'), run: () => this.removeIframe() },
				{ id: 'iframe-settings-save', text: _('Save'), run: () => this._save(), isDefault: true },
			],
			dialogCssClass: 'jsdialog-container ui-dialog qfkdialog_container ui-widget-content',
			// An address with the token would end up in logs.
			method: 'post',
		});
	}

	/** The dialog stays until the page has answered. */
	private _save(): true {
		this._iframeDialog?.postMessage({ MessageId: 'settings-save-all' });
		return true;
	}

	override onMessage(message: FramedPageMessage): void {
		switch (message.MessageId) {
			case 'settings-show':
				this._iframeDialog?.show();
				break;
			case 'settings-cancel':
				this.removeIframe();
				break;
			case 'settings-ready':
				this._iframeDialog?.postMessage(message);
				break;
			case 'settings-save-complete':
				this.removeIframe();
				this._onSaved(message as SettingsSaved).catch(app.console.error);
				break;
			case 'iframe-settings-load':
				if (!this._iframeDialog || this._iframeDialog.isVisible()) break;
				this.removeIframe();
				this._map.uiManager.showSnackbar(_('The settings could not be opened.'));
		}
	}

	private async _onSaved(saved: SettingsSaved): Promise<void> {
		const { documentSettings, browserSettings, viewSettings, aiJustConfigured, aiKeyMissing } = saved;
		if (documentSettings) {
			// Apps read the file themselves.
			if (!window.ThisIsAnApp) app.socket.sendMessage(reloadConfig);
			this.forgetEngineSettings();
		}
		if (browserSettings) {
			const { applyBrowserSettings } = await loadPart(() => import('./browserSettings'));
			applyBrowserSettings(this._map, browserSettings);
		}
		if (viewSettings) app.socket.sendMessage(updateViewSettings.write(viewSettings));
		const lacksKey = window.mode.isOVDesktop() && aiJustConfigured && aiKeyMissing;
		this._map._aiJustConfigured = Boolean(aiJustConfigured) && !lacksKey;
		this._map.uiManager.showSnackbar(
			lacksKey ? _('Settings saved. Add an API key to use the AI assistant.') : _('Settings saved'),
		);
	}

	// --- What the engine has

	private async _askEngine(): Promise<void> {
		const missing = this._lists.filter((list) => !list.isKnown());
		await Promise.all(missing.map((list) => list.ask()));
	}

	onCommandValues({ commandName, commandValues }: MapEvents['commandvalues']): void {
		this._lists.find(({ command }) => command === commandName)?.take(commandValues);
	}

	/** The rules for sentences come with the engine and stay. */
	forgetEngineSettings(): void {
		this.remoteGrammarCheckers.forget();
		this.translationProviders.forget();
	}

	sendSettingsScope(): void {
		if (!this._iframeDialog?.hasLoaded()) return;
		this._iframeDialog.postMessage({ MessageId: 'settings-scope', ...scope() });
	}
}

function scope(): { user_presets_applied: boolean; document_settings_live: boolean } {
	return {
		user_presets_applied: app.userPresetsApplied !== false,
		document_settings_live: app.documentSettingsLive !== false,
	};
}
