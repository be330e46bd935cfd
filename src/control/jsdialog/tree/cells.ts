/** What stands in a row: its checkbox, the sign that opens it, and a cell for each column. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { ownPicture } from '../../../app/icons/ownPictures';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TreeViewCell, TreeViewEntry } from '../../../protocol/dialogs/trees';
import { OnDemandRenderer } from '../builder/entryPictures';
import { cellText, cellTexts, getPageEntryText, hasChildren, isPageDivider } from './description';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/** Stands for the children of an entry until they come. */
const PLACEHOLDER_ENTRY = '<dummy>';

export const cells = {
	/** Once for each row. */
	fillCells(this: TreeViewControl, row: RowElement): void {
		const { _entry: entry } = row;
		const { isRealTree, hasState, role } = this._kind;
		const isGrid = role === 'grid' || role === 'treegrid';
		if (entry.separator) return;
		if (this._canDrag(entry)) row.draggable = true;
		if (hasState) {
			const control = this.createSelectionElement(entry);
			row.append(h('div', { class: 'ui-treeview-state-column', role: isGrid && 'gridcell' }, control));
		}
		if (isRealTree) {
			const expander = hasChildren(entry) && h('div', { class: 'ui-treeview-expander' });
			row.append(h('div', { class: 'ui-treeview-expander-column', role: isGrid && 'gridcell' }, expander));
		}
		for (const [at, column] of (entry.columns ?? []).entries()) {
			const cell = h('div', { class: 'ui-treeview-cell' });
			if (isGrid) {
				cell.id = `${this._container.id}-cell-${entry.row}-${at}`;
				cell.role = at === 0 ? 'rowheader' : 'gridcell';
				cell.tabIndex = -1;
				if (at === 0) cell.classList.add('ui-treeview-rowheader');
			}
			if (entry.text !== PLACEHOLDER_ENTRY) this._fillCell(cell, entry, column, at);
			row.append(cell);
		}
	},

	_fillCell(
		this: TreeViewControl,
		cell: HTMLElement,
		entry: TreeViewEntry,
		column: TreeViewCell,
		at: number,
	): void {
		const picture = column.collapsedimage || column.expandedimage;
		const icon = column.collapsed || column.expanded;
		if (picture || icon) {
			cell.classList.add('ui-treeview-icon-column');
			const image = picture ? createImage(picture) : this._createIcon(icon!);
			// What the picture says, where no other cell does.
			image.alt = column.text ?? '';
			cell.append(image);
		} else if (column.toggle !== undefined) {
			cell.classList.add('ui-treeview-toggle-column');
			cell.append(this.createToggleCell(entry, column, at));
		} else if (column.separator) return;
		else if (column.link) cell.append(createLinkCell(entry, column));
		else if (column.text !== undefined) this.createTextCell(cell, entry, column);
	},

	/** The checkbox or radio button of the row. */
	createSelectionElement(this: TreeViewControl, entry: TreeViewEntry): HTMLElement | undefined {
		if (entry.state === undefined && entry.enabled === undefined) return undefined;
		const type = this._data.checkboxtype === 'radio' ? 'radio' : 'checkbox';
		return h('input', {
			type,
			id: `${this._container.id}-${type}-${entry.row}`,
			class: 'ui-treeview-checkbox',
			tabindex: -1,
			checked: entry.state === true,
			disabled: entry.enabled === false,
			'aria-label': cellTexts(entry)[0] ?? entry.text ?? null,
		});
	},

	createToggleCell(
		this: TreeViewControl,
		entry: TreeViewEntry,
		{ toggle, togglecolumn }: TreeViewCell,
		at: number,
	): HTMLElement {
		const { headers = [] } = this._data;
		const heading = headers[at - (this._kind.columns - headers.length)]?.text;
		const name = [heading, cellTexts(entry)[0] ?? entry.text].filter(Boolean).join(' ');
		return h('input', {
			type: 'checkbox',
			id: `${this._container.id}-checkbox-${entry.row}-${togglecolumn}`,
			class: 'ui-treeview-checkbox',
			tabindex: -1,
			checked: toggle === true,
			'aria-label': name || null,
		});
	},

	createTextCell(this: TreeViewControl, cell: HTMLElement, entry: TreeViewEntry, column: TreeViewCell): void {
		const { customEntryRenderer, highlightTerm, id = '' } = this._data;
		const text = h('span', { class: 'ui-treeview-cell-text-content' });
		if (isPageDivider(entry)) {
			text.classList.add('page-divider');
			text.textContent = getPageEntryText(entry);
		} else if (highlightTerm !== undefined) text.append(...highlightHits(entry.text ?? '', highlightTerm));
		else text.textContent = cellText(entry, column);
		cell.append(text);
		if (!customEntryRenderer && !column.customEntryRenderer) return;
		OnDemandRenderer(this._builder, id, 'treeview', entry.row, text, cell, text.textContent ?? '');
	},

	_createIcon(this: TreeViewControl, path: string): HTMLImageElement {
		const name = path.replace(/(?<=.)\.[^.]*$/s, '').replaceAll('/', '');
		const icon = createImage();
		icon.className = `ui-treeview-icon ui-decorative-image ${name}img`;
		app.QFUtil.setImage(icon, app.QFUtil.getIconNameOfCommand(name, true), this._builder.map);
		return icon;
	},

	/** The picture of an entry has come: its row shows it. */
	_updateRenders(this: TreeViewControl, position: number | string): void {
		const row = this._rows.get(String(position));
		if (!row) {
			app.console.error(`A picture for the row "${position}", which isn't in "${this._data.id}"`);
			return;
		}
		this._refill(row);
	},

	/** Makes its cells anew. Who was at a checkbox or a link among them still is. */
	_refill(this: TreeViewControl, row: RowElement): void {
		const { activeElement } = row.ownerDocument;
		const focused = row.contains(activeElement) && activeElement !== row && activeElement!.id;
		row.replaceChildren();
		this._fill(row);
		if (focused) this._builder._findElement(row, focused)?.focus({ preventScroll: true });
	},

	/** A text that is cut off shows whole while the pointer is on it. */
	_onPointerOver(this: TreeViewControl, { target }: Event): void {
		if (!(target instanceof HTMLElement)) return;
		const text = target
			.closest<HTMLElement>('.ui-treeview-cell')
			?.querySelector<HTMLElement>('.ui-treeview-cell-text-content');
		if (text) text.title = text.scrollWidth > text.clientWidth ? text.textContent! : '';
	},
};

function createImage(address?: string): HTMLImageElement {
	return h('img', {
		class: 'ui-treeview-image ui-decorative-image',
		src: address && ownPicture(address),
		alt: '',
		draggable: 'false',
	});
}

function createLinkCell(entry: TreeViewEntry, { link, text }: TreeViewCell): HTMLElement {
	const hint = h('span', { class: 'visuallyhidden' }, ` ${_('(opens in new tab)')}`);
	const props = { href: sanitizeUrl(link), target: '_blank', rel: 'noopener', tabindex: -1 };
	return h('a', props, text || entry.text, hint);
}

/** The server has put each hit into square brackets. */
function highlightHits(text: string, term: string): (string | HTMLElement)[] {
	const hit = new RegExp(`(${RegExp.escape(`[${term}]`)})`, 'i');
	return text
		.split(hit)
		.map((part, at) => (at % 2 ? h('span', { class: 'highlighted' }, part.slice(1, -1)) : part));
}
