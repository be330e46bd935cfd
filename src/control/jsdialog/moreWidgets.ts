/** All other widgets, loaded with the first window that has one of them. */

import { isDnDActive } from '../../dom/rowDrag';
import * as entryPictures from './builder/entryPictures';
import { addWidgets } from './builder/widgetTable';
import { TreeViewHasSearchField } from './tree/description';
import { treeView, treeWidgets } from './tree/treeView';

addWidgets(treeWidgets);

declare global {
	interface Window {
		/** What `src/publish.ts` offers to extensions and the console; these come later. */
		JSDialog: object;
	}
}

Object.assign(window.JSDialog, { ...entryPictures, treeView, TreeViewHasSearchField, isDnDActive });
