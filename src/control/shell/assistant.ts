/** Whether the assistant is there: the user's own switch, and whether it opens with the document. */

import type { ActionRow } from '../../app/actionTable';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { UIManager } from './UIManager';

const TAB = 'AIAssistant';

export const assistantActions: ActionRow[] = [
	['aiassistanton', () => app.map.uiManager.setAIAssistantTurnedOff(false)],
	['aiassistantoff', () => app.map.uiManager.setAIAssistantTurnedOff(true)],
];

export const assistant = {
	/** Opens it once, when the panes are there and the server has said that there is one, in whichever order. */
	initializeAIAssistant(this: UIManager): void {
		const { map } = app;
		if (this.aiInitialStateApplied || !this.documentReadyForAI || !map.isAIConfigured) return;
		if (!window.mode.isDesktop()) return;
		this.aiInitialStateApplied = true;
		this.notebookbar?.impl.refreshIfChanged();
		if (!this.shouldShowAISidebar() || QFUtil.isAIAssistantTurnedOff() || map.assistant?.isVisible()) return;
		map.sidebar?.closeForNow();
		app.dispatcher.dispatch('aichat');
	},

	/** As the host wants it, else as the server does. */
	shouldShowAISidebar(this: UIManager): boolean {
		const wish = window.prefs._getUIDefault(`${app.map.getDocType()}.ShowAISidebar`);
		return wish === undefined ? Boolean(window.showAISidebar) : wish === 'true';
	},

	shouldSelectAIAssistantTab(this: UIManager): boolean {
		const wish = window.prefs._getUIDefault(`${app.map.getDocType()}.ShowAINotebookbar`);
		return wish === undefined ? Boolean(window.showAINotebookbar) : wish === 'true';
	},

	/** A press on the selected tab would fold the ribbon. */
	selectAIAssistantTab(this: UIManager): void {
		const tab = document.getElementById(`${TAB}-tab-label`);
		if (!tab || this.hiddenTabs.has(TAB)) return;
		if (!tab.classList.contains('selected') || this.isNotebookbarCollapsed()) tab.click();
	},

	setAIAssistantTurnedOff(this: UIManager, turnedOff: boolean): void {
		const { map } = app;
		window.prefs.set(QFUtil.aiAssistantTurnedOffPreference, String(turnedOff));
		window.prefs.sendPendingBrowserSettingsUpdate();
		this.notebookbar?.impl.refreshIfChanged();
		if (turnedOff) {
			if (map.assistant?.isRequestInProgress()) map.assistant.stopRequest();
			map.assistant?.hide();
			this.showAIAssistantTurnedOff();
		}
		map.focus();
	},

	showAIAssistantTurnedOff(this: UIManager): void {
		const wayBack = _('You can turn it on again in the AI Assistant tab.');
		this.showSnackbar(`${_('The AI Assistant is turned off.')} ${wayBack}`);
	},

	isAIAssistantTabOffered(this: UIManager): boolean {
		const hasRibbon = this.getCurrentMode() === 'notebookbar';
		return hasRibbon && !this.hiddenTabs.has(TAB) && QFUtil.isAIAssistantAvailable(app.map);
	},
};
