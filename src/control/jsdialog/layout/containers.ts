/** What gives the widgets of a window their places: rows and columns, grids, rows of tool buttons, gaps. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { elementIdOf, isShown } from '../../../protocol/dialogs/widgets';
import { borrow, isBorrowed } from '../builder/borrowedElements';
import { OnStateChange, setDisabled } from '../builder/enabledState';
import { trackOf } from '../builder/gridPlacement';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { updateChildrenInPlace } from '../builder/updateInPlace';
import { MakeIdUnique } from '../builder/widgetIds';
import { widget } from '../builder/widgetTable';
import { SetupA11yLabelForNonLabelableElement } from '../focus/names';
import './containers.css';

export interface ContainerJSON extends WidgetJSON {
	cols?: number;
	rows?: number;
}

export interface GridJSON extends ContainerJSON {
	/** For lists: the entry that the arrow keys begin at. */
	initialSelectedId?: string;
	/** Pixels. */
	columnSpacing?: number;
}

export interface ToolboxJSON extends WidgetJSON {
	hasVerticalParent?: boolean;
}

/** The builder makes the element: what holds a single child has none of its own, and lends its parent's. */
export function container(parent: HTMLElement, data: ContainerJSON, builder: JSDialogBuilder): boolean {
	if (data.cols && data.rows) return grid(parent, data, builder);
	if (!parent.id) {
		parent.id = elementIdOf(data.id || MakeIdUnique('unnamed-container'));
		borrow(parent);
	}
	if (parent.id === elementIdOf(data.id ?? '') && !isBorrowed(parent)) {
		updateChildrenInPlace(parent, data, builder);
	}
	if (data.allyRole) parent.role = data.allyRole;
	if (data.aria?.label) parent.ariaLabel = data.aria.label;
	if (data.ariaLive) parent.ariaLive = data.ariaLive;
	return true;
}

export function grid(parent: HTMLElement, data: GridJSON, builder: JSDialogBuilder): boolean {
	const children = data.children ?? [];
	const element = builder._createIdentifiable('div', `${builder.options.cssClass} ui-grid`, parent, data);
	if (children.length === 1) element.classList.add('single-child-grid');
	if (data.allyRole) element.role = data.allyRole;
	if (data.allyRole === 'listbox' && data.initialSelectedId) {
		element.setAttribute('aria-activedescendant', data.initialSelectedId);
	}
	if (data.aria?.label) element.ariaLabel = data.aria.label;
	if (data.aria?.describedBy) element.setAttribute('aria-describedby', data.aria.describedBy);
	if (data.tabIndex !== undefined) element.tabIndex = data.tabIndex;
	setTracks(element, data, children, builder);
	fillCells(element, data, children, builder);
	updateChildrenInPlace(element, data, builder);
	return false;
}

/** What is hidden must not make its column or row take room. */
function setTracks(
	element: HTMLElement,
	data: GridJSON,
	children: WidgetJSON[],
	builder: JSDialogBuilder,
): void {
	const shown = children.filter(isShown);
	const wide = new Set(shown.filter(({ hexpand }) => hexpand).map(({ left }) => trackOf(left)));
	const high = new Set(shown.filter(({ vexpand }) => vexpand).map(({ top }) => trackOf(top)));
	wide.delete(undefined);
	const tracks = (count: number, expanding: Set<number | undefined>) =>
		Array.from({ length: count }, (_, track) => (expanding.has(track) ? '1fr' : 'auto')).join(' ');

	const { style } = element;
	const rows = builder._getGridRows(children);
	if (rows) style.gridTemplateRows = `repeat(${rows}, auto)`;
	style.gridTemplateColumns = tracks(builder._getGridColumns(children), wide);
	if (!wide.size && children.some(({ sizeGroupId }) => sizeGroupId)) style.justifyContent = 'start';
	// For a grid that is higher than what is in it.
	if (children.some(({ vexpand }) => vexpand)) {
		style.setProperty('--jsdialog-filled-rows', tracks(rows, high));
	}
	if (data.columnSpacing) style.columnGap = `${data.columnSpacing}px`;
}

