/** Where people choose sources, notes, and the style of their citations. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { TreeViewEntry, TreeViewJSON } from '../../protocol/dialogs/trees';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { generateModalId, selectInModal } from '../jsdialog/host/localModals';
import { okCancel, phoneTitle } from '../modals/modalKinds';
import type { ModalCallback } from '../modals/modals';
import { creatorsOf, type LibraryItem, textOf } from './Library';
import { citationStyles } from './styles';
import type { Zotero } from './Zotero';

/**
 * The lists of all three dialogs have this id; `dialogType` tells the dialogs apart.
 */
const LIST = 'zotero-list';
/** As many letters tell one note from another. */
const EXCERPT = 80;

interface ItemEntry extends TreeViewEntry {
	item: LibraryItem;
}

/** The sources that are ticked, by their keys: the list is built anew when more of them have come. */
const ticked = new Set<string>();

/**
 * `row` is the place in the whole listing, which is how the callbacks find the item again.
 */
function entriesFor(items: LibraryItem[]): ItemEntry[] {
	return items.map((item, row) => ({
		row,
		item,
		state: ticked.has(item.key),
		columns: [
			{ text: String(item.data.title ?? '') },
			{ text: creatorsOf(item) },
			{ text: String(item.data.date ?? '') },
		],
	}));
}

export function describeItems(items: LibraryItem[]): TreeViewJSON {
	// Its role gives it a search field.
	return list(_('Sources'), { role: 'listbox', heightRows: 10, entries: entriesFor(items) });
}

function list(label: string, more: Partial<TreeViewJSON>): TreeViewJSON {
	return { id: LIST, type: 'treelistbox', aria: { label }, ...more };
}

export function showItemList(zotero: Zotero): void {
	// Ticks from an earlier opening would otherwise be inserted along with the new ones.
	ticked.clear();
	const insert = (entries: ItemEntry[]) => {
		// Confirming without a tick leaves the dialog open. Activating an entry inserts that one
		// alone, whatever else is ticked.
		if (!entries.length) return;
		close(zotero);
		zotero._onOk(entries);
	};
	// Worked out at each event, since more pages may have come after the dialog was shown.
	const current = () => entriesFor(zotero.listedItems);
	show(zotero, _('Add Citation'), [describeItems(zotero.listedItems)], _('Add'), [
		{
			id: LIST,
			type: 'change',
			func: (_type, _event, _list, data) => {
				const { row, value } = data as { row: number; value: boolean };
				// The key is what is kept: it still fits when the list is built anew with more
				// rows.
				const { key } = current()[row].item;
				if (value) ticked.add(key);
				else ticked.delete(key);
			},
		},
		{ id: LIST, type: 'activate', func: (_type, _event, _list, row) => insert([current()[Number(row)]]) },
		{ id: 'response-ok', func: () => insert(current().filter(({ state }) => state)) },
	]);
}

export function showNoteList(zotero: Zotero, notes: LibraryItem[]): void {
	// The excerpt is only for the list; `_onOk` gets the whole note. The first row is selected
	// because `choose` starts there too.
	const entries = notes.map(({ data }, row) => ({
		row,
		selected: row === 0,
		columns: [{ text: textOf(data.note).slice(0, EXCERPT) }],
	}));
	choose(zotero, _('Add Citation Note'), list(_('Notes'), { entries }), [], (row) => {
		// With no notes at all, confirming still gives row 0, and the dialog just closes.
		if (notes[row]) zotero._onOk({ type: 'note', item: notes[row] });
	});
}

export function showPreferences(zotero: Zotero): void {
	// The style in the settings has to be one of `citationStyles`, for its entry is taken apart
	// below.
	const at = citationStyles.findIndex(({ name }) => name === zotero.settings.style);
	const entries = citationStyles.map(({ title }, row) => ({
		row,
		selected: row === at,
		columns: [{ text: title }],
	}));
	// This and `storageName` hold what is chosen while the dialog is open. The settings change
	// only on confirming, so cancelling leaves them alone.
	let { citationType } = citationStyles[at];
	const storage = zotero.describeFieldTypes(citationType);
	let storageName = storage.text!;
	const further: WidgetJSON[] = [
		{
			id: 'zoterotype-label',
			type: 'fixedtext',
			text: _('Store citations as:'),
			labelFor: 'zoterotype',
			labelForType: 'combobox',
		},
		storage,
	];
	choose(
		zotero,
		_('Citation Preferences'),
		list(_('Style'), { entries }),
		further,
		(row) => {
			// Citations that are there keep the way they are stored, and the style alone changes.
			if (!zotero.citations.size) zotero.setFieldType(storageName, citationType);
			zotero._onOk(citationStyles[row]);
		},
		[
			{
				id: LIST,
				type: 'select',
				func: (_type, _event, _list, row) => {
					const next = citationStyles[Number(row)].citationType;
					// The box is described from the settings, so renewing it for a style of the
					// same type would lose a choice already made in it.
					if (next === citationType) return;
					citationType = next;
					storageName = zotero.describeFieldTypes(next).text!;
					zotero.enableDialogFieldTypeCombobox(next);
				},
			},
			{
				id: 'zoterotype',
				type: 'selected',
				func: (_type, _event, _box, entry) => {
					// The entry comes with its number in front: "1;Bookmarks" becomes "Bookmarks",
					// the name that `setFieldType` compares.
					storageName = String(entry).replace(/^\d+;/, '');
				},
			},
		],
		at,
	);
}

/** One entry of a list. */
function choose(
	zotero: Zotero,
	title: string,
	list: TreeViewJSON,
	further: WidgetJSON[],
	take: (row: number) => void,
	callbacks: ModalCallback[] = [],
	first = 0,
): void {
	// Confirming doesn't say which row is meant, so the last selected one is kept here. `first`
	// has to be the row that the entries mark as selected.
	let selected = first;
	const confirm = () => {
		close(zotero);
		take(selected);
	};
	show(zotero, title, [list, ...further], _('OK'), [
		{
			id: LIST,
			type: 'select',
			func: (_type, _event, _list, row) => {
				selected = Number(row);
				selectInModal(zotero.dialogType, LIST, selected);
			},
		},
		...callbacks,
		{ id: LIST, type: 'activate', func: confirm },
		{ id: 'response-ok', func: confirm },
	]);
}

/** Each has the name of its kind. */
function show(
	{ dialogType }: Zotero,
	title: string,
	widgets: WidgetJSON[],
	okText: string,
	callbacks: ModalCallback[],
): void {
	// `dialogType` must be set by now: the modal is named after it, and `close` and
	// `updateControl` find it by that name.
	const { uiManager } = app.map;
	const content = [phoneTitle(title), ...widgets, okCancel(okText)];
	uiManager.showModal(uiManager._modalDialogJSON(dialogType, title, true, content, LIST), callbacks);
}

function close({ dialogType }: Zotero): void {
	app.map.uiManager.closeModal(generateModalId(dialogType));
}
