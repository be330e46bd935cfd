/** What only native apps bring along; `src/main.ts` loads it there. */

import type { DocumentView } from '../DocumentView';
import './editingTogether';
import { RecoveredDocument } from './RecoveredDocument';

export function prepareForApp(map: DocumentView): void {
	new RecoveredDocument(map);
	map.on('docloaded', ({ status }) => status && map._followLocalEditorsAfterLoad(), map.signal);
}
