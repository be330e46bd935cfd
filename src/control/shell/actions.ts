import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

/** What people show and hide around the document. */
export const barActions: ActionRow[] = [['showstatusbar', () => app.map.uiManager.toggleStatusBar()]];
