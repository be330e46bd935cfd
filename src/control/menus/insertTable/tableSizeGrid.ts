/** The popup in which people choose how large a table will be: each cell stands for a size. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { part } from '../../jsdialog/layout/frames';
import { htmlPopups } from '../htmlPopups';
import './tableSizeGrid.css';

/**
 * The largest table to be had here: 8 rows by 10 columns, which makes 80 buttons.
 */
const ROWS = 8;
const COLUMNS = 10;

/**
 * Builds the grid and a line of text below it. The listeners sit on the grid and find the cell
 * through `sizeAt`, so the cells need none of their own.
 */
export function getInsertTablePopupElements(closeCallback: () => void): HTMLElement {
	const container = document.createElement('div');
	container.className = 'inserttable-pop';
	const grid = part('div', 'inserttable-grid', container);
	const status = part('div', '', container);
	status.id = 'inserttable-status';
	status.textContent = '\n';
	// Counted from 1, because the numbers go into the labels and the command as they are.
	for (let row = 1; row <= ROWS; row++) {
		const line = part('div', 'row', grid);
		for (let column = 1; column <= COLUMNS; column++) {
			const cell = part('button', 'col', line);
			cell.type = 'button';
			cell.ariaLabel = sizeText(column, row);
			// For the arrow keys
			cell.setAttribute('index', `${row}:${column}`);
		}
	}

	const show = ({ target }: Event) => {
		const size = sizeAt(target);
		if (!size) return;
		// Here the positions count from 0 and the size from 1, hence `<`. For 2 rows and 3
		// columns, rows 0 and 1 and columns 0 to 2 light up, six cells in all.
		grid.querySelectorAll('.row').forEach((line, row) => {
			line.querySelectorAll('.col').forEach((cell, column) => {
				cell.classList.toggle('bright', row < size.rows && column < size.columns);
			});
		});
		status.textContent = sizeText(size.columns, size.rows);
	};
	grid.addEventListener('pointerover', show);
	// `focusin` bubbles up to the grid, as `focus` would not. It gives the keyboard the same
	// preview as the pointer.
	grid.addEventListener('focusin', show);
	grid.addEventListener('click', ({ target }) => {
		const size = sizeAt(target);
		if (!size) return;
		// The popup goes back to its first look, in case it is shown again.
		for (const cell of grid.querySelectorAll('.bright')) cell.classList.remove('bright');
		status.textContent = '\n';
		// The first cell is written in next, whatever was before.
		app.map.focusDocument();
		app.map.sendVyxCommand('.vyx:InsertTable', {
			Columns: { type: 'long', value: size.columns },
			Rows: { type: 'long', value: size.rows },
		});
		closeCallback();
		// Once the menu is closed, the keyboard belongs to the map again.
		app.map.focus();
	});
	return container;
}

/** Up to the cell that was pressed; nothing between the cells. */
function sizeAt(target: EventTarget | null): { columns: number; rows: number } | undefined {
	// The gaps and the rows are no buttons, so events from them change nothing: the last preview
	// stays.
	if (!(target instanceof HTMLButtonElement)) return undefined;
	// Rows come first in the attribute: "3:5" means 3 rows and 5 columns. Every button in the grid
	// has it, which the assertion relies on.
	const [rows, columns] = target.getAttribute('index')!.split(':').map(Number);
	return { columns, rows };
}

/**
 * Columns come first in the text, the other way round than in the attribute: 5 columns and 3 rows
 * read "5 × 3 Table". Translations may move the placeholders.
 */
function sizeText(columns: number, rows: number): string {
	return _('{0} × {1} Table').replace('{0}', String(columns)).replace('{1}', String(rows));
}

// Loading the module is what makes the popup known. Whoever opens it has to pass `closeCallback`,
// which a click on a cell calls.
htmlPopups.set('inserttablepopup', ({ closeCallback }) => getInsertTablePopupElements(closeCallback!));
