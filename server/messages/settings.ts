/** How the user wants to see the document, and what the settings page has stored. */

import { viewMode } from '../../src/protocol/parts';
import { on } from './handler';

export const settings = [
	on(viewMode, ({ document, userName }, { mode }) => document.viewModes.set(userName, mode)),
];
