/** What only native apps bring along; `src/main.ts` loads it there. */

import type { DocumentView } from '../DocumentView';
import { EditingTogether } from './EditingTogether';
import { RecoveredDocument } from './RecoveredDocument';

export function prepareForApp(map: DocumentView): void {
	new RecoveredDocument(map);
	map.editingTogether = new EditingTogether(map);
	map.on('docloaded', ({ status }) => status && map.editingTogether.waitForOthers(), map.signal);
}
