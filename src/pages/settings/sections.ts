/** The sections of the settings, in their order. Each is a region with its name, and knows when it is offered. */

import type { SharedSettingsPage } from './SharedSettingsPage';

export interface SettingsSection {
	/** Others lead to it by this: "zoom-behaviour". */
	id: string;
	title: string;
	isOffered?(page: SharedSettingsPage): boolean;
	/** What stands below its title. */
	make(page: SharedSettingsPage): Node | Promise<Node>;
	/** When people press Save. Fails with what they are told. */
	save?(page: SharedSettingsPage): void | Promise<void>;
}

export const sections: SettingsSection[] = [];
