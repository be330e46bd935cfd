/** What comes with the first question. */

import type { ActionRow } from '../../app/actionTable';
import { showHelp } from './HelpDialog';
import type { HelpContent } from './helpPage';

/**
 * "showhelp" passes on the content it is given; without one, showHelp falls back to its default,
 * as for "online-help".
 */
export const actions: ActionRow[] = [
	['showhelp', (content) => showHelp(content as HelpContent | undefined)],
	['online-help', () => showHelp()],
	['keyboard-shortcuts', () => showHelp('keyboard-shortcuts-content')],
];
