/**
 * Shows the dialog windows that the server paints; `map.dialog`. It says in "window:" messages what happens to them.
 * The page asks for the picture of each changed area, and sends back what people do there.
 *
 * A window has the keyboard from its first picture until it closes (focus.ts); 0 stands for the document.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { SimplePoint } from '../../geometry/SimplePoint';
import { Dispatcher } from '../../map/commands/Dispatcher';
import type { PaintedDialogs } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { blinkOpenDialogs } from '../../map/view/blinkOpenDialogs';
import {
	paintWindow,
	type WindowChange,
	wholeNumber,
	wholeNumbers,
	windowClose,
} from '../../protocol/dialogs/paintedWindows';
import { Control } from '../Control';
import { type ChildWindow, childWindows } from './childWindows';
import { FrameGestures } from './FrameGestures';
import { focus } from './focus';
import { pointerInput } from './pointerInput';
import { createFrame, fitCanvas, type WindowFrame } from './windowFrame';

export interface PaintedDialog extends WindowFrame {
	readonly id: number;
	readonly width: number;
	readonly height: number;
	/** Without one it is a popup, which the next release of the mouse closes. */
	title: string;
	/** Whether the server shows the window's text cursor. */
	cursorVisible: boolean;
	/** The server has taken the window out of sight. */
	isHidden: boolean;
	child?: ChildWindow;
	/** On which it came. */
	readonly connection?: WebSocket;
}

const topics = joinTopics(childWindows, focus, pointerInput);
type Topics = typeof topics;

export interface QfkDialog extends Topics {}

const windowTypes = new Set(['dialog', 'dropdown', 'child', 'tooltip', 'deck', 'tavlo-input-win']);

export class QfkDialog extends Control implements PaintedDialogs {
	static {
		addTopics(QfkDialog, topics);
	}

