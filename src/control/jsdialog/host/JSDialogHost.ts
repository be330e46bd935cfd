/**
 * Shows the windows that are made of widgets: dialogs and questions of the server and of the client, popups,
 * dropdowns and snackbars; `map.jsdialog`. Each has a builder of its own. They come and go by events of the map, and
 * when one closes, the focus is again where it was before.
 */

import { app } from '../../../core/app';
import { keepCaret } from '../../../dom/modal';
import { isTextField } from '../../../dom/textFields';
import type { DocumentView } from '../../../map/DocumentView';
import type { WindowClosing, WindowKey } from '../../../protocol/dialogs/windows';
import { Control } from '../../Control';
import { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { whenAllIsBuilt } from '../builder/whenAllIsBuilt';
import type { JSDialogCallback, WidgetElement } from '../builder/widgetTypes';
import type { DialogEvents, OpenedWindow } from '../events';
import { useDropdownKey } from '../focus/dropdownKeys';
import { FindFirstTabStop, FindFocusableWithin, IsFocusable, MakeFocusCycle } from '../focus/focusables';
import { getDialogModificationCallback } from '../modifications/dialogModifications';
import { markAutofilterFillChain } from './autofilterChain';
import { ANSWER_TIME, KeysAhead, pressAgain } from './KeysAhead';
import { ClosePopoutWindow, FitPopoutToContent, OpenPopoutWindow } from './popoutWindows';
import './windows.css';
import {
	createWindow,
	hasOverlay,
	isPopup,
	parentOf,
	placeWindow,
	type WindowElements,
} from './windowElements';

/** Milliseconds that a window takes to fade. */
const FADE_TIME = 200;
/** Milliseconds without a letter, after which whoever writes has seen what came in between. */
const WRITING_PAUSE = 1000;

export interface OpenWindow extends WindowElements {
	readonly data: OpenedWindow;
	readonly builder: JSDialogBuilder;
	callback: JSDialogCallback;
	readonly isSubmenu: boolean;
	/** It stays open while people work in the document. */
	readonly nonModal: boolean;
	/** The window from which it was opened. */
	opener?: OpenWindow;
	/** Had the focus before, inside that window or elsewhere on the page. */
	returnTo: Element | null;
	/** Puts the caret there to where it was. */
	returnCaret: () => void;
	/** In this window. An update may have replaced it. */
	lastFocus?: Element;
	/** People have given the answer that ends it, and are back where they were before. The server closes it soon. */
	isAnswered?: boolean;
	keysAhead?: KeysAhead;
}

export class JSDialogHost extends Control {
	/** By their ids as text, in the order in which they were opened. */
	readonly dialogs = new Map<string, OpenWindow>();
	/** When people last wrote, if they have done nothing else since. */
	private writtenAt = Number.NEGATIVE_INFINITY;

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		map.on('jsdialog', this._onJSDialog, this, signal);
		map.on('jsdialogupdate', this._onUpdate, this, signal);
		map.on('jsdialogaction', this._onAction, this, signal);
		map.on('closealldialogs', this.closeAll, this, signal);
		map.on('viewreplaced', this._forgetServerWindows, this, signal);
		const options = { capture: true, signal };
		const onOther = () => {
			this.writtenAt = Number.NEGATIVE_INFINITY;
		};
		document.addEventListener('pointerdown', onOther, options);
		document.addEventListener('keydown', onOther, options);
		// It follows the key, if that writes.
		document.addEventListener('beforeinput', () => (this.writtenAt = performance.now()), options);
	}

	override onRemove(): void {
		this.closeAll();
	}

	// --- What is open

	/** Dropdowns and snackbars don't count. */
	hasDialogOpened(): boolean {
		return this._isAnyOpen(({ type }) => type !== 'dropdown' && type !== 'snackbar');
	}

	hasDropdownOpened(): boolean {
		return this._isAnyOpen(({ type }) => type === 'dropdown');
	}

	hasSnackbarOpened(): boolean {
		return this._isAnyOpen(({ type }) => type === 'snackbar');
	}

	/** Nothing else can be done until it is closed. */
	hasBlockingDialogOpened(): boolean {
		return this._isAnyOpen((data) => data.type === 'messagebox' || isModal(data));
	}

	/** The focus is in a window; or it is nowhere, and a window covers the page. */
	hasKeyboard(): boolean {
		const isNowhere = document.activeElement === document.body;
		return isNowhere ? this._isAnyOpen(hasOverlay) : this._focusedWindow() !== undefined;
	}

	private _focusedWindow(): OpenWindow | undefined {
		return [...this.dialogs.values()].find(({ container }) => {
			const { ownerDocument: page } = container;
			return container.contains(page.activeElement) && (page === document || page.hasFocus());
		});
	}

	private _isAnyOpen(is: (data: OpenedWindow) => boolean): boolean {
		return [...this.dialogs.values()].some(({ data, isAnswered }) => !isAnswered && is(data));
	}

	// --- Opening

	private _onJSDialog({ data, callback }: DialogEvents['jsdialog']): void {
		if (data.jsontype !== 'dialog' && data.jsontype !== 'popup') return;
		if (data.action === undefined) this._open(data, callback);
		else if (data.action === 'fadeout') this._fadeOut(data);
		else {
			const keys = this.dialogs.get(String(data.id))?.keysAhead?.take();
			this._close(data.id, data.focusHandled, keys);
		}
	}

	private _open(data: OpenedWindow, callback?: JSDialogCallback): void {
		const key = String(data.id);
		const replaced = this.dialogs.get(key);
		const { opener, returnTo, returnCaret } = replaced ?? {
			opener: this._focusedWindow() ?? this._takeBackAnswer(),
			returnTo: document.activeElement,
			returnCaret: keepCaret(),
		};
		if (replaced) this._takeDown(replaced);

		const builder = new JSDialogBuilder({
			windowId: data.id,
			map: this._map,
			cssClass: 'jsdialog',
			isMessageBox: data.type === 'messagebox',
			// An update may bring another callback.
			callback: (...event) => {
				dialog.callback(...event);
				if (!isServerWindow(dialog)) return;
				const [type, action] = event;
				if (type === 'responsebutton') this._goOn(dialog);
				else if (type === 'pushbutton' || action === 'activate') dialog.keysAhead?.begin();
			},
		});
		for (const { id, response } of data.responses ?? []) builder._responses.set(id, response);
		const dialog: OpenWindow = {
			...createWindow(data),
			data,
			builder,
			callback: callback ?? ((...event) => builder._defaultCallbackHandler(...event)),
			isSubmenu: data.isSubmenu ?? false,
			nonModal: data.type === 'dialog',
			opener,
			returnTo,
			returnCaret,
		};
		this.dialogs.set(key, dialog);
		this._pageFor(dialog).body.append(dialog.outermost);
		markAutofilterFillChain(data);
		// The window itself has its id already.
		builder.build(dialog.form, [{ ...data, id: `${key}-content` }]);
		getDialogModificationCallback(data.dialogid)?.({
			id: data.id,
			container: dialog.container,
			signal: builder.signal,
		});
		placeWindow(dialog, data, builder.signal);
		FitPopoutToContent(key, dialog.form);
		this._listenTo(dialog);
		if (data.type !== 'snackbar') MakeFocusCycle(dialog.container);

		if (this._comesBetween(dialog)) this._focusAfterWriting(dialog);
		else {
			// Whoever types on has the keys in what covers the document, and not behind it.
			if (hasOverlay(data) && document.hasFocus()) dialog.container.focus({ preventScroll: true });
			// The caller may queue work of its own now: it runs when the window stands, and before it has the focus.
			whenAllIsBuilt(() => this._focusNew(dialog));
		}
		if (data.timeout && data.timeout > 0) {
			app.timerRegistry.setTimeout(`dialog ${key}`, () => this._closeIfOpen(dialog), data.timeout);
		}
	}

	/** In one of the desktop apps dialogs have windows of their own. */
	private _pageFor(dialog: OpenWindow): Document {
		const { data } = dialog;
		// What opens beside something in such a window is there too.
		if (isPopup(data)) return parentOf(data)?.ownerDocument ?? document;
		const onUserClose = () => this._isOpen(dialog) && this._dismiss(dialog);
		const page = OpenPopoutWindow(data.id, isModal(data), data.title, onUserClose)?.document;
		// The client hears no keys from there.
		page?.body.addEventListener('keydown', (event) => {
			if (event.defaultPrevented || event.isComposing) return;
			if (this.handleKeyEvent(event)) event.preventDefault();
		});
		return page ?? document;
	}

	private _listenTo(dialog: OpenWindow): void {
		const { data, outermost, container, closeButton } = dialog;
		closeButton?.addEventListener('click', () => this._dismiss(dialog));
		outermost.addEventListener('click', ({ target }) => {
			const isBeside = target === outermost && outermost !== container;
			if (data.clickToDismiss || (isBeside && data.cancellable)) this._dismiss(dialog);
		});
		// A press beside it doesn't take the keyboard away.
		outermost.addEventListener('mousedown', (event) => {
			if (event.target === outermost && outermost !== container) event.preventDefault();
		});
		container.addEventListener('focusin', ({ target }) => {
			dialog.lastFocus = target as Element;
			dialog.isAnswered = false;
		});
		if (isServerWindow(dialog)) dialog.keysAhead = new KeysAhead(container);
	}

	/** Nobody has asked for it. It would swallow letters, and the next blank would press its button, unread. */
	private _comesBetween(dialog: OpenWindow): boolean {
		const isWriting =
			performance.now() - this.writtenAt < WRITING_PAUSE && isTextField(document.activeElement);
		if (!isWriting || isServerWindow(dialog) || !isModal(dialog.data)) return false;
		return ![...dialog.form.querySelectorAll('*')].some(isTextField);
	}

	private _focusAfterWriting(dialog: OpenWindow): void {
		const rest = this.writtenAt + WRITING_PAUSE - performance.now();
		if (rest <= 0) this._focusNew(dialog);
		else {
			const name = `pause before ${dialog.data.id}`;
			app.timerRegistry.setTimeout(name, () => this._focusAfterWriting(dialog), rest);
		}
	}

	private _focusNew(dialog: OpenWindow): void {
		if (!this._isOpen(dialog) || dialog.data.type === 'snackbar') return;
		oncePageHasKeyboard(() => {
			// Fast typists are on their way already.
			if (!dialog.form.contains(dialog.form.ownerDocument.activeElement)) this._focusFirst(dialog);
		}, dialog.builder.signal);
	}

	/** Where people were in it, or where it begins. */
	focusWindow(id: WindowKey): void {
		const dialog = this.dialogs.get(String(id));
		const target = dialog && findAgain(dialog.lastFocus, dialog.container);
		if (target) target.focus();
		else if (dialog) this._focusFirst(dialog);
	}

	private _focusFirst(dialog: OpenWindow): void {
		const { init_focus_id: wanted } = dialog.data;
		const target = wanted ? dialog.builder._findElement(dialog.container, wanted) : undefined;
		const first = target && (IsFocusable(target) ? target : FindFocusableWithin(target, 'next'));
		const stop = first ?? FindFirstTabStop(dialog.form);
		const focused = stop ?? FindFocusableWithin(dialog.form, 'next') ?? dialog.container;
		focused.focus();
		// What is typed takes the place of what is there.
		if (focused instanceof HTMLInputElement) focused.select();
	}

	// --- Changes

	private _onUpdate({ data, callback }: DialogEvents['jsdialogupdate']): void {
		const dialog = this.dialogs.get(String(data.id));
		if (!dialog) return;
		if (callback) dialog.callback = callback;
		dialog.builder.updateWidget(dialog.container, data.control);
	}

	private _onAction({ data }: DialogEvents['jsdialogaction']): void {
		const dialog = this.dialogs.get(String(data.id));
		dialog?.builder.executeAction(dialog.container, data.data);
	}

	// --- Closing

	/** No callback of the client hears of it, and the focus stays where it is. */
	closeAll(): void {
		for (const dialog of [...this.dialogs.values()]) {
			this._takeDown(dialog);
			// It would stay open there.
			if (isServerWindow(dialog))
				tellClosing(dialog, dialog.builder._defaultCallbackHandler.bind(dialog.builder));
		}
	}

	/** The server has a new view for this page, which knows nothing of the windows of the one before. */
	private _forgetServerWindows(): void {
		for (const dialog of [...this.dialogs.values()]) if (isServerWindow(dialog)) this._takeDown(dialog);
	}

	/** Submenus too. */
	closeAllDropdowns(): void {
		for (const { data } of [...this.dialogs.values()].reverse()) {
			if (data.type === 'dropdown') this._close(data.id);
		}
	}

	/** What is typed behind an answer is for where the window was opened, however long it takes to close. */
	private _goOn(dialog: OpenWindow): void {
		if (!this._isOpen(dialog) || this._focusedWindow() !== dialog || !document.hasFocus()) return;
		dialog.isAnswered = true;
		this._giveFocusBack(dialog);
		const name = `answered dialog ${dialog.data.id}`;
		app.timerRegistry.setTimeout(name, () => this._returnTo(dialog), ANSWER_TIME);
	}

	/** The server has kept it open: something there is still to be done. */
	private _returnTo(dialog: OpenWindow): void {
		if (this._isOpen(dialog) && dialog.isAnswered) this.focusWindow(dialog.data.id);
	}

	/** Another window opens. It may be about the answer to this one, which then stays below it. */
	private _takeBackAnswer(): OpenWindow | undefined {
		const dialog = [...this.dialogs.values()].findLast(({ isAnswered }) => isAnswered);
		if (dialog) dialog.isAnswered = false;
		return dialog;
	}

	/** The user closes the dialog. Whoever opened it hears of that first, and may close it in its own way. */
	private _dismiss(dialog: OpenWindow): void {
		tellClosing(dialog, dialog.callback);
		this._closeIfOpen(dialog);
	}

	private _closeIfOpen(dialog: OpenWindow): void {
		if (this._isOpen(dialog)) this._close(dialog.data.id);
	}

	private _isOpen(dialog: OpenWindow): boolean {
		return this.dialogs.get(String(dialog.data.id)) === dialog;
	}

	private _close(id: WindowKey, focusHandled = false, keysAhead: readonly string[] = []): void {
		const dialog = this.dialogs.get(String(id));
		if (!dialog) return;
		this._takeDown(dialog);
		if (focusHandled) return;
		if (keysAhead.length && document.activeElement === document.body && document.hasFocus()) {
			this._giveFocusBack(dialog);
			pressAgain(keysAhead);
			return;
		}
		app.layoutingService.appendLayoutingTask(() =>
			oncePageHasKeyboard(() => {
				// Whoever has taken the focus since then keeps it.
				if (document.activeElement === document.body) this._giveFocusBack(dialog);
			}, this.signal),
		);
	}

	/** To where it was before the window opened. What lies under another window can't have it. */
	private _giveFocusBack({ opener, returnTo, returnCaret }: OpenWindow): void {
		const { _map: map } = this;
		if (!map) return;
		const open = [...this.dialogs.values()].filter(
			({ data, isAnswered }) => data.type !== 'snackbar' && !isAnswered,
		);
		const wasInDocument = returnTo === map._textInput?.activeElement();
		const target = wasInDocument ? undefined : findAgain(returnTo, document);
		const below =
			open.find((dialog) => dialog === opener) ??
			open.findLast(({ data }) => hasOverlay(data)) ??
			(target || wasInDocument ? undefined : open.at(-1));
		if (below) this.focusWindow(below.data.id);
		else if (target) {
			target.focus();
			returnCaret();
		} else map.focus();
	}

	private _fadeOut({ id, focusHandled }: WindowClosing): void {
		const dialog = this.dialogs.get(String(id));
		if (!dialog) return;
		const fade = dialog.outermost.animate({ opacity: 0 }, FADE_TIME);
		fade.finished.then(() => this._isOpen(dialog) && this._close(id, focusHandled));
	}

	private _takeDown(dialog: OpenWindow): void {
		// What has opened beside something in it goes along, as submenus do.
		for (const other of [...this.dialogs.values()]) {
			if (other !== dialog && dialog.container.contains(parentOf(other.data) ?? null)) this._takeDown(other);
		}
		this.dialogs.delete(String(dialog.data.id));
		// A menu that has opened a dialog is gone before that one.
		for (const other of this.dialogs.values()) {
			if (other.opener === dialog) {
				const { opener, returnTo, returnCaret } = dialog;
				Object.assign(other, { opener, returnTo, returnCaret });
			}
		}
		dialog.builder.end();
		dialog.outermost.remove();
		ClosePopoutWindow(dialog.data.id);
		(parentOf(dialog.data) as WidgetElement | undefined)?._onDropDown?.(false);
	}

	// --- Keys

	/** True when it has used the key. */
	handleKeyEvent(event: KeyboardEvent): boolean {
		const open = [...this.dialogs.values()];
		const dialog =
			open.findLast(({ data }) => data.type === 'dropdown') ?? this._focusedWindow() ?? open.at(-1);
		if (!dialog) return false;
		if (marksWholePage(event)) return true;
		if (event.ctrlKey || event.altKey || event.metaKey) return false;
		const { data, container, form } = dialog;
		if (event.key === 'Escape') {
			if (isPopup(data) && data.type !== 'dropdown' && !data.cancellable) return false;
			this._dismiss(dialog);
			return true;
		}
		if (data.type === 'dropdown') {
			// Fast typists go on from the entry that is about to have the focus.
			if (!dialog.lastFocus || dialog.lastFocus === container) this._focusFirst(dialog);
			return useDropdownKey(event, form, data.gridKeyboardNavigation === true);
		}
		// The focus is on no widget, as after a click between them.
		if (container.ownerDocument.activeElement !== container) return false;
		if (event.key === 'Enter') form.querySelector<HTMLElement>('[type="submit"]')?.click();
		else if (event.key === 'Tab' && event.shiftKey) FindFocusableWithin(form, 'previous')?.focus();
		else return false;
		return true;
	}
}

