/** Which tabs go with what is selected. */

import type { DocumentEvents } from '../../app/DocEvents';

type ContextChange = DocumentEvents['contextchange'];

/** Steps between contexts at which people stay on their tab. */
const quietChanges: { from: string; to: string; onTab?: string; appId?: string }[] = [
	{ from: 'NotesPage', to: 'DrawPage' },
	{ from: 'DrawPage', to: 'NotesPage' },
	{ from: 'Graphic', to: 'DrawPage', onTab: 'Animation' },
	{ from: 'DrawPage', to: 'Graphic', onTab: 'Animation' },
	{ from: 'Text', to: '', appId: 'com.vyx.api.text.TextDocument' },
];

export function shouldIgnoreContextChange(change: ContextChange, selectedTab: string): boolean {
	return quietChanges.some(
		({ from, to, onTab = selectedTab, appId = change.appId }) =>
			from === change.oldContext && to === change.context && onTab === selectedTab && appId === change.appId,
	);
}
