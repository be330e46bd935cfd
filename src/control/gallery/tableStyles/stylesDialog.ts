/** The styles of tables in a window, for who has the classic menus in place of the bar with the gallery. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { whenPicked } from './bar';

const ID = 'table-styles';

export function showTableStyles(): void {
	const { uiManager } = app.map;
	const gallery = { ...app.tableStyleGallery.generateTableStylesJSON(), id: `${ID}-gallery` };
	const close = { id: 'response-cancel', type: 'pushbutton', text: _('Close') };
	const buttons = { id: '', type: 'buttonbox', layoutstyle: 'end', children: [close] };
	const json = uiManager._modalDialogJSON(ID, _('Table Styles'), true, [gallery, buttons]);
	const pick = whenPicked((row) => {
		uiManager.closeModal(String(json.id));
		app.tableStyleGallery.applyStyle(row);
	});
	uiManager.showModal(json, [{ id: gallery.id, func: (_type, event, _widget, data) => pick(event, data) }]);
}