	/** What the ids of the elements begin with; the window's own id follows. */
	readonly dialogIdPrefix = 'qfkdialog-';
	/** By their ids, which the server counts up. */
	readonly _dialogs = new Map<number, PaintedDialog>();
	/** The last one that was opened, until any is closed. */
	_currentId?: number;
	/** The server has repainted something since a drag began: the drag was meant for what is painted there. */
	wasInvalidated = false;
	declare _map: DocumentView;

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		map.on('window', this._onDialogMsg, this, signal);
		map.on('windowpaint', this._onDialogPaint, this, signal);
		map.on('docloaded', this._docLoaded, this, signal);
		map.on('viewreplaced', this._forgetLostDialogs, this, signal);
		map.on('zoomend', this._followPixelRatio, this, signal);
		map.on('closepopup', this.onCloseCurrentPopUp, this, signal);
		map.on('closepopups', this._onClosePopups, this, signal);
		map.on('editorgotfocus', this._onEditorGotFocus, this, signal);
		map.on('changefocuswidget', this._changeFocusWidget, this, signal);
		document.addEventListener('mouseup', () => this.onCloseCurrentPopUp(), { signal });
	}

	override onRemove(): void {
		this._forgetDialogs();
	}

	// --- What is open

	hasOpenedDialog(): boolean {
		return this._dialogs.size > 0;
	}

	getCurrentDialogContainer(): HTMLElement | null {
		return this._dialogs.get(this._currentId ?? 0)?.container ?? null;
	}

	blinkOpenDialog(): void {
		blinkOpenDialogs();
	}

	/** From the top one down: who closes a window closes those above it first. */
	_fromTop(): PaintedDialog[] {
		return [...this._dialogs.values()].sort((a, b) => b.id - a.id);
	}

	// --- What the server says

	private _onDialogMsg(change: MapEvents['window']): void {
		if (change.winType !== undefined && !windowTypes.has(change.winType)) return;
		const id = wholeNumber(change.id);
		const isPhone = window.mode.isSmallScreenDevice();
		if (change.action === 'created') this._onCreated(id, change, isPhone);

		const dialog = this._dialogs.get(id);
		const parent = this._parentOf(id);
		if (isPhone) return;
		if (dialog) this._onChange(dialog, change);
		else if (parent) this._onChildChange(parent, change);
	}

	private _onCreated(id: number, change: MapEvents['window'], isPhone: boolean): void {
		const { winType, position, title = '', unique_id: uniqueId } = change;
		if (winType === 'child' || winType === 'tooltip') this._openChild(id, change);
		else if (!isPhone && (winType === 'dialog' || winType === 'dropdown')) {
			const [left, top] = wholeNumbers(position);
			const place = top === undefined ? undefined : new SimplePoint(left, top);
			const [width = 0, height = 0] = wholeNumbers(change.size);
			this._launchDialog(id, place, width, height, withProductName(title), uniqueId);
		}
	}

	private _onChange(dialog: PaintedDialog, change: WindowChange): void {
		const { id } = dialog;
		switch (change.action) {
			case 'invalidate':
				this.wasInvalidated = true;
				this._repaint(dialog, change.rectangle);
				break;
			case 'size_changed':
				this._resize(dialog, change);
				break;
			case 'cursor_invalidate':
				if (change.rectangle) this._updateDialogCursor(dialog, wholeNumbers(change.rectangle));
				break;
			case 'cursor_visible':
				dialog.cursorVisible = change.visible === 'true';
				dialog.cursor.hidden = !dialog.cursorVisible;
				if (dialog.cursorVisible) this._offerKeyboard(id, true);
				break;
			case 'title_changed':
				if (change.title === undefined) return;
				dialog.title = withProductName(change.title);
				dialog.titleText.textContent = dialog.title;
				break;
			case 'hide':
			case 'show':
				dialog.isHidden = change.action === 'hide';
				dialog.frame.hidden = dialog.isHidden;
				break;
			case 'close':
				this._onDialogClose(id, false);
		}
	}

	// --- Opening

	/** `place` is that of its top left corner in the document. */
	private _launchDialog(
		id: number,
		place: SimplePoint | undefined,
		width: number,
		height: number,
		title: string,
		uniqueId?: string,
	): void {
		this.onCloseCurrentPopUp();
		// After a cut the server may ask something again before it goes on, while the page still waits for it.
		if (this._map.uiManager.isUIBlocked()) this._map.fire('unblockUI');
		const elements = createFrame(this.dialogIdPrefix + id, { width, height, title, uniqueId });
		const dialog: PaintedDialog = {
			...elements,
			id,
			width,
			height,
			title,
			cursorVisible: false,
			isHidden: false,
			connection: app.socket._connection,
		};
		this._dialogs.get(id)?.frame.remove();
		this._dialogs.set(id, dialog);
		// Its first picture shows it.
		dialog.frame.hidden = true;
		document.body.append(dialog.frame);
		if (place) this._placeInDocument(dialog, place);

		dialog.closeButton.addEventListener('click', () => this._onUserClose(id));
		this._setupWindowEvents(id, dialog.canvas);
		this._listenForKeys(dialog);
		new FrameGestures(dialog, this);
		this._currentId = id;
		this._requestArea(dialog);
	}

	/** Where that is out of sight, the window stands in the middle of the page. */
	private _placeInDocument({ frame, width, height }: PaintedDialog, place: SimplePoint): void {
		const area = document.getElementById('document-container')?.getBoundingClientRect();
		if (!area || !this._map._docLayer) return;
		const { cX1, cY1 } = app.activeDocument.activeLayout.viewedRectangle;
		const [x, y] = [place.cX - cX1, place.cY - cY1];
		if (x < 0 || y < 0) return;
		// A menu near the edge is of no use beyond it.
		const left = Math.max(0, Math.min(area.left + x, innerWidth - width));
		const top = Math.max(0, Math.min(area.top + y, innerHeight - height));
		Object.assign(frame.style, { margin: '0', inset: `${top}px auto auto ${left}px` });
	}

	/** The window is built anew, and stands in the middle again. */
	private _resize({ id, title, frame }: PaintedDialog, change: WindowChange): void {
		const [width = 0, height = 0] = wholeNumbers(change.size);
		// Otherwise the launch would take it for an open popup, and close it in the engine.
		frame.remove();
		this._dialogs.delete(id);
		this._currentId = undefined;
		this._launchDialog(id, undefined, width, height, title, change.unique_id);
	}

	// --- Pictures

	private _repaint(dialog: PaintedDialog, rectangle?: string): void {
		if (!rectangle) {
			this._requestArea(dialog);
			return;
		}
		const area = wholeNumbers(rectangle);
		const isValid = area.length === 4 && !area.some(Number.isNaN) && area[2] >= 0 && area[3] >= 0;
		if (isValid) this._requestArea(dialog, area);
	}

	/** Without an area it is the whole window. */
	_requestArea(
		{ id, width, height, canvas }: Pick<PaintedDialog, 'id' | 'width' | 'height' | 'canvas'>,
		area = [0, 0, width, height],
	): void {
		if (!(area[2] > 0 && area[3] > 0)) return;
		const scale = app.roundedDpiScale;
		const rectangle = area.map((side) => side * scale);
		app.socket.sendMessage(paintWindow.write({ id: String(id), rectangle, dpiscale: scale }));
		if (!this._map._debug.debugOn) return;
		const context = canvas.getContext('2d')!;
		context.fillStyle = 'rgba(255, 0, 0, 0.5)';
		context.fillRect(rectangle[0], rectangle[1], rectangle[2], rectangle[3]);
	}

	private _onDialogPaint({ id, img, rectangle = '' }: MapEvents['windowpaint']): void {
		if (!img) return;
		const parent = this._parentOf(Number(id));
		const dialog = this._dialogs.get(Number(id));
		if (parent) this._paintDialogChild(parent, img);
		else if (dialog) this._paintDialog(dialog, img, wholeNumbers(rectangle));
	}

	private _paintDialog(dialog: PaintedDialog, img: ImageBitmap, [x = 0, y = 0]: number[]): void {
		dialog.canvas.getContext('2d')!.drawImage(img, x, y);
		// One that was under way doesn't bring back what the server has hidden.
		if (dialog.isHidden) return;
		const isNew = dialog.frame.hidden;
		dialog.frame.hidden = false;
		// What is repainted below the window in which somebody writes takes the keyboard from nobody.
		if (isNew || !this._dialogs.has(this._map.getWinId())) this._offerKeyboard(dialog.id);
	}

	/** The browser's own zoom, or another screen. */
	private _followPixelRatio(): void {
		for (const dialog of this._dialogs.values()) {
			const { canvas, width, height, child } = dialog;
			if (fitCanvas(canvas, width, height)) this._requestArea(dialog);
			if (child && child.canvas.width !== child.width * app.roundedDpiScale) this._requestArea(child);
		}
	}

	// --- Closing

	/** `notify` tells the server, which closes its window then. */
	_onDialogClose(id: number, notify: boolean): void {
		this._closeChildWindows(id);
		if (notify) this._sendCloseWindow(id);
		this._dialogs.get(id)?.frame.remove();
		this._dialogs.delete(id);
		this._currentId = undefined;
		this._returnKeyboard();
	}

	/** What was opened after a window belongs to it. */
	private _closeChildWindows(id: number): void {
		const above = this._fromTop().find((dialog) => dialog.id > id);
		if (!above) return;
		this._onDialogClose(above.id, true);
		this._closeChildWindows(id);
	}

	/** The close button, or Escape. Who doesn't answer what the engine asks before it opens a document leaves. */
	_onUserClose(id: number): void {
		const title = this._dialogs.get(id)?.title;
		this._onDialogClose(id, true);
		if (title && !this._map._docLoaded) Dispatcher.current().dispatch('closeapp');
	}

	_sendCloseWindow(id: number): void {
		app.socket.sendMessage(windowClose.write({ id: String(id) }));
	}

	onCloseCurrentPopUp(): void {
		const current = this._dialogs.get(this._currentId ?? 0);
		if (current && !current.title) this._onDialogClose(current.id, true);
	}

	private _onClosePopups(): void {
		// In a dialog somebody may have written something, and look up the rest in the document.
		for (const { id, title } of this._fromTop()) if (!title) this._onDialogClose(id, true);
	}

	private _docLoaded({ status }: MapEvents['docloaded']): void {
		if (!status) this._forgetDialogs();
	}

	/** Those of the connection that is lost. The new one may have brought a question already. */
	private _forgetLostDialogs(): void {
		const { _connection: current } = app.socket;
		this._forgetDialogs([...this._dialogs.values()].filter(({ connection }) => connection !== current));
	}

	/** The server knows nothing of them any more, so nobody is told. */
	private _forgetDialogs(dialogs = [...this._dialogs.values()]): void {
		if (!dialogs.length) return;
		for (const { id, frame } of dialogs) {
			frame.remove();
			this._dialogs.delete(id);
		}
		this._currentId = undefined;
		this._returnKeyboard();
	}
}

/** The engine names itself where people know the product. */
function withProductName(title: string): string {
	return title.replace('Orvane Zidevo', () => app.util.getProductName());
}
