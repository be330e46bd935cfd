/**
 * The preview of a text import: the first lines of the text as the server splits them. People choose columns, what
 * these are, and where lines are split; the server answers each time with a new description.
 */

import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import type {
	CsvColumn,
	CsvColumnChoice,
	CsvGrid,
	CsvGridJSON,
	CsvRow,
	CsvTypeChoice,
} from '../../../protocol/dialogs/csvGrids';
import { registerCustomWidgetHandler } from '../../jsdialog/builder/customWidgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { OpenDropdown } from '../../jsdialog/dropdown/dropdowns';
import { CloseDropdown, IsDropdownOpen } from '../../jsdialog/dropdown/openDropdowns';
import { Ruler } from './ruler';
import { CHAR_WIDTH, HDR_WIDTH, ROW_HEIGHT, RULER_HEIGHT } from './sizes';
import './csvGrid.css';

// Importing the module is enough to make the widget known. The function is hoisted but the class
// Preview is not, so the handler can run only once the module has been evaluated.
registerCustomWidgetHandler('csvgrid', csvGrid);

export function csvGrid(parent: HTMLElement, data: CsvGridJSON, builder: JSDialogBuilder): boolean {
	const classes = `ui-csv-grid-container ${builder.options.cssClass}`;
	const container = builder._createIdentifiable('div', classes, parent, data);
	container.style.setProperty('--csv-ruler-height', `${RULER_HEIGHT}px`);
	container.style.setProperty('--csv-row-height', `${ROW_HEIGHT}px`);
	// The description lies under data or in the widget itself. Nobody keeps the Preview: the
	// listeners it adds hold on to it.
	new Preview(container, withDefaults(data.data ?? data), builder);
	return false;
}

/**
 * Fills the gaps, so that the code below needs no checks for absent fields. A posCount of 0
 * becomes 1 as well, while the other fields give way only when null or undefined.
 */
function withDefaults(grid: CsvGrid): Required<CsvGrid> {
	return {
		posCount: grid.posCount || 1,
		isFixedMode: grid.isFixedMode ?? false,
		splits: grid.splits ?? [],
		columns: grid.columns ?? [],
		rows: grid.rows ?? [],
		firstImportedLine: grid.firstImportedLine ?? 0,
		typeNames: grid.typeNames ?? [],
	};
}

/**
 * Draws one description, once. A choice changes nothing here: it goes out through report, and the
 * selection on screen stays as described until another description is drawn.
 */
class Preview {
	constructor(
		private readonly container: HTMLElement,
		private readonly grid: Required<CsvGrid>,
		private readonly builder: JSDialogBuilder,
	) {
		if (grid.isFixedMode) {
			container.classList.add('fixed-mode');
			new Ruler(container, grid, (position) => this.report('togglesplit', String(position)), builder.signal);
		}
		this.addTable();
		const menu = this.menuId;
		// The menu has a callback that reports through this builder, so it mustn't stay open once
		// the builder's signal aborts.
		builder.signal.addEventListener('abort', () => IsDropdownOpen(menu) && CloseDropdown(menu));
	}

	private report(event: string, data: string | CsvColumnChoice | CsvTypeChoice): void {
		this.builder.callback('customwidget', event, this.container, data, this.builder);
	}

	/**
	 * The Command key counts as Ctrl. Which columns end up selected isn't worked out here; the
	 * modifiers are just passed on.
	 */
	private selectColumn(column: number, { ctrlKey, metaKey, shiftKey }: MouseEvent | KeyboardEvent): void {
		this.report('selectcolumn', { column, ctrl: ctrlKey || metaKey, shift: shiftKey });
	}

	// --- The table

	private addTable(): void {
		const { columns, rows, posCount } = this.grid;
		const table = DomUtil.create('table', 'ui-csv-grid', this.container);
		// The same sum as the ruler's width, so that both line up: 80 positions give 40 + 80 * 8 =
		// 680 pixels.
		table.style.width = `${HDR_WIDTH + posCount * CHAR_WIDTH}px`;
		table.role = 'grid';
		table.ariaLabel = _('CSV import preview');
		table.ariaRowCount = String(rows.length);
		table.ariaColCount = String(columns.length);

		const widths = DomUtil.create('colgroup', '', table);
		// Widths come in characters: a column of 10 is 80 pixels wide. The first entry is for the
		// line numbers, which are no column of the text.
		for (const width of [HDR_WIDTH, ...columns.map((column) => column.width * CHAR_WIDTH)]) {
			DomUtil.create('col', '', widths).style.width = `${width}px`;
		}
		const headings = rowIn(DomUtil.create('thead', '', table));
		// The corner has another class than the column headings, so onHeadingKey neither counts it
		// nor moves the focus to it.
		const corner = cellIn(headings, 'th', 'columnheader', 'ui-csv-grid-row-header');
		DomUtil.create('span', 'visuallyhidden', corner).textContent = _('Line number');
		for (const column of columns) this.addHeading(headings, column);
		headings.addEventListener('keydown', (event) => this.onHeadingKey(event));
		const body = DomUtil.create('tbody', '', table);
		for (const [position, row] of rows.entries()) this.addRow(rowIn(body), row, position);
	}

