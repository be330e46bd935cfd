/** Loaded with the first list of versions. */

import { onAnytime } from '../../app/connection/messageTable';
import { app } from '../../core/app';
import { versionHistory } from '../../protocol/versionHistory';
import { VersionHistory } from './VersionHistory';

export const messages = [
	onAnytime(versionHistory, (report) => VersionHistory.handleMessage(app.map, report)),
];

// What `src/publish.ts` offers to extensions and the console; these come later.
Object.assign(window.K.Control, { VersionHistory });
Object.assign(window.K.control, { versionHistory: () => new VersionHistory() });
