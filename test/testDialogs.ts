/** A test map whose modals open on the page, with the widgets that the client's own need. */

import { LayoutingService } from '../src/app/LayoutingService';
import { addWidgets } from '../src/control/jsdialog/builder/widgetTable';
import { checkWidgets } from '../src/control/jsdialog/buttons/checkbox';
import { JSDialogHost } from '../src/control/jsdialog/host/JSDialogHost';
import { MessageRouter } from '../src/control/jsdialog/host/messageRouter';
import { treeWidgets } from '../src/control/jsdialog/tree/treeView';
import { firstWidgets } from '../src/control/jsdialog/widgets';
import { UIManager } from '../src/control/shell/UIManager';
import { app } from '../src/core/app';
import { jsDialog } from '../src/protocol/dialogs/windows';
import { createTestMap, type TestMap } from './testMap';

// Done once, when the module is imported, so the widgets are known before the first dialog is
// built.
addWidgets([...firstWidgets, ...checkWidgets, ...treeWidgets]);

/**
 * Builds on `createTestMap`, which has to come first because it sets up the page and `app` anew.
 * Its stub of the UI manager is replaced by the real one, so snackbars no longer end up in
 * `notices`.
 */
export function createTestMapWithDialogs(): TestMap {
	const testMap = createTestMap();
	const { map } = testMap;
	app.layoutingService = new LayoutingService();
	// A test plays the server by calling this with the text of a message, which is read and routed
	// to the dialogs.
	app.socket._onMessage = ({ textMsg, callback }) =>
		MessageRouter.processMessage(jsDialog.read(textMsg), callback);
	map.jsdialog = new JSDialogHost().addTo(map);
	map.uiManager = new UIManager();
	return testMap;
}
