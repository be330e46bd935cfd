/** The sections of the settings, in their order. Each is a region with its name, and knows when it is offered. */

import { documentSettingsSection } from './files/documentSettings';
import { autotextSection, cloudProvidersSection, fileSections } from './files/sections';
import { versionsSection } from './files/versions';
import { interfaceSection } from './interface/interface';
import { zoomSection } from './interface/zoom';
import { remoteCheckersSection, sentenceSection, translationSection } from './proofing/engineChecks';
import { wordbookSection } from './proofing/wordbooks';
import { aiSection } from './providers/ai';
import { signingSection, zoteroSection } from './providers/services';
import type { SharedSettingsPage } from './SharedSettingsPage';

export interface SettingsSection {
	/** Others lead to it by this: "zoom-behaviour". */
	id: string;
	title: string;
	isOffered?(page: SharedSettingsPage): boolean;
	/** What stands below its title. */
	make(page: SharedSettingsPage): Node | Promise<Node>;
	/** When people press Save. Fails with what they are told, and gives false when they think better of it. */
	save?(page: SharedSettingsPage): void | Promise<void | false>;
}

const hasStorage = ({ variables }: SharedSettingsPage) => variables.wopiSettingBaseUrl !== '';

export const sections: SettingsSection[] = [
	interfaceSection,
	zoomSection,
	aiSection,
	...[documentSettingsSection, autotextSection, wordbookSection, ...fileSections].map((section) => ({
		...section,
		isOffered: hasStorage,
	})),
	versionsSection,
	cloudProvidersSection,
	sentenceSection,
	remoteCheckersSection,
	translationSection,
	zoteroSection,
	signingSection,
];
