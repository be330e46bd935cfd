/**
 * What phones have in the place of floating windows: one panel at the bottom, in which dialogs, questions, menus and
 * the sidebar are lists with levels; `uiManager.mobileWizard`. The title's button and the browser's Back go up. The
 * last window opened is the one to see, and those below it come back when it closes.
 */

import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { MapEvents } from '../../../map/events';
import type { WindowClosing, WindowKey } from '../../../protocol/dialogs/windows';
import { Control } from '../../Control';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import type { OpenedWindow } from '../../jsdialog/events';
import { isServerWindow } from '../../jsdialog/host/JSDialogHost';
import '../../moreWidgets';
import { isSidebar, MobileWizardWindow } from './MobileWizardWindow';
import { getMenuStructureForMobileWizard } from './menus';
import { createPanel, type Panel, showBack } from './panel';
import { arrangeSidebar } from './sidebarLayout';
import { wizardWidgets } from './widgets';

addWidgets(wizardWidgets);

const HISTORY_CONTEXT = 'mobile-wizard';

export class MobileWizard extends Control {
	/** In the order in which they were opened. */
	readonly contents: MobileWizardWindow[] = [];
	/** The sidebar that the server describes next was asked for. It describes some that nobody wants to see here. */
	showSidebar = false;
	private _panel!: Panel;
	private _lastNumber = 0;
	/** Somebody was writing in the document, and goes on when the wizard closes. */
	private _keyboardWasOpen = false;

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		this._panel = createPanel(signal);
		this._panel.back.addEventListener('click', () => this.goLevelUp());
		// Some phones have keys. None of those pressed here is for the document.
		this._panel.element.addEventListener('keydown', (event) => {
			event.stopPropagation();
			if (event.key === 'Escape' && !event.defaultPrevented) this.goLevelUp();
		});
		map.on('mobilewizard', this._onMobileWizard, this, signal);
		map.on('closemobilewizard', this._closeWizard, this, signal);
		map.on('mobilewizardback', this.goLevelUp, this, signal);
		map.on('jsdialogupdate', (event) => this._windowOf(event.data.id)?.onJSUpdate(event), signal);
		map.on('jsdialogaction', (event) => this._windowOf(event.data.id)?.onJSAction(event), signal);
		map.on('viewreplaced', this._forgetServerWindows, this, signal);
		window.addEventListener('popstate', (event) => this._onGoBack(event), { signal });
	}

	override onRemove(): void {
		for (const win of [...this.contents]) win.remove();
		this._panel.element.remove();
	}

	isOpen(): boolean {
		return this.contents.length > 0;
	}

	hasWindow(id: WindowKey): boolean {
		return this._windowOf(id) !== undefined;
	}

	// --- Windows come and go

	private _onMobileWizard(event: MapEvents['mobilewizard']): void {
		const { callback } = event;
		// Menus have no id.
		const data = { id: 'mobile-menu', jsontype: 'dialog', ...event.data } as OpenedWindow | WindowClosing;
		const open = this._windowOf(data.id);
		if (data.action !== undefined) {
			if (open) this.removeWindow(open);
			return;
		}
		if (isSidebar(data)) {
			if (!open && !this.showSidebar) return;
			arrangeSidebar(data, this._map!.getDocType());
		}
		if (open) {
			open.show(data, callback);
			this.refresh();
			return;
		}
		const win = new MobileWizardWindow(this, ++this._lastNumber).addTo(this._map!);
		win.show(data, callback);
		if (!this.isOpen()) this._begin(win);
		this.contents.push(win);
		this._panel.content.append(win.content);
		this._noteInHistory();
		this.refresh();
		this._focus(win);
	}

	private _begin(win: MobileWizardWindow): void {
		const map = this._map!;
		if (map._docLayer && !win.leavesFocus) {
			this._keyboardWasOpen ||= map.canAcceptKeyboardInput();
			map.blur();
		}
		if (window.ThisIsTheAndroidApp) window.postMobileMessage?.('MOBILEWIZARD show');
	}

	private _windowOf(id: WindowKey): MobileWizardWindow | undefined {
		return this.contents.find(({ data }) => String(data.id) === String(id));
	}

	removeWindow(win: MobileWizardWindow): void {
		const at = this.contents.indexOf(win);
		if (at < 0) return;
		const hadFocus = this._panel.element.contains(document.activeElement);
		this.contents.splice(at, 1);
		win.remove();
		if (win.isSidebar) {
			this.showSidebar = false;
			this._map!.sendVyxCommand('.vyx:SidebarHide');
		}
		this.refresh();
		const next = this.contents.at(-1);
		if (next) this._focus(next);
		else if ((hadFocus || document.activeElement === document.body) && document.hasFocus()) {
			this._map!.focus(this._keyboardWasOpen || undefined);
		}
		if (!next) this._keyboardWasOpen = false;
	}

	_closeWizard(): void {
		for (const win of [...this.contents].reverse()) win.dismiss();
	}

	/** The server has a new view for this page, which knows nothing of the windows of the one before. */
	private _forgetServerWindows(): void {
		for (const win of [...this.contents]) {
			if (isServerWindow(win) || win.isSidebar) this.removeWindow(win);
		}
	}

	/** Opens or closes the properties of what is selected. */
	toggleSidebar(): void {
		const open = this.contents.find((win) => win.isSidebar);
		if (open) open.dismiss();
		else {
			this._closeWizard();
			this.showSidebar = true;
			this._map!.sendVyxCommand('.vyx:SidebarShow');
		}
	}

	// --- The panel

	/** Shows the last window as it is now. */
	refresh(): void {
		const { element, title, tabs } = this._panel;
		const win = this.contents.at(-1);
		element.hidden = !win;
		this._markButtons();
		if (!win) return;
		for (const other of this.contents) other.content.hidden = other !== win;
		const isTop = win.levels.depth === 0;
		element.className = ['mobile-wizard', ...win.kinds, isTop ? 'at-top' : ''].join(' ').trim();
		element.ariaModal = String(win.isPopup);
		showBack(this._panel, isTop);
		title.replaceChildren(win.title);
		const shown = isTop ? win.tabs : undefined;
		title.classList.toggle('visuallyhidden', shown !== undefined);
		if (tabs.firstElementChild !== (shown ?? null)) tabs.replaceChildren(...(shown ? [shown] : []));
	}

	/** In the top bar, the button of what is open stays pressed. */
	private _markButtons(): void {
		const { uiManager } = this._map!;
		uiManager.reportToggleState(
			'mobile_wizard',
			this.contents.some(({ isSidebar }) => isSidebar),
		);
		uiManager.reportToggleState('insertion_mobile_wizard', this.hasWindow('insert'));
		uiManager.reportToggleState('comment_wizard', this.hasWindow('comment'));
	}

	private _focus(win: MobileWizardWindow): void {
		if (win.leavesFocus || !document.hasFocus()) return;
		app.layoutingService.appendLayoutingTask(() => {
			if (this.contents.at(-1) !== win) return;
			(win.focusTarget ?? this._panel.element).focus({ preventScroll: true });
		});
	}

	// --- Levels

	/** A menu that is open over the panel goes first. */
	goLevelUp(): void {
		const { jsdialog } = this._map!;
		if (jsdialog?.hasDropdownOpened()) jsdialog.closeAllDropdowns();
		else this.contents.at(-1)?.goLevelUp();
	}

	onLevelDown(): void {
		this._noteInHistory();
		this.refresh();
		this._panel.element.focus({ preventScroll: true });
	}

	/**
	 * An entry for each level that can be left. Who goes up by the title's button leaves the entry there, for the next
	 * level that is entered.
	 */
	private _noteInHistory(): void {
		const steps = this.contents.reduce((sum, { levels }) => sum + 1 + levels.depth, 0);
		const { state } = history;
		if (!isOurs(state) || state.steps < steps) history.pushState({ context: HISTORY_CONTEXT, steps }, '');
	}

	/** Each step back is a level up. What closed windows have left in the history is passed over. */
	private _onGoBack({ state }: PopStateEvent): void {
		if (this.isOpen()) {
			this.goLevelUp();
			// A menu has closed, or a question wants an answer: the next step must not leave the page.
			if (this.isOpen()) this._noteInHistory();
		} else if (isOurs(state)) history.back();
	}
}

function isOurs(state: unknown): state is { steps: number } {
	return (state as { context?: string } | null)?.context === HISTORY_CONTEXT;
}

// What `src/publish.ts` offers to extensions and the console; these come later.
Object.assign(Control, { MobileWizard, MobileWizardWindow });
Object.assign(JSDialogBuilder, { getMenuStructureForMobileWizard });
