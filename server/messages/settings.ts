/** How the user wants to see the document, and what the settings page has stored. */

import { viewMode } from '../../src/protocol/parts';
import { reloadConfig, updateViewSettings, viewSetting } from '../../src/protocol/settings';
import { assistantSettings } from '../assistant/settings';
import { ignore, on } from './handler';

export const settings = [
	on(updateViewSettings, (view) => view.client.send(viewSetting.write(assistantSettings()))),
	on(viewMode, ({ document, userName }, { mode }) => document.viewModes.set(userName, mode)),
	ignore(reloadConfig),
];
