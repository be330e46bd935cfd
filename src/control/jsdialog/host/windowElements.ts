/** The elements around the content of a window, and its place on the page. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { RawRectangle } from '../../../protocol/rectangles';
import type { OpenedWindow } from '../events';
import { moveByTitleBar } from './moveByTitleBar';

export interface WindowElements {
	/** What stands on the page: the overlay, or the window itself. */
	outermost: HTMLElement;
	container: HTMLElement;
	/** Holds the content. */
	form: HTMLFormElement;
	closeButton?: HTMLButtonElement;
}

const popupTypes = new Set(['modalpopup', 'dropdown', 'snackbar', 'popup']);

/** Everything but a dialog or a message box. */
export function isPopup({ type, jsontype }: OpenedWindow): boolean {
	return popupTypes.has(type) || jsontype === 'popup';
}

/** A submenu leaves the pointer to the menu around it, whose overlay is there. */
export function hasOverlay({ type, hasOverlay, isSubmenu }: OpenedWindow): boolean {
	return Boolean(hasOverlay) || (type === 'dropdown' && !isSubmenu) || type === 'modalpopup';
}

/** Not on the page yet. */
export function createWindow(data: OpenedWindow): WindowElements {
	const container = document.createElement('div');
	container.id = String(data.id);
	container.className = 'jsdialog jsdialog-container jsdialog-window ui-dialog';
	if (!isPopup(data)) container.classList.add('qfkdialog_container');
	container.classList.add(data.type);
	if (isPopup(data)) container.classList.add('modalpopup');
	if (data.isSubmenu) container.classList.add('is-submenu');
	container.role = 'dialog';
	// A title counts before it.
	container.ariaLabel = data.aria?.label ?? _('Dialog');
	// It can have the focus itself, and then its keys aren't the document's.
	container.tabIndex = -1;

	const form = createForm(data);
	// Two names for one window may be the same.
	if (form.id === container.id) form.removeAttribute('id');
	const closeButton = data.title === undefined ? undefined : addTitleBar(container, data);
	container.append(form);
	if (!hasOverlay(data)) return { outermost: container, container, form, closeButton };

	const overlay = document.createElement('div');
	overlay.id = `${data.id}-overlay`;
	overlay.className = 'jsdialog-overlay';
	// What opens beside something belongs to the page.
	if (data.type !== 'dropdown' && !data.popupParent) overlay.classList.add('dims');
	overlay.append(container);
	return { outermost: overlay, container, form, closeButton };
}

export function createForm({ dialogid }: OpenedWindow | WidgetJSON): HTMLFormElement {
	const form = document.createElement('form');
	form.className = 'jsdialog ui-dialog-content';
	if (dialogid) form.id = String(dialogid);
	form.noValidate = true;
	// Enter in a field presses the default button, and nothing is sent anywhere.
	form.addEventListener('submit', (event) => event.preventDefault());
	return form;
}

function addTitleBar(container: HTMLElement, data: OpenedWindow): HTMLButtonElement | undefined {
	const bar = document.createElement('div');
	bar.className = 'ui-dialog-titlebar';
	// Without a text it would be an empty heading.
	const title = document.createElement(data.title!.trim() ? 'h2' : 'div');
	title.className = 'ui-dialog-title';
	title.id = `${data.id}-title`;
	title.textContent = data.title!;
	bar.append(title);
	if (data.title!.trim()) container.setAttribute('aria-labelledby', title.id);
	container.append(bar);
	moveByTitleBar(container, bar);
	if (!data.hasClose) return undefined;

	const button = document.createElement('button');
	button.type = 'button';
	button.className = 'ui-dialog-titlebar-close';
	button.ariaLabel = _('Close');
	bar.append(button);
	return button;
}

let anchors = 0;

/** Popups stand beside an element or a point of the document, where there is room; the style sheet does the rest. */
export function placeWindow({ container }: WindowElements, data: OpenedWindow, signal: AbortSignal): void {
	const parent = data.popupParent === '_POPOVER_' ? pointAnchor(container, data) : parentOf(data);
	if (!parent?.isConnected) return;
	const isInRibbon = hasOverlay(data) && parent.closest('#notebookbar');
	const anchor = isInRibbon ? standInFor(parent, container, signal) : parent;
	// Safari doesn't show what stands beside an element without a size. Nobody presses it, also when the window has gone.
	if (!anchor.offsetWidth || !anchor.offsetHeight) {
		Object.assign(anchor.style, { minWidth: '1px', minHeight: '1px', pointerEvents: 'none' });
	}
	const name = `--popup-parent-${++anchors}`;
	anchor.style.setProperty('anchor-name', name);
	container.style.setProperty('position-anchor', name);
	container.classList.add('at-anchor');
	if (data.popupAnchor) container.classList.add(data.popupAnchor);
}

/**
 * While a page is young, what the server says still moves the buttons of the ribbon. A menu that went along would do so
 * under the pointer, and the press would miss it.
 */
function standInFor(button: HTMLElement, container: HTMLElement, signal: AbortSignal): HTMLElement {
	const standIn = document.createElement('div');
	standIn.className = 'jsdialog-point';
	standIn.style.pointerEvents = 'none';
	const place = () => {
		if (!button.checkVisibility()) return;
		const { left, top, width, height } = button.getBoundingClientRect();
		const [x, y, across, down] = [left, top, width, height].map((length) => `${length}px`);
		Object.assign(standIn.style, { left: x, top: y, width: across, height: down });
	};
	place();
	window.addEventListener('resize', place, { signal });
	container.before(standIn);
	return standIn;
}

export function parentOf({ popupParent }: OpenedWindow): HTMLElement | undefined {
	if (typeof popupParent !== 'string') return popupParent;
	return document.getElementById(popupParent) ?? undefined;
}

/** An empty element at a point of the document's area, which goes with the window. */
function pointAnchor(container: HTMLElement, { posx = 0, posy = 0, cell }: OpenedWindow): HTMLElement {
	const anchor = document.createElement('div');
	anchor.className = 'jsdialog-point';
	const area = app.map._container.getBoundingClientRect();
	const [left, top, width, height] = cell ? areaOfCell(cell) : [0, 0, 0, 0];
	anchor.style.left = `${area.left + left + posx}px`;
	anchor.style.top = `${area.top + top + posy}px`;
	// A window has room beside the cell, not on it.
	if (cell) Object.assign(anchor.style, { width: `${width}px`, height: `${height}px` });
	container.before(anchor);
	return anchor;
}

/** In the document's area, whose headers and frozen cells the server doesn't know. */
function areaOfCell({ column: x, row: y }: NonNullable<OpenedWindow['cell']>): RawRectangle {
	const cells = app.map._docLayer.sheetGeometry?.getCellsArea({ x, y }, { x, y }, 'tiletwips');
	const [left, top, width, height] = cells ?? [0, 0, 0, 0];
	const { activeLayout } = app.activeDocument;
	const corner = new SimplePoint(left, top);
	const [across, down] = [width, height].map((twips) => twips * app.twipsToPixels);
	const start = app.sectionContainer.mirrorOnRTLSheet(activeLayout.documentToViewX(corner), across);
	const area = [start, activeLayout.documentToViewY(corner), across, down];
	return area.map((pixels) => pixels / app.dpiScale) as RawRectangle;
}