/** Outside of fields the browser's "Select All" means every text around the document, too, which then stays blue. */
function marksWholePage({ key, ctrlKey, metaKey, altKey, target }: KeyboardEvent): boolean {
	const isSelectAll = key.toLowerCase() === 'a' && (ctrlKey || metaKey) && !altKey;
	return isSelectAll && target instanceof Element && !isTextField(target) && !target.matches('[readonly]');
}

/** The client's own have names. */
export function isServerWindow({ data }: Pick<OpenWindow, 'data'>): boolean {
	return /^\d+$/.test(String(data.id));
}

/** For the callback of whoever has opened it. */
export function tellClosing(
	{ data, builder }: Pick<OpenWindow, 'data' | 'builder'>,
	callback: JSDialogCallback,
): void {
	if (isPopup(data)) callback('popover', 'close', { id: '__POPOVER__' }, null, builder);
	else callback('dialog', 'close', { id: '__DIALOG__' }, null, builder);
}

/** Nothing behind it can be used. */
function isModal(data: OpenedWindow): boolean {
	return data.type !== 'dropdown' && data.type !== 'snackbar' && hasOverlay(data);
}

/** The page that frames this one keeps the keyboard while it has it. */
function oncePageHasKeyboard(run: () => void, signal: AbortSignal): void {
	if (document.hasFocus()) run();
	else window.addEventListener('focus', run, { once: true, signal });
}

/** The element, or the one that an update has put in its place. */
function findAgain(element: Element | null | undefined, place: ParentNode): HTMLElement | undefined {
	const found = element?.isConnected
		? element
		: place.querySelector(`[id="${CSS.escape(element?.id ?? '')}"]`);
	return IsFocusable(found) ? found : undefined;
}
