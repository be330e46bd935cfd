/** What can be told of a list from its description alone: which kind it is, and what its rows say. */

import {
	PAGE_ENTRY_PREFIX,
	PAGE_ENTRY_SUFFIX,
	type TreeViewCell,
	type TreeViewEntry,
	type TreeViewJSON,
} from '../../../protocol/dialogs/trees';
import { cleanText } from '../builder/labelTexts';

/** Worked out once, as the description came. Only the entries at the top count. */
export interface ListKind {
	/** Rows have children, which open and close. */
	readonly isRealTree: boolean;
	/** One column of texts. */
	readonly isListbox: boolean;
	readonly columns: number;
	readonly toggleColumns: ReadonlySet<number>;
	/** The first column has the checkboxes or radio buttons of the rows. */
	readonly hasState: boolean;
	readonly role: string;
}

export function kindOf(data: TreeViewJSON): ListKind {
	return {
		isRealTree: isRealTree(data),
		isListbox: isListbox(data),
		columns: countColumns(data),
		toggleColumns: getToggleColumns(data),
		hasState: hasState(data),
		role: roleOf(data),
	};
}

function isRealTree({ role, entries = [] }: TreeViewJSON): boolean {
	if (role) return role === 'tree' || role === 'treegrid';
	return entries.some(hasChildren);
}

function isListbox(data: TreeViewJSON): boolean {
	if (data.role) return data.role === 'listbox';
	return !isRealTree(data) && !data.headers?.length && countColumns(data) === 1;
}

export function isMenu({ type }: TreeViewJSON): boolean {
	return type === 'menu';
}

/** The values of a sheet's column, in a popup that has a search field already. */
function isAutoFilter({ id }: TreeViewJSON): boolean {
	return id === 'check_list_box' || id === 'check_tree_box';
}

function isNavigator({ id = '' }: TreeViewJSON): boolean {
	return id.startsWith('Navigator');
}

function countColumns({ entries = [], headers }: TreeViewJSON): number {
	if (!entries.length) return headers?.length ?? 1;
	return entries.reduce((most, { columns = [] }) => Math.max(most, columns.length), 0);
}

/** Whether rows of one would do in the other. */
export function isSameKind(a: ListKind, b: ListKind): boolean {
	const comparable = (kind: ListKind) => JSON.stringify({ ...kind, toggleColumns: [...kind.toggleColumns] });
	return comparable(a) === comparable(b);
}

function hasState({ entries = [] }: TreeViewJSON): boolean {
	return entries.some(({ state }) => state !== undefined);
}

function getToggleColumns({ entries = [] }: TreeViewJSON): Set<number> {
	const found = new Set<number>();
	for (const { columns = [] } of entries) {
		for (const [at, { toggle }] of columns.entries()) if (toggle !== undefined) found.add(at);
	}
	return found;
}

/** Options can't hold controls: a list with checkboxes or links is a grid, even one that calls itself a list box. */
function roleOf(data: TreeViewJSON): string {
	if (isRealTree(data)) return data.role ?? (isNavigator(data) ? 'tree' : 'treegrid');
	const hasControls = hasState(data) || data.entries?.some(({ columns }) => columns?.some(isControl));
	if (isListbox(data)) return hasControls ? 'grid' : 'listbox';
	return data.role ?? 'grid';
}

function isControl({ link, toggle }: TreeViewCell): boolean {
	return Boolean(link) || toggle !== undefined;
}

/** From so many rows on, cells are only made where people look. */
const LONG_LIST = 200;

export function isLongList({ entries }: TreeViewJSON): boolean {
	return !allEntries(entries).drop(LONG_LIST).next().done;
}

/** Long enough that people would rather search than scroll. */
export function TreeViewHasSearchField(data: TreeViewJSON): boolean {
	if ((data.entries?.length ?? 0) <= 25 || data.noSearchField) return false;
	return isListbox(data) && !isMenu(data) && !isAutoFilter(data);
}

// --- Entries

export function hasChildren({ children }: TreeViewEntry): boolean {
	return Boolean(children?.length);
}

/** Every entry before its children. */
export function* allEntries(entries: TreeViewEntry[] = []): Generator<TreeViewEntry> {
	for (const entry of entries) {
		yield entry;
		if (entry.children) yield* allEntries(entry.children);
	}
}

export function findSelectedRow(entries?: TreeViewEntry[]): number | string | undefined {
	return allEntries(entries).find(({ selected }) => selected)?.row;
}

/** Stands between the search hits of two pages, and can't be chosen. */
export function isPageDivider({ text = '' }: TreeViewEntry): boolean {
	return text.startsWith(PAGE_ENTRY_PREFIX) && text.endsWith(PAGE_ENTRY_SUFFIX);
}

export function getPageEntryText({ text = '' }: TreeViewEntry): string {
	return text.slice(PAGE_ENTRY_PREFIX.length, -PAGE_ENTRY_SUFFIX.length);
}

// --- Texts. Searching and sorting read them here: in a long list most rows have no cells yet.

/** What a cell shows, or nothing when it has a picture or a checkbox in place of a text. */
export function cellText(entry: TreeViewEntry, cell?: TreeViewCell): string {
	if (!cell || cell.separator || cell.toggle !== undefined || pictureOf(cell)) return '';
	return cleanText(cell.text ?? entry.text);
}

export function cellTexts(entry: TreeViewEntry): string[] {
	return (entry.columns ?? []).map((cell) => cellText(entry, cell)).filter(Boolean);
}

/** The icon or the picture of a cell. */
function pictureOf(cell: TreeViewCell): string | undefined {
	return cell.collapsedimage || cell.expandedimage || cell.collapsed || cell.expanded || undefined;
}

// --- Columns

/**
 * Gives entries with fewer cells blank ones, so that each cell stands under those of its kind: a text doesn't get
 * into the column of the icons. Changes the entries.
 */
export function preprocessColumnData(entries: TreeViewEntry[]): void {
	let widest: TreeViewCell[] = [];
	for (const { columns = [] } of entries) if (columns.length >= widest.length) widest = columns;
	const kinds = widest.map(kindOfCell);
	for (const entry of entries) {
		const cells = entry.columns ?? [];
		if (cells.length < kinds.length) entry.columns = alignCells(cells, kinds);
	}
}

function alignCells(cells: TreeViewCell[], kinds: string[]): TreeViewCell[] {
	const aligned: TreeViewCell[] = [];
	let next = 0;
	for (const kind of kinds) {
		const cell = cells[next];
		if (cell?.separator) break;
		const fits = cell && kindOfCell(cell) === kind;
		aligned.push(fits ? cell : { text: '' });
		if (fits) next++;
	}
	return aligned;
}

function kindOfCell(cell: TreeViewCell): string {
	if (cell.separator) return 'separator';
	if (cell.link || cell.text) return 'text';
	return pictureOf(cell) ? 'icon' : 'blank';
}
