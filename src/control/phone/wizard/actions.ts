/** On phones alone. */

import type { ActionRow } from '../../../app/actionTable';
import { app } from '../../../core/app';

export const wizardActions: ActionRow[] = [
	['mobile_menus', () => document.getElementById('main-menu-state')?.click()],
	['insertion_mobile_wizard', toggleInsertMenu],
	['mobile_wizard', async () => (await app.map.uiManager.loadMobileWizard()).toggleSidebar()],
	['showsearchbar', () => app.map.mobileSearchBar?.show()],
	['hidesearchbar', () => app.map.mobileSearchBar?.hide()],
	['searchprev', () => app.map.mobileSearchBar?.step(true)],
	['searchnext', () => app.map.mobileSearchBar?.step(false)],
];

/** Opens the menu of what can be inserted, in the place of whatever else is open, or closes it. */
function toggleInsertMenu(): void {
	const { map } = app;
	const menu = map.menubar?.generateInsertMenuStructure();
	if (!menu) return;
	const isOpen = map.uiManager.mobileWizard?.hasWindow(menu.id!);
	map.fire('closemobilewizard');
	if (!isOpen) map.fire('mobilewizard', { data: menu });
}
