/** On phones alone. */

import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

export const wizardActions: ActionRow[] = [
	['mobile_wizard', async () => (await app.map.uiManager.loadMobileWizard()).toggleSidebar()],
];
