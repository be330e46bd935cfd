/**
 * The stages of the page's start after the first user interface stands, in the order in which they run.
 * Each method is called when its stage is reached and does what belongs to that moment.
 */

import { app } from '../../core/app';
import type { CommandStatus } from '../../map/handler/StateChanges';
import type { DocumentType, HostProperties } from '../../protocol/session';
import type { ViewSettings } from '../../protocol/settings';
import { RenderManager } from '../tiles/RenderManager';

/** Seconds that a request to the assistant may take. */
const AI_REQUEST_TIME = { usual: 300, shortest: 10 };

/** Few documents have tables with styles. What shows them comes with the first of these. */
const tableStyleStates = [
	...['.vyx:TableStyles', '.vyx:DatabaseSettings', '.vyx:TableStyleList'],
	...['.vyx:TableStyle', '.vyx:SetTableStyle'],
];

export class ServerConnectionService {
	/** Of the user's library of sources. */
	private _libraryKey?: string;
	private _areVisualsReady = false;

	constructor() {
		RenderManager.appendAfterVisualsReady(() => this.onVisualsReady());
	}

	/** The bars and panels that every document has are there. */
	onBasicUI(): void {
		app.console.debug('ServerConnectionService: onBasicUI');
		// Phones have no bar for them.
		if (window.mode.isSmallScreenDevice()) return;
		for (const commandName of tableStyleStates) {
			const tell = ({ value: state, isEnabled: enabled }: CommandStatus) =>
				app.definitions
					.tableStyles()
					.then(({ onCommandState }) => onCommandState({ commandName, state, enabled }))
					.catch(app.console.error);
			app.map.stateChangeHandler.follow(commandName, tell, app.map.signal);
		}
	}

	/** The host has said what the user may do with the file. It may say it again later. */
	onWopiProps({ AIConfigured, AIModelName, AIEthicalRating }: HostProperties): void {
		app.console.debug('ServerConnectionService: onWopiProps');
		this.setAIConfigured(Boolean(AIConfigured));
		this._nameAIModel(AIModelName, AIEthicalRating);
		app.map.uiManager.initializeAIAssistant();
	}

	/** The server has said how the user wants to see the document. It says it again when that changes. */
	onViewSetting(settings: ViewSettings): void {
		app.console.debug('ServerConnectionService: onViewSetting');
		app.slidra.savedViewMode = app.pennar.savedViewMode = settings.presentationViewMode;
		this.setAIConfigured(Boolean(settings.aiConfigured));
		const time = Number.parseFloat(settings.aiRequestTimeout ?? '');
		const { usual, shortest } = AI_REQUEST_TIME;
		app.map.aiRequestTimeout = Number.isNaN(time) ? usual : Math.max(shortest, time);
		this._nameAIModel(settings.aiModelName, settings.aiEthicalRating);
		this._followAISetup();
		this._libraryKey ||= settings.zoteroAPIKey;
		this._startCitations();
	}

	/** Nobody waits for them to see the document. */
	private _startCitations(): void {
		const { _libraryKey: key } = this;
		const isOffered = window.zoteroEnabled && !window.mode.isSmallScreenDevice();
		if (!key || !isOffered || !this._areVisualsReady) return;
		app.definitions
			.citations()
			.then(({ startCitations }) => startCitations(app.map, key))
			.catch(app.console.error);
	}

	/** Whether there is an assistant for this user. */
	setAIConfigured(configured: boolean): void {
		if (app.map.isAIConfigured === configured) return;
		app.map.isAIConfigured = configured;
		if (app.map.getDocType()) app.map.uiManager.notebookbar?.impl.refreshIfChanged();
	}

	/** Who has just set it up sees it. */
	private _followAISetup(): void {
		const { map } = app;
		map.uiManager.initializeAIAssistant();
		const isNew = map._aiJustConfigured && app.QFUtil.isAIAssistantOn(map);
		map._aiJustConfigured = false;
		if (isNew) map.backstageView?.hide();
		if (isNew && !map.assistant?.isVisible()) {
			map.uiManager.selectAIAssistantTab();
			app.dispatcher.dispatch('aichat');
		} else if (!map.isAIConfigured) map.assistant?.hide();
	}

	private _nameAIModel(name = '', rating = ''): void {
		app.map.aiModelName = name;
		app.map.aiEthicalRating = rating || 'U';
	}

	/** Those of the document's type are there too. */
	onSpecializedUI(docType: DocumentType): void {
		app.console.debug(`ServerConnectionService: onSpecializedUI - ${docType}`);
		app.map.fire('initializedui');
	}

	/** Runs on every "docloaded" of an open document, ahead of the first tile request. */
	onDocumentLoaded(): void {
		app.console.debug('ServerConnectionService: onDocumentLoaded');
	}

	/** The first pictures of the document are on the screen. */
	onVisualsReady(): void {
		app.console.debug('ServerConnectionService: onVisualsReady');
		this._areVisualsReady = true;
		this._startCitations();
		this._startExtensions();
	}

	/** Once for all the times that the document is loaded. */
	private _startExtensions(): void {
		const { extensions } = app.definitions;
		if (!extensions || !window.enableExperimentalFeatures || app.isReadOnly()) return;
		extensions()
			.then(({ startExtensions }) => startExtensions(app.map))
			.catch(app.console.error);
	}

	/** The sidebar has its first content, or none comes. */
	onSidebarSettled(): void {
		app.console.debug('ServerConnectionService: onSidebarSettled');
		app.onboardingTour?.onSidebarSettled();
	}
}
