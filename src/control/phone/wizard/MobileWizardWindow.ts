/**
 * One window of the phone's wizard. It builds a description into its own part of the panel, and knows the level that
 * people are at. An update of the server, or the whole description once more, leaves them there.
 */

import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { Control } from '../../Control';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { BuilderOwner, JSDialogCallback } from '../../jsdialog/builder/widgetTypes';
import type { DialogEvents, OpenedWindow } from '../../jsdialog/events';
import { IsFocusable } from '../../jsdialog/focus/focusables';
import { isServerWindow, tellClosing } from '../../jsdialog/host/JSDialogHost';
import { isPopup } from '../../jsdialog/host/windowElements';
import { Levels } from './Levels';
import type { MobileWizard } from './MobileWizard';

/** Milliseconds that a notice stays unless it says otherwise. */
const SNACKBAR_TIMEOUT = 6000;

/** Dialogs that need the whole height, by their names. */
const fullScreenDialogs = new Set(['ChartDataDialog']);

/** Menus and lists that do, by the ids of their descriptions. */
const fullScreenPages = new Set(['menubar', 'insertshape', 'funclist']);

export class MobileWizardWindow extends Control implements BuilderOwner {
	readonly content = document.createElement('div');
	readonly levels = new Levels(this.content);
	data!: OpenedWindow;
	/** Stands in the panel's bar while people are at the top. */
	tabs?: HTMLElement;
	private _builder?: JSDialogBuilder;
	private _callback?: JSDialogCallback;
	/** Keeps fingers off the page behind a question. */
	private _overlay?: HTMLElement;
	private _timer?: number;

	constructor(
		private readonly _wizard: MobileWizard,
		number: number,
	) {
		super();
		this.content.id = `mobile-wizard-content-${number}`;
		this.content.className = 'mobile-wizard mobile-wizard-content';
	}

	override onAdd(_map: DocumentView): void {}

	override onRemove(): void {
		app.timerRegistry.clearTimeout(this._timer);
		this._builder?.end();
		this._overlay?.remove();
		this.content.remove();
	}

	// --- What it shows

	/** The same description may come again, with changes: then it is a large update. */
	show(data: OpenedWindow, callback?: JSDialogCallback): void {
		this.data = data;
		this._callback = callback ?? this._callback;
		const page = { ...data, id: String(data.id), type: 'wizardpage' } as WidgetJSON;
		if (this._builder) {
			// The new content brings its own, if any.
			app.layoutingService.appendLayoutingTask(() => {
				this.tabs = undefined;
			});
			this._update(page);
		} else {
			this._builder = this._createBuilder();
			this._builder.build(this.content, [page]);
		}
		if (window.ThisIsTheAndroidApp) window.postMobileMessage?.('hideProgressbar');
		if (this.isPopup && data.type !== 'snackbar') this._overlay ??= this._addOverlay();
		this._startTimer();
	}

	private _createBuilder(): JSDialogBuilder {
		const { id, type, responses = [] } = this.data;
		const builder = new JSDialogBuilder(
			{
				windowId: id,
				mobileWizard: this,
				map: this._map,
				cssClass: 'mobile-wizard',
				useSetTabs: true,
				isMessageBox: type === 'messagebox',
				callback: (...event) => {
					const hear = this._callback ?? builder._defaultCallbackHandler.bind(builder);
					return hear(...event);
				},
			},
			'mobile-wizard',
		);
		for (const { id, response } of responses) builder._responses.set(id, response);
		return builder;
	}

	/** What the client asks or says by itself, and small windows of the server. */
	get isPopup(): boolean {
		// The filter of a column of cells is as long as a dialog.
		const { popupParent, posx, posy } = this.data;
		const isAtPoint = popupParent === '_POPOVER_' && posx !== undefined && posy !== undefined;
		return isPopup(this.data) && !(isAtPoint && this._map?.getDocType() === 'spreadsheet');
	}

	get isSidebar(): boolean {
		return isSidebar(this.data);
	}

