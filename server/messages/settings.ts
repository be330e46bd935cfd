/** What the settings page has stored, as far as it concerns an open document. */

import { reloadConfig, updateViewSettings, viewSetting } from '../../src/protocol/settings';
import { ignore, on } from './handler';

export const settings = [
	// There is no assistant here that the user could have set up.
	on(updateViewSettings, (view) => view.client.send(viewSetting.write({ aiConfigured: false }))),
	ignore(reloadConfig),
];
