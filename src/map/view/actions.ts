import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import { focusRegion } from './focusRing';

export const viewActions: ActionRow[] = [
	['togglea11ystate', () => app.map.toggleAccessibilityState()],
	['cancelsearch', () => app.map.cancelSearch()],
	['focusnextregion', () => focusRegion(1)],
	['focuspreviousregion', () => focusRegion(-1)],
];
