/** All languages that a text can be marked with, for who doesn't find theirs in the menus. Loaded when it is opened. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import type { TreeViewJSON } from '../../protocol/dialogs/trees';
import { generateModalId, selectInModal } from '../jsdialog/host/localModals';
import type { RowElement } from '../jsdialog/tree/TreeViewControl';
import { languageCommand } from '../menus/languages';
import { okCancel, phoneTitle } from './modalKinds';

const ID = 'language-dialog';
const LIST = 'all-languages';

type Scope = NonNullable<MapEvents['morelanguages']['applyto']>;

/**
 * The prefix goes before the neutral name of the language, joined by an underscore: for a
 * paragraph, the command is made from `Paragraph_` and that name.
 */
const scopes: Record<Scope, { prefix: string; title: string }> = {
	selection: { prefix: 'Current', title: _('Language for Selection') },
	paragraph: { prefix: 'Paragraph', title: _('Language for Paragraph') },
	all: { prefix: 'Default', title: _('Language for All Text') },
};

export function showLanguageDialog({ applyto = 'selection' }: MapEvents['morelanguages']): void {
	const { languages = [], map } = app;
	const { uiManager } = map;
	const { prefix, title } = scopes[applyto];
	// The state can have several parts separated by semicolons, and the first is compared with the
	// neutral names. String() keeps a state that isn't known yet from throwing; then no row is
	// selected.
	const [current] = String(map.stateChangeHandler.getItemValue('.vyx:LanguageStatus')).split(';');
	const list: TreeViewJSON = {
		id: LIST,
		type: 'treelistbox',
		aria: { label: _('Languages') },
		heightRows: 12,
		entries: languages.map(({ translated, neutral }, row) => ({
			row,
			columns: [{ text: translated }],
			selected: neutral === current,
		})),
	};
	// Runs for the OK button and for an activated row alike. Without a clear choice it does
	// nothing, and the dialog stays open. The row is read before closing, because it is looked up
	// in the page.
	const apply = () => {
		const row = chosenRow();
		if (row === undefined) return;
		uiManager.closeModal(generateModalId(ID));
		map.sendVyxCommand(languageCommand(`${prefix}_${languages[row].neutral}`));
	};
	const widgets = [phoneTitle(title), list, okCancel(_('OK'))];
	uiManager.showModal(uiManager._modalDialogJSON(ID, title, true, widgets, LIST), [
		{ id: LIST, type: 'select', func: (_type, _event, _list, row) => selectInModal(ID, LIST, Number(row)) },
		{ id: LIST, type: 'activate', func: apply },
		{ id: 'response-ok', func: apply },
	]);
}

/** Who has searched until one was left means that one, whatever was selected before. */
function chosenRow(): number | undefined {
	// Rows that the search has filtered out don't count, even if one of them is still marked as
	// selected.
	const shown = [...document.querySelectorAll<RowElement>(`#${LIST} .ui-treeview-entry:not(.hidden)`)];
	const selected = shown.find((row) => row.classList.contains('selected'));
	// A selected row that is still shown comes first. Without one, a single remaining row is
	// taken; with two or more, the result is undefined.
	const chosen = selected ?? (shown.length === 1 ? shown[0] : undefined);
	// `chosen` is an element, so the first row isn't lost here: it gives 0, which is why the
	// caller compares with undefined.
	return chosen && Number(chosen._entry.row);
}
