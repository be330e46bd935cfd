/** On phones alone. */

import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

/**
 * Each function looks up `app.map` when it is called, not when the table is made. An absent search
 * bar makes its actions do nothing.
 */
export const wizardActions: ActionRow[] = [
	['mobile_menus', () => document.getElementById('main-menu-state')?.click()],
	[
		'insertion_mobile_wizard',
		() => {
			// Without a menu bar there is no structure, and then no event is fired.
			const menu = app.map.menubar?.generateInsertMenuStructure();
			if (menu) app.map.fire('mobilewizard', { data: menu });
		},
	],
	['mobile_wizard', async () => (await app.map.uiManager.loadMobileWizard()).toggleSidebar()],
	['showsearchbar', () => app.map.mobileSearchBar?.show()],
	['hidesearchbar', () => app.map.mobileSearchBar?.hide()],
	['searchprev', () => app.map.mobileSearchBar?.step(true)],
	['searchnext', () => app.map.mobileSearchBar?.step(false)],
];