/** In a larger grid, which only broken descriptions have, there are no empty cells. They would stop the page. */
const MOST_CELLS = 10_000;

/** Row by row. An empty cell keeps those behind it in their places. */
function fillCells(
	element: HTMLElement,
	data: GridJSON,
	children: WidgetJSON[],
	builder: JSDialogBuilder,
): void {
	const cellOf = (column?: number, row?: number) => `${column},${row}`;
	const byCell = new Map<string, WidgetJSON>();
	for (const child of children) {
		const cell = cellOf(trackOf(child.left), trackOf(child.top));
		if (!byCell.has(cell)) byCell.set(cell, child);
	}
	const placed = new Set<WidgetJSON>();
	const [rows, columns] = [builder._getGridRows(children), builder._getGridColumns(children)];
	const isFilled = rows * columns <= MOST_CELLS;
	for (let row = 0; isFilled && row < rows; row++) {
		let coveredTo = 0;
		for (let column = 0; column < columns; column++) {
			const child = byCell.get(cellOf(column, row));
			if (child) {
				child.id ||= `${data.id}-cell-${row}-${column}`;
				addCells(element, child, builder);
				placed.add(child);
				coveredTo = column + (trackOf(child.width) ?? 0);
			} else if (column >= coveredTo && byCell.size) addCell(element, document.createElement('div'));
		}
	}
	for (const child of children) if (!placed.has(child)) addCells(element, child, builder);
}

/** A field may bring its label along as an element of its own. */
function addCells(element: HTMLElement, child: WidgetJSON, builder: JSDialogBuilder): void {
	const scratch = document.createElement('div');
	builder.build(scratch, [child]);
	for (const built of [...scratch.children]) addCell(element, built);
}

function addCell(element: HTMLElement, cell: Element): void {
	cell.classList.add('ui-grid-cell');
	element.append(cell);
}

/** A row of tool buttons, which are enabled and disabled together. */
export function toolbox(parent: HTMLElement, data: ToolboxJSON, builder: JSDialogBuilder): boolean {
	const { options } = builder;
	const children = data.children ?? [];
	const classes = `${options.cssClass} horizontal toolbox`;
	const element = builder._createIdentifiable('div', classes, parent, data);
	if (data.aria?.role) element.role = data.aria.role;
	if (data.enabled === false) {
		setDisabled(element, true);
		for (const child of children) child.enabled = false;
	}
	OnStateChange(element, (enabled) => {
		for (const { id } of children) {
			const button = id && builder._findElement(element, id);
			if (!button) continue;
			setDisabled(button, !enabled);
			button.classList.toggle('disabled', !enabled);
		}
	});

	if (children.length === 1) {
		const [button] = children;
		if (data.labelledBy) button.labelledBy ??= data.labelledBy;
		else button.aria ??= data.aria;
	} else SetupA11yLabelForNonLabelableElement(element, data, builder);

	const { noLabelsForVyxButtons, useInLineLabelsForVyxButtons } = options;
	options.noLabelsForVyxButtons = true;
	if (data.hasVerticalParent && children.length === 1) options.useInLineLabelsForVyxButtons = true;
	builder.build(element, children);
	Object.assign(options, { noLabelsForVyxButtons, useInLineLabelsForVyxButtons });
	return false;
}

function spacer(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	builder._createIdentifiable('div', `${builder.options.cssClass} ui-spacer`, parent, data);
	return false;
}

/** The answers at the foot of a dialog, or a column of buttons beside what they are for. */
function buttonbox(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const direction = data.vertical === true ? 'vertical' : '';
	const classes = `${builder.options.cssClass} ui-button-box ${direction} ${data.class ?? ''}`;
	const element = builder._createIdentifiable('div', classes, parent, data);
	builder.build(element, data.children ?? []);
	return false;
}

export const containerWidgets = [
	...['container', 'dialog', 'messagebox', 'modalpopup', 'snackbar', 'dropdown', 'popup'].map((type) =>
		widget(type, container),
	),
	widget('buttonbox', buttonbox),
	widget('grid', grid),
	widget('toolbox', toolbox),
	widget('spacer', spacer),
];
