/**
 * The menu for a place of the document, or of a text in a dialog. The engine says what is in it; it opens where the
 * right button was pressed, or at the caret. Loaded with the first one.
 */

import { _VYX, removeAccessKey } from '../../app/commandTexts/commandLabel';
import { URLPopUpSection } from '../../canvas/sections/URLPopUpSection';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { runsInViewMode } from '../../map/view/engineCommands';
import type { ContextMenu, ContextMenuEntry } from '../../protocol/contextMenu';
import type { WidgetElement } from '../jsdialog/builder/widgetTypes';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns, GetDropdown } from '../jsdialog/dropdown/openDropdowns';
import { ShortcutsUtil } from '../ShortcutsUtil';
import { MenuCommands } from './menuCommands';

/**
 * Turns the engine's menu into dropdown entries, opens them at an unseen element and carries out
 * what is chosen. entriesOf keeps only the commands that isOffered lets through. createAnchor
 * takes its place from the edited text, the mouse, the caret or the cell cursor, and its element
 * is removed when the menu closes. The chosen command ends in run, which picks the way it is
 * carried out.
 */
const MENU_ID = 'jsd-context-menu';

type Place = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

export function openContextMenu({ menu }: ContextMenu): void {
	const entries = entriesOf(menu);
	// A menu without a single usable entry doesn't open. An entry that says nothing about
	// `enabled` counts as enabled, and separators count for nothing.
	if (!entries.some(({ vyx, items, enabled }) => (vyx || items) && enabled !== false)) return;
	const [byMouse, anchor] = [isFromMouse(), createAnchor()];
	const onEvent = (_type: string, event: string, _object: unknown, _data: unknown, entry: unknown) => {
		if (event !== 'selected') return false;
		CloseAllDropdowns();
		run((entry as DropdownEntry).vyx!);
		return true;
	};
	OpenDropdown(MENU_ID, anchor, entries, onEvent, '', false, true, byMouse);
	anchor.ariaLabel = null;
	// Listens on the menu's parent, so that presses beside the menu arrive as well.
	GetDropdown(MENU_ID)?.parentElement?.addEventListener('contextmenu', openAnother);
}

// --- What is in it

function entriesOf(menu: ContextMenuEntry[]): DropdownEntry[] {
	const entries: DropdownEntry[] = [];
	for (const { type, command, text = '', enabled, menu: items } of menu) {
		if (type === 'separator') {
			// Left out entries must not leave separators side by side: Cut, separator, a refused
			// command, separator, Paste becomes Cut, separator, Paste. None comes first either.
			if (entries.length && entries.at(-1)!.type !== 'separator') entries.push({ type });
		} else if (items) {
			const inner = entriesOf(items);
			// A submenu goes altogether when nothing in it is offered.
			if (inner.length) entries.push({ text: removeAccessKey(text), items: inner });
		} else if (command && isOffered(command)) {
			const label = text ? removeAccessKey(text) : _VYX(command, app.map.getDocType(), true);
			const shortcut = window.mode.isDesktop() ? ShortcutsUtil.getShortcutText(command) : undefined;
			entries.push({ text: label, vyx: command, enabled, shortcut });
		}
	}
	return entries;
}

function isOffered(command: string): boolean {
	// The lists hold bare names, so '.vyx:RowHeight?x' is looked up as '.vyx:RowHeight'. The entry
	// itself keeps the arguments.
	const [name] = command.split('?', 1);
	if (window.mode.isSmallScreenDevice() && MenuCommands.mobileDenylist.has(name)) return false;
	return MenuCommands.allowlist.has(name) && (app.map.isEditMode() || runsInViewMode(name));
}

// --- Where it stands

/** No key was pressed since the right button. */
function isFromMouse(): boolean {
	// The number noted at the last mouse input is still the newest one.
	return app.map._docLayer._lastMouseInput === app.file.inputSequence;
}

/** Makes the element at which the menu opens, and which goes with it. */
function createAnchor(): WidgetElement {
	const anchor: WidgetElement = document.createElement('div');
	const { left, top, width, height } = placeOfMenu();
	anchor.id = 'canvas-context-menupos';
	anchor.style.cssText = `position: fixed; left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px; pointer-events: none`;
	// The menu is called as what it belongs to.
	anchor.ariaLabel = _('Context menu');
	// Kept from the opening on, so that the same element hears of the closing even if another text
	// is edited by then.
	const text: WidgetElement | undefined = app.map.editedText?.element;
	anchor._onDropDown = (isOpen) => {
		text?.onEditEngineMenu?.(isOpen);
		if (!isOpen) anchor.remove();
	};
	document.body.append(anchor);
	return anchor;
}

function placeOfMenu(): Place {
	const { editedText, _docLayer: layer } = app.map;
	if (editedText) {
		const selected = getSelection()?.rangeCount
			? getSelection()!.getRangeAt(0).getBoundingClientRect()
			: undefined;
		// A mere caret can yield a rectangle without height; the box of the whole text serves
		// instead.
		return selected?.height ? selected : editedText.element.getBoundingClientRect();
	}
	const canvas = app.sectionContainer.getCanvasBoundingClientRect();
	const { textCursor } = app.file;
	const leftOf = (start: number, width: number) => app.sectionContainer.mirrorOnRTLSheet(start, width);
	// From device pixels on the canvas to CSS pixels in the window, held within the canvas. With a
	// scale of 2, a canvas 800 wide at 50 and a mirrored start of 2000, it gives 1000, cut to 800,
	// so left is 850.
	const inPage = (start: number, y: number, width = 0) => ({
		left: canvas.left + Math.max(0, Math.min(leftOf(start, width) / app.dpiScale, canvas.width)),
		top: canvas.top + Math.max(0, Math.min(y / app.dpiScale, canvas.height)),
	});
	if (isFromMouse()) {
		const { vX, vY } = app.activeDocument.mouseControl.currentPosition;
		return { ...inPage(vX, vY), width: 0, height: 0 };
	}
	const place = textCursor.visible
		? textCursor.rectangle
		: layer.isTavlo()
			? app.tavlo.cellCursor.rectangle
			: undefined;
	if (!place) return { ...inPage(canvas.width / 2, canvas.height / 2), width: 0, height: 0 };
	// Mirroring reckons in device pixels and so takes pWidth, while the element is styled in CSS
	// pixels and takes cWidth.
	return { ...inPage(place.v1X, place.v1Y, place.pWidth), width: place.cWidth, height: place.cHeight };
}

/** A right press beside the menu is for what lies there. */
function openAnother(event: MouseEvent): void {
	event.preventDefault();
	// Presses on the menu's own entries bubble up to here with another target. They only lose the
	// browser's menu.
	if (event.target !== event.currentTarget) return;
	CloseAllDropdowns();
	// The menu has to be closed before this, or the point would still hit it and not what lies
	// below.
	document.elementFromPoint(event.clientX, event.clientY)?.dispatchEvent(new MouseEvent(event.type, event));
}

// --- What is chosen

function run(command: string): void {
	const { map } = app;
	const link = app.file.textCursor.link?.link;
	// Both link commands are carried out here only if the caret is at a link; otherwise they go
	// the way of all others.
	if (link && command === '.vyx:OpenHyperlink') URLPopUpSection.follow(link);
	else if (link && command === '.vyx:CopyHyperlinkLocation') map._clip.copyText(link);
	// The dialog around the text would keep the dispatcher from it.
	else if (!map.editedText) app.dispatcher.dispatch(command);
	else if (!map._clip.filterExecCopyPaste(command)) map.sendVyxCommand(command);
}
