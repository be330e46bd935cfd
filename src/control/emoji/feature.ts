/** The menu from which people put emoji into the document, loaded when it is opened first. */

import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns } from '../jsdialog/dropdown/openDropdowns';

export const actions: ActionRow[] = [['insertemoji', openMenu]];

function openMenu(): void {
	const picker = { id: 'emoji', type: 'emojipicker' };
	OpenDropdown(
		'insertemoji',
		'home-emoji',
		[{ type: 'json', content: picker }],
		(_type, event, _object, data) => {
			if (event !== 'change') return false;
			CloseAllDropdowns();
			app.map.focus();
			if (app.map.editedText) app.map.editedText.insert(String(data));
			else app.map._textInput._sendText(String(data));
			return true;
		},
	);
}
