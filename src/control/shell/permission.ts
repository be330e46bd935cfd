/** Who only reads has no use for the engine's panels beside the document. Who writes again finds them as they were. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';

const PREFERENCE = 'ShowSidebar';

export function closeSidebarForReaders(map: DocumentView): void {
	const { uiManager } = map;
	let wasOpen = false;
	const follow = () => {
		const { sidebar } = map;
		if (!sidebar) return;
		if (map.isEditMode()) {
			if (wasOpen) map.sendVyxCommand('.vyx:SidebarShow');
			wasOpen = false;
		} else if (sidebar.isVisible()) {
			wasOpen = true;
			sidebar.closeSidebar();
			map.sendVyxCommand('.vyx:SidebarHide');
			// It takes every closing for a choice of the user.
			uiManager.setDocTypePref(PREFERENCE, true);
		}
	};
	app.events.on('updatepermission', follow, map.signal);
}
