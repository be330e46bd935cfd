/** All languages that a text can be marked with, for who doesn't find theirs in the menus. Loaded when it is opened. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import type { TreeViewJSON } from '../../protocol/dialogs/trees';
import { generateModalId, sendJSON } from '../jsdialog/host/localModals';
import type { RowElement } from '../jsdialog/tree/TreeViewControl';
import { languageCommand } from '../menus/languages';
import { okCancel } from './modalKinds';

const ID = 'language-dialog';
const LIST = 'all-languages';

type Scope = NonNullable<MapEvents['morelanguages']['applyto']>;

const scopes: Record<Scope, { prefix: string; title: string }> = {
	selection: { prefix: 'Current', title: _('Language for Selection') },
	paragraph: { prefix: 'Paragraph', title: _('Language for Paragraph') },
	all: { prefix: 'Default', title: _('Language for All Text') },
};

export function showLanguageDialog({ applyto = 'selection' }: MapEvents['morelanguages']): void {
	const { uiManager } = app.map;
	const { prefix, title } = scopes[applyto];
	const json = uiManager._modalDialogJSON(ID, title, true, [describeList(), okCancel(_('OK'))], LIST);
	const apply = () => {
		const chosen = chosenLanguage();
		if (!chosen) return;
		uiManager.closeModal(generateModalId(ID));
		app.map.sendVyxCommand(languageCommand(`${prefix}_${chosen}`));
	};
	uiManager.showModal(json, [
		{ id: LIST, type: 'select', func: (_type, _event, _list, row) => select(row) },
		{ id: LIST, type: 'activate', func: apply },
		{ id: 'response-ok', func: apply },
	]);
}

function describeList(): TreeViewJSON {
	const current = String(app.map.stateChangeHandler.getItemValue('.vyx:LanguageStatus')).split(';')[0];
	const entries = (app.languages ?? []).map(({ translated, neutral }) => ({
		row: neutral,
		text: translated,
		columns: [{ text: translated }],
		selected: neutral === current,
	}));
	return { id: LIST, type: 'treelistbox', aria: { label: _('Languages') }, heightRows: 12, entries };
}

/** Lists leave it to their owner to confirm where the arrow keys have led. */
function select(row: unknown): void {
	const data = { control_id: LIST, action_type: 'select', position: String(row) };
	sendJSON({ id: generateModalId(ID), jsontype: 'dialog', action: 'action', data });
}

/** Who has searched until one was left means that one, whatever was selected before. */
function chosenLanguage(): string | undefined {
	const shown = [...document.querySelectorAll<RowElement>(`#${LIST} .ui-treeview-entry:not(.hidden)`)];
	const chosen = shown.find((row) => row.classList.contains('selected')) ?? (shown.length === 1 && shown[0]);
	return chosen ? String(chosen._entry.row) : undefined;
}
