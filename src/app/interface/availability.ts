/** Whether the user has settings and an AI assistant here. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

const aiAssistantTurnedOffPreference = 'aichat.turnedOff';

export const availability = {
	aiAssistantTurnedOffPreference,

	canOpenSettings(): boolean {
		if (!window.prefs.canPersist) return false;
		return Boolean(window.ThisIsAnApp || window.wopiSettingBaseUrl);
	},

	/** The client has an assistant, and it works or the user can set it up. */
	isAIAssistantAvailable(map: DocumentView): boolean {
		if (!app.definitions.aiAssistant || map.wopi.IsAnonymousUser) return false;
		return map.isAIConfigured || (!map.wopi.DisableAISettings && availability.canOpenSettings());
	},

	isAIAssistantTurnedOff(): boolean {
		return window.prefs.getBoolean(aiAssistantTurnedOffPreference);
	},

	isAIAssistantOn(map: DocumentView): boolean {
		return map.isAIConfigured && !availability.isAIAssistantTurnedOff();
	},
};
