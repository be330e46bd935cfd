/**
 * What the editor and the pages that it shows in dialogs tell each other: window messages with JSON text, in
 * both directions.
 */

import type { ViewSettings } from '../settings';

/** Without further members unless the table says otherwise. */
export type FramedPageMessage =
	| { MessageId: 'settings-show' | 'settings-cancel' | 'settings-ready' | 'settings-save-all' }
	| SettingsSaved
	| SettingsScope
	| { MessageId: 'welcome-show' | 'welcome-close' }
	| WelcomeTexts
	| { MessageId: `feedback-${'show' | 'never' | 'later' | 'submit' | 'close'}` }
	/** The editor's own: a page has had its time to ask to be shown. */
	| { MessageId: `iframe-${string}-load` };

/** What the settings page has stored, and what follows from it here. */
export interface SettingsSaved {
	MessageId: 'settings-save-complete';
	/** Set when those of the engine have changed. */
	documentSettings?: unknown;
	browserSettings?: Record<string, string>;
	viewSettings?: ViewSettings;
	/** There is an assistant from now on, though perhaps without the key that it needs. */
	aiJustConfigured?: boolean;
	aiKeyMissing?: boolean;
}

/** Where a change of the engine's settings takes effect. */
export interface SettingsScope {
	MessageId: 'settings-scope';
	/** The document runs with the settings of this user. */
	user_presets_applied: boolean;
	/** It takes a change at once. */
	document_settings_live: boolean;
}

/** The page asks for its texts by the English ones, and gets them back translated. */
export interface WelcomeTexts {
	MessageId: 'welcome-translate';
	strings: Record<string, string>;
}
