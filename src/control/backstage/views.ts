/** What the tabs of the backstage show, by their ids. A tab without a view isn't there. */

import { accountTiles } from './accounts/accountTiles';
import { exportView } from './exportView';
import { homeView } from './homeView';
import { infoView } from './infoView';
import { openView } from './openView';
import type { BackstageShell } from './shell';
import { newView } from './templates/newView';

/** Builds it anew each time it is opened, and when something has changed (`refresh`). */
export type View = (shell: BackstageShell) => HTMLElement | DocumentFragment;

export const backstageViews = new Map<string, View>([
	['home', homeView],
	['new', newView],
	['open', (shell) => openView(shell, accountTiles(shell))],
	['info', infoView],
	['export', exportView],
]);