	/** Classes of the panel. */
	get kinds(): string[] {
		const { id, type, dialogid = '' } = this.data;
		const kinds = {
			popup: this.isPopup,
			snackbar: type === 'snackbar',
			'full-screen':
				fullScreenDialogs.has(dialogid) ||
				fullScreenPages.has(String(id)) ||
				// There is nothing yet to be seen above it.
				(!this.isPopup && !this._map?._docLoaded),
		};
		return Object.entries(kinds).flatMap(([kind, is]) => (is ? [kind] : []));
	}

	/** Of the level. */
	get title(): string | HTMLElement {
		const { customTitle, text, title } = this.data as OpenedWindow & { customTitle?: HTMLElement };
		return customTitle ?? this.levels.title ?? (text || title || '');
	}

	private _addOverlay(): HTMLElement {
		const overlay = document.createElement('div');
		overlay.className = 'mobile-wizard jsdialog-overlay dims';
		overlay.addEventListener('click', () => {
			if (this.data.cancellable) this.dismiss();
		});
		document.body.append(overlay);
		return overlay;
	}

	private _startTimer(): void {
		app.timerRegistry.clearTimeout(this._timer);
		const { type, timeout } = this.data;
		if (type !== 'snackbar') return;
		const end = () => this.close();
		this._timer = app.timerRegistry.setTimeout('mobile wizard', end, timeout ?? SNACKBAR_TIMEOUT);
	}

	/** People go on writing: a notice is only read, and the list of functions follows what is typed. */
	get leavesFocus(): boolean {
		return this.data.type === 'snackbar' || this.data.id === 'funclist';
	}

	/** Only what asks to be written in takes the focus from the panel: the on-screen keyboard comes with it. */
	get focusTarget(): HTMLElement | undefined {
		const { init_focus_id: wanted } = this.data;
		const target = wanted ? this._builder?._findElement(this.content, wanted) : undefined;
		return IsFocusable(target) ? target : undefined;
	}

	// --- Changes by the server

	onJSUpdate({ data, callback }: DialogEvents['jsdialogupdate']): void {
		if (callback) this._callback = callback;
		this._update(data.control);
	}

	private _update(control: WidgetJSON): void {
		this._builder?.updateWidget(this.content, control);
		app.layoutingService.appendLayoutingTask(() => {
			this.levels.settle();
			this._wizard.refresh();
		});
	}

	onJSAction({ data }: DialogEvents['jsdialogaction']): void {
		const { control_id: id, action_type: action } = data.data;
		// Whether a panel is open is the level's matter here, and a late word of the engine mustn't fold it.
		if (this.isSidebar && /^(contents|titlebar)/.test(id)) {
			app.console.log(`Ignored action: ${action} for control: ${id}`);
			return;
		}
		this._builder?.executeAction(this.content, data.data);
	}

	// --- Levels, asked for by the widgets

	goLevelDown(entry: HTMLElement): void {
		this.levels.enter(entry);
		this._wizard.onLevelDown();
	}

	/** At the top it closes the window. */
	goLevelUp(): void {
		if (this.levels.depth) {
			this.levels.leave();
			this._wizard.refresh();
		} else if (this.data.type !== 'modalpopup' || this.data.cancellable) this.dismiss();
	}

	setTabs(tabs: HTMLElement): void {
		this.tabs = tabs;
		this._wizard.refresh();
	}

	// --- Closing

	close(): void {
		this._wizard.removeWindow(this);
	}

	/** The user closes it. Whoever has opened it hears of that first, and may close it in its own way. */
	dismiss(): void {
		const { data, _builder: builder } = this;
		if (builder && !this.isSidebar && (this._callback || isServerWindow({ data }))) {
			tellClosing({ data, builder }, builder.callback);
		}
		this.close();
	}
}

export function isSidebar({ children }: Pick<WidgetJSON, 'children'>): boolean {
	return Array.isArray(children) && children.some(({ type }) => type === 'deck');
}
