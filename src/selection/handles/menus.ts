/** Menus that open at a handle, or at another place of the page. There is one at a time. */

import type { DropdownEntry } from '../../control/jsdialog/dropdown/DropdownEntry';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import { HandleLook } from './HandleLook';
import type { SelectionHandle } from './SelectionHandle';

/** Gets the entry's id. The menu closes then, unless this answers true. */
type Chosen = (id: string) => unknown;

/** Menus are placed beside it. */
let anchor: HTMLElement | undefined;

/** `below` are core pixels, `at` is in twips of the page. */
export function openAMenuAt(
	at: XY,
	below: number,
	menuId: string,
	entries: DropdownEntry[],
	chosen: Chosen,
): void {
	const container = document.getElementById('canvas-container');
	if (!container) return;
	anchor ??= document.createElement('div');
	if (!anchor.isConnected) container.append(anchor);
	const place = new SimplePoint(at.x, at.y);
	const { activeLayout } = app.activeDocument;
	const left = app.sectionContainer.mirrorOnRTLSheet(activeLayout.documentToViewX(place)) / app.dpiScale;
	const top = (activeLayout.documentToViewY(place) + below) / app.dpiScale;
	anchor.style.cssText = `position: absolute; z-index: 1500; left: ${left}px; top: ${top}px`;
	app.definitions.OpenDropdown(menuId, anchor, entries, menuCallback(chosen), '', false, false, true);
}

export function openAMenuBelow(
	handle: SelectionHandle,
	below: number,
	menuId: string,
	entries: DropdownEntry[],
	chosen: Chosen,
): void {
	openAMenuAt(HandleLook.drawnAt(handle), below, menuId, entries, chosen);
}

/** Other entries in the menu while it is open. */
export function updateTheMenu(menuId: string, entries: DropdownEntry[], chosen: Chosen): void {
	app.definitions.UpdateDropdown(menuId, entries, menuCallback(chosen));
}

/** A button within an entry says itself which one it stands for. */
function menuCallback(chosen: Chosen) {
	return (_type: string, event: string, _object: unknown, data: unknown, entry: unknown): boolean => {
		const isButton = event === 'click' && typeof data === 'string';
		if (event !== 'selected' && !isButton) return false;
		const id = isButton ? data : ((entry as DropdownEntry | undefined)?.id ?? '');
		if (chosen(id) !== true) app.map.jsdialog?.closeAllDropdowns();
		return true;
	};
}
