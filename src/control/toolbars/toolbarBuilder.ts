/** Builds the buttons of a toolbar, which run their commands. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { tellHost } from '../toolButtons/hostTools';

export function makeToolbarBuilder(map: DocumentView): JSDialogBuilder {
	const callback: JSDialogCallback = (type, event, _object, data) => {
		if (type === 'toolbutton' && event === 'click') {
			const command = String(data);
			if (!tellHost(command)) app.dispatcher.dispatch(command);
		}
		// An entry of the menus, which stand in a button while their row is hidden.
		else if (type === 'menubutton' && event === 'select') map.menubar?.executeMenuAction(String(data));
		return true;
	};
	return new JSDialogBuilder({ map, cssClass: 'toolbar', suffix: 'toolbar', callback });
}
