import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

export const viewActions: ActionRow[] = [
	['togglea11ystate', () => app.map.toggleAccessibilityState()],
	['cancelsearch', () => app.map.cancelSearch()],
];