	/**
	 * An empty type name falls back to the number too: index 0 without a name reads as column 1.
	 */
	private addHeading(headings: HTMLElement, { index, selected = false, typeName }: CsvColumn): void {
		const heading = cellIn(headings, 'th', 'columnheader', 'ui-csv-grid-col-header');
		heading.id = `${this.container.id}-colhdr-${index}`;
		heading.tabIndex = 0;
		heading.ariaSelected = String(selected);
		heading.ariaKeyShortcuts = 'Space';
		heading.textContent = typeName || _('Column {index}').replace('{index}', String(index + 1));
		heading.title = heading.textContent;
		heading.classList.toggle('selected', selected);
		this.offerColumn(heading, index);
	}

	private addRow(element: HTMLElement, { lineIndex, cells }: CsvRow, position: number): void {
		const { columns, firstImportedLine } = this.grid;
		element.ariaRowIndex = String(position + 1);
		// With 3 as the first imported line, the rows with index 0 to 2 are dimmed and the one
		// with index 3 gets the mark. At 0 nothing is skipped, so no row is marked.
		const isStart = firstImportedLine > 0 && lineIndex === firstImportedLine;
		element.classList.toggle('import-start', isStart);
		const number = cellIn(element, 'th', 'rowheader', 'ui-csv-grid-row-number');
		number.textContent = String(lineIndex + 1);
		cells.forEach(({ text = '' }, column) => {
			const cell = cellIn(element, 'td', 'gridcell', 'ui-csv-grid-cell');
			// A row may have more cells than there are columns; those left over count as not
			// selected.
			const isSelected = columns[column]?.selected ?? false;
			cell.classList.toggle('selected', isSelected);
			cell.classList.toggle('dimmed', lineIndex < firstImportedLine);
			cell.ariaSelected = String(isSelected);
			cell.ariaColIndex = String(column + 1);
			cell.dataset.rowIndex = String(lineIndex);
			cell.textContent = text;
			this.offerColumn(cell, column);
		});
	}

	/** A press selects the column; its menu says what it can be. */
	private offerColumn(cell: HTMLElement, column: number): void {
		// Headings pass the index of their column, cells their place in the row, and openTypeMenu
		// looks the number up in columns. So the index of a column has to be its place in that
		// list.
		cell.dataset.colIndex = String(column);
		cell.addEventListener('mousedown', (event) => {
			// Other buttons leave the selection as it is, so opening the menu of a column doesn't
			// select it.
			if (event.button !== 0) return;
			event.stopPropagation();
			this.selectColumn(column, event);
		});
		cell.addEventListener('contextmenu', (event) => {
			event.preventDefault();
			event.stopPropagation();
			this.openTypeMenu(cell, column);
		});
	}

	private onHeadingKey(event: KeyboardEvent): void {
		const headings = [...this.container.querySelectorAll<HTMLElement>('.ui-csv-grid-col-header')];
		const current = headings.indexOf(event.target as HTMLElement);
		// The targets may lie outside the row, and are brought back when the focus moves: on the
		// last of three headings, ArrowRight asks for 3 and gets 2.
		const targets: Partial<Record<string, number>> = {
			ArrowRight: current + 1,
			ArrowLeft: current - 1,
			Home: 0,
			End: headings.length - 1,
		};
		const target = targets[event.key];
		// Space is the one key without a target that goes on. Keys from elsewhere than a heading,
		// and all others, keep their usual effect.
		if (current < 0 || (target === undefined && event.key !== ' ')) return;
		event.preventDefault();
		event.stopPropagation();
		if (target === undefined) this.selectColumn(this.grid.columns[current].index, event);
		else headings[Math.max(0, Math.min(target, headings.length - 1))].focus();
	}

	// --- What a column can be

	private get menuId(): string {
		// Built from the id of the container, so previews with different ids don't close each
		// other's menu.
		return `${this.container.id}-types`;
	}

	private openTypeMenu(cell: HTMLElement, column: number): void {
		const { typeNames, columns } = this.grid;
		// Without type names there is nothing to offer, and the browser's own menu has been held
		// back already.
		if (!typeNames.length) return;
		const current = columns[column]?.typeName;
		const entries = typeNames.map((text) => ({ text, selected: text === current }));
		const header = { type: 'header', text: _('Column type') };
		// The data begins with the place of the entry in this list. The first type is at 1 behind
		// the header, and is reported as 0, its place in typeNames.
		OpenDropdown(this.menuId, cell, [header, ...entries], (_type, event, _object, data) => {
			// The header has the first place.
			const type = Number.parseInt(String(data), 10) - 1;
			if (event === 'selected') this.report('setcolumntype', { column, type });
		});
	}
}

function rowIn(section: HTMLElement): HTMLElement {
	const row = DomUtil.create('tr', '', section);
	row.role = 'row';
	return row;
}

function cellIn(row: HTMLElement, tag: 'th' | 'td', role: string, className: string): HTMLElement {
	const cell = DomUtil.create(tag, className, row);
	cell.role = role;
	return cell;
}
