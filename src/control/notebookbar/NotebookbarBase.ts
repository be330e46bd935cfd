/**
 * The ribbon on the screen: a row of tabs in the header, and under it the page of the selected one. A page is built
 * when its tab is first opened; until then updates and wishes reach its description alone.
 */

import type { DocumentEvents } from '../../app/DocEvents';
import { app } from '../../core/app';
import { isTextField } from '../../dom/textFields';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { WidgetAction, WidgetJSON } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import { ownWidgets } from '../gallery/ownWidgets';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { BuilderOwner, JSDialogCallback, WidgetElement } from '../jsdialog/builder/widgetTypes';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import { CloseDropdown, GetDropdownsOf } from '../jsdialog/dropdown/openDropdowns';
import type { DialogEvents } from '../jsdialog/events';
import { GetFocusableElements } from '../jsdialog/focus/focusables';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import { part } from '../jsdialog/layout/frames';
import { isOffered } from '../jsdialog/layout/tabControl';
import { cleanOpts, tellHost } from '../toolButtons/hostTools';
import { shouldIgnoreContextChange } from './contextTabs';
import type { Notebookbar } from './Notebookbar';
import type { RibbonModel } from './RibbonModel';
import { HOME_TAB_ID, type TabHeader } from './ribbonTab';
import { ScrollArrows } from './ScrollArrows';
import { describeOptions, describeShortcuts } from './tools';
import './notebookbar.css';

/** Milliseconds in which nobody has seen yet that the ribbon has gone to another tab by itself. */
const UNNOTICED = 1000;

export class NotebookbarBase extends JSDialogComponent implements BuilderOwner {
	declare readonly model: RibbonModel;
	private _isShown = false;
	private _hearsEngine = true;
	private _headers: TabHeader[] = [];
	/** Where people are when nothing is selected that has a tab of its own. */
	private _chosenTab = HOME_TAB_ID;
	/** When it last went to a tab that nobody had chosen. */
	private _movedAt = Number.NEGATIVE_INFINITY;

	constructor(
		map: DocumentView,
		readonly impl: Notebookbar,
	) {
		super(map, 'Notebookbar', 'notebookbar', impl.model);
		this.setupContainer();
		app.events.on('contextchange', ({ detail }) => this._followContext(detail), map.signal);
		map.on('notebookbar', ({ data }) => this._onWholeRibbon(data), map.signal);
		map.signal.addEventListener('abort', () => {
			this.onRemove();
			this.unregisterMessageHandlers();
		});
	}

	// --- On the screen, and off it

	onAdd(): void {
		this.impl.onAdd();
		this.impl.onNewLayout = () => this._rebuild();
		this._build();
		this.listen();
	}

	/** What the engine says while the ribbon is away is for its description, which the sidebar may show too. */
	listen(): void {
		this.impl.onAdd();
		this.registerMessageHandlers();
		MessageRouter.flushPending('notebookbar');
	}

	onRemove(): void {
		if (!this._isShown) return;
		this._isShown = false;
		this.builder.end();
		this._tabRow.replaceChildren();
		this.container.replaceChildren();
	}

	override createBuilder(): void {
		const callback: JSDialogCallback = (...event) => this._onWidgetEvent(...event);
		const drawn = this.builder?.rendersCache ?? [];
		this.builder = new JSDialogBuilder(
			{
				map: this.map,
				windowId: WindowId.Notebookbar,
				mobileWizard: this,
				cssClass: 'notebookbar',
				suffix: 'notebookbar',
				useSetTabs: true,
				callback,
			},
			'notebookbar',
		);
		// The pictures of a gallery needn't be drawn again.
		for (const [id, pictures] of drawn) this.builder.rendersCache.set(id, pictures);
		this.impl.builder = this.builder;
	}

	override setupContainer(): void {
		this.container = document.getElementById('notebookbar')!;
		const { signal } = this.map;
		this.container.addEventListener('keydown', (event) => this._onKeyDown(event), { signal });
		// Ahead of the tab's own listener.
		this._tabRow.addEventListener('click', (event) => this._onTabClick(event), { signal, capture: true });
	}

	private get _tabRow(): HTMLElement {
		return document.getElementById('notebookbar-tabs')!;
	}

	private _build(): void {
		this._isShown = true;
		this.createBuilder();
		this._headers = this.getTabs();
		const { selectedTab } = this.model;
		const tabs = {
			id: 'ContextContainer',
			type: 'tabcontrol',
			noCoreEvents: true,
			tabControlDepth: 1,
			selected: selectedTab,
			tabs: this._headers.map((tab) => ({ ...tab, name: pageIdOf(tab.name) })),
		};
		this.builder.build(this._tabRow, [describeShortcuts()]);
		this.builder.build(this.container, [tabs, describeOptions()]);
		this._openPage(selectedTab);
		this.refreshContextTabsVisibility();
	}

	/** People who were in the ribbon are at the same control afterwards. */
	private _rebuild(): void {
		if (!this._isShown) return;
		const { activeElement } = document;
		const hadFocus = [this.container, this._tabRow].some((place) => place.contains(activeElement));
		this.onRemove();
		this._build();
		if (!hadFocus) return;
		const control = document.getElementById(activeElement!.id);
		if (control) control.focus();
		else this.map.focus();
	}

	/** For the ribbon of an object in the document: what the engine says is for that of the document. */
	ignoreCoreUpdates(): void {
		this._hearsEngine = false;
	}

	// --- What it consists of

	getTabs(): TabHeader[] {
		return this.impl.getTabs();
	}

	getFullJSON(): WidgetJSON {
		return this.impl.getFullJSON();
	}

	/** What stands in the page of the selected tab. */
	getOpenPage(): WidgetJSON[] {
		return this.model.getWidget(`${nameOf(this.model.selectedTab)}-container`)?.children ?? [];
	}

	/** The buttons that don't belong to a tab. */
	getDefaultToolItems(): WidgetJSON[] {
		return [describeShortcuts(), describeOptions()].flatMap(({ children = [] }) => children);
	}

	// --- Tabs

	/** As the owner of the tab control. */
	setTabs(row: HTMLElement): void {
		const { signal } = this.builder;
		this.builder._preventDocumentLosingFocusOnClick(row);
		part('div', 'notebookbar-tabs-container', this._tabRow).append(row);
		const arrows = new ScrollArrows(row, signal);
		const sizes = new ResizeObserver(() => arrows.show());
		for (const element of [row, ...row.children]) sizes.observe(element);
		signal.addEventListener('abort', () => sizes.disconnect());
	}

	/** People have chosen it. */
	selectedTab(id: string): void {
		const { backstageView, uiManager } = this.map;
		if (id === 'File-tab-label' && backstageView && window.detect(window.features.backstage)) {
			this._select(this.model.selectedTab);
			backstageView.show();
			return;
		}
		const tab = this._headers.find((header) => header.id === id);
		if (tab && !isForSelection(tab)) this._chosenTab = id;
		this._openPage(id);
		if (uiManager.isNotebookbarCollapsed()) uiManager.extendNotebookbar();
	}

	/** A click on the tab that is open already folds its page away. Key tips and Enter click too, and mean to go there. */
	private _onTabClick(event: MouseEvent): void {
		const { uiManager } = this.map;
		if (!this._isShown) return;
		const isOpen =
			(event.target as Element).closest('.ui-tab.selected') && !uiManager.isNotebookbarCollapsed();
		if (!isOpen || !event.detail) return;
		// The tab opened just now, under the pointer: the click was meant to open it.
		if (event.timeStamp - this._movedAt < UNNOTICED) return;
		event.stopPropagation();
		uiManager.collapseNotebookbar();
	}

	selectTab(name: string): void {
		const tab = this.getTabs().find((header) => header.name === name);
		if (tab && this._isShown) this._select(tab.id);
		else if (tab) this.model.selectedTab = tab.id;
	}

	private _select(id: string): void {
		const tabs: WidgetElement | null = this.container.querySelector('#ContextContainer');
		tabs?.onSelect?.(this._headers.findIndex((tab) => tab.id === id));
		this._openPage(id);
		document.getElementById(id)?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
	}

	private _openPage(id: string): void {
		const [left, page] = [pageOf(this.model.selectedTab), pageOf(id)];
		this.model.selectedTab = id;
		const content = this.model.getWidget(`${nameOf(id)}-container`);
		if (page && content && !page.hasChildNodes()) this.builder.build(page, [content]);
		if (left === page) return;
		// Nobody can go on in a page that has gone.
		for (const dropdown of GetDropdownsOf(left)) CloseDropdown(dropdown);
		if (left?.contains(document.activeElement)) this.map.focus();
	}

	/** Offers the tabs that go with what is selected, and that the host page lets people have. */
	refreshContextTabsVisibility(): void {
		if (!this._isShown) return;
		for (const tab of this._headers) {
			document.getElementById(tab.id)!.classList.toggle('hidden', !this._isOffered(tab));
		}
		const offered = this._headers.filter((tab) => this._isOffered(tab));
		const find = (id: string) => offered.find((tab) => tab.id === id);
		if (find(this.model.selectedTab)) return;
		const next = offered.find(isForSelection) ?? find(this._chosenTab) ?? find(HOME_TAB_ID) ?? offered[0];
		if (next) this._goBySelection(next);
	}

	/** What is selected has another tab. */
	private _goBySelection({ id }: TabHeader): void {
		if (id !== this.model.selectedTab) this._movedAt = performance.now();
		this._select(id);
	}

	private _isOffered({ name, context }: TabHeader): boolean {
		const { context: current, contexts = [current] } = this.map.context;
		return this.map.uiManager.isTabVisible(name) && contexts.some((one) => isOffered(context, one));
	}

	private _followContext(change: DocumentEvents['contextchange']): void {
		if (!this._isShown) return;
		const isHidden = ({ id }: TabHeader) => document.getElementById(id)!.classList.contains('hidden');
		const away = this._headers.filter(isHidden);
		const focused = document.activeElement;
		const hadFocus = [this.container, this._tabRow].some((place) => place.contains(focused));
		this.refreshContextTabsVisibility();
		// Somebody else may have deleted what the tab was for.
		if (hadFocus && !focused!.checkVisibility()) document.getElementById(this.model.selectedTab)?.focus();
		if (shouldIgnoreContextChange(change, nameOf(this.model.selectedTab))) return;
		const arrived = away.filter((tab) => !isHidden(tab));
		// In a table that is "Table", behind the tab for its look.
		const next = arrived.findLast(({ context }) => context === arrived[0].context);
		// Whoever has opened a menu of this page is about to choose something there.
		if (next && !GetDropdownsOf(pageOf(this.model.selectedTab)).length) this._goBySelection(next);
	}

	// --- What the engine says

	override onJSUpdate({ data }: Pick<DialogEvents['jsdialogupdate'], 'data'>): boolean {
		if (!this._isForRibbon(data)) return false;
		const { control } = data;
		if (!this.impl.onCoreWidgetUpdate(control)) this._update(control);
		return true;
	}

	/** What the host has taken out stays away. */
	private _update(described: WidgetJSON): void {
		const [control] = cleanOpts([described]);
		if (!control) return;
		this.model.widgetUpdate(control);
		if (this._isBuilt(control.id)) this.builder.updateWidget(this.container, control);
	}

	/** How its widgets are laid out, and by which letters they are reached, is the client's to say. */
	private _onWholeRibbon(description: MapEvents['notebookbar']['data']): void {
		if (!this._isForRibbon(description) || description.action) return;
		const take = (widget: WidgetJSON) => {
			const own = this.model.getWidget(widget.id ?? '');
			if (this.impl.onCoreWidgetUpdate(widget)) return;
			if (own && !own.children) this._update({ ...own, ...widget });
			else widget.children?.forEach(take);
		};
		description.children?.forEach(take);
	}

	override onJSAction({ data }: DialogEvents['jsdialogaction']): boolean {
		if (!this._isForRibbon(data)) return false;
		const { control_id: id, action_type: type } = data.data;
		if (type === 'show' && !this.map.uiManager.isButtonVisible(id)) return true;
		this._order(data.data);
		// The group around a gallery comes and goes with it.
		if ((type === 'show' || type === 'hide') && this.model.getWidget(`${id}-group`)) {
			this._order({ control_id: `${id}-group`, action_type: type });
		}
		return true;
	}

	private _isForRibbon({ jsontype }: { jsontype: string }): boolean {
		return jsontype === this.allowedJsonType && this._hearsEngine;
	}

	private _order(order: WidgetAction): void {
		this.model.widgetAction({ data: order });
		// The builder keeps pictures for when their page opens, which may show older ones otherwise.
		const isKept = order.action_type === 'entrypicture' && this.builder;
		if (isKept || this._isBuilt(order.control_id)) this.builder.executeAction(this.container, order);
	}

	/** Those in a page that nobody has opened are only described. What isn't in any is let through, to be logged. */
	private _isBuilt(id?: string): boolean {
		const tab = this.model.tabOf(id);
		return this._isShown && (!tab || pageOf(tab)!.hasChildNodes());
	}

	// --- What the host page and others want

	showItem(id: string): boolean {
		return this._orderItem(id, 'show');
	}
	hideItem(id: string): boolean {
		return this._orderItem(id, 'hide');
	}

	private _orderItem(id: string, order: 'show' | 'hide'): boolean {
		// The ribbon may never have been shown.
		this.impl.onAdd();
		const isKnown = this.model.tabOf(id) !== undefined;
		if (isKnown) this._order({ control_id: id, action_type: order });
		return isKnown || this.getDefaultToolItems().some((item) => item.id === id);
	}

	/** Built anew: an order would last only until the next state of its command. */
	enableItem(id: string, enabled: boolean): void {
		const widget = this.model.getWidget(id);
		if (widget) this._update({ ...widget, enabled });
	}

	showNotebookbarCommand(command: string, show: boolean): boolean {
		this.impl.onAdd();
		// What was hidden from the start isn't there.
		if (show) this.impl.refreshIfChanged();
		const ids = this.model.idsOf(command);
		for (const id of ids) this._orderItem(id, show ? 'show' : 'hide');
		return ids.length > 0;
	}

	/** The host's buttons are in it. */
	reloadShortcutsBar(): void {
		if (this._isShown) this.builder.updateWidget(this._tabRow, describeShortcuts());
	}

	// --- Keys and presses

	/**
	 * The arrow keys lead from button to button, up to the tabs. Escape leads back to the document, and so does Enter in a
	 * field for numbers, as it does in the font boxes.
	 */
	private _onKeyDown(event: KeyboardEvent): void {
		const { key, altKey } = event;
		const target = event.target as HTMLElement;
		// Menus that stand in the bar have keys of their own, and galleries lead through their entries first.
		if (!this._isShown || target.closest('.jsdialog-window') || document.activeElement !== target) return;
		const isNumberGiven = key === 'Enter' && target.matches('.spinfieldcontainer input');
		if (key === 'Escape' || isNumberGiven) {
			event.preventDefault();
			this.map.focus();
		}
		if (!key.startsWith('Arrow') || altKey || isTextField(target) || target.matches('select')) return;
		const next = FindNextElementInContainer(this.container, target, key) ?? this._findInOrder(target, key);
		if (!next) return;
		event.preventDefault();
		if (next.tagName === 'NAV') document.getElementById(this.model.selectedTab)?.focus();
		else next.focus();
	}

	/** Where nothing stands at the same height on that side. */
	private _findInOrder(from: HTMLElement, key: string): HTMLElement | undefined {
		const step = { ArrowRight: 1, ArrowLeft: -1 }[key];
		const stops = GetFocusableElements(this.container).filter(({ tabIndex }) => tabIndex >= 0);
		return step ? stops[stops.indexOf(from) + step] : undefined;
	}

	/** Buttons run their commands; what else happens is the engine's to know. */
	private _onWidgetEvent(...[type, event, object, data, builder]: Parameters<JSDialogCallback>): boolean {
		if (type === 'toolbutton' && event === 'click') {
			const command = String(data);
			if (!tellHost(command)) app.dispatcher.dispatch(command);
			return true;
		}
		const ownWidget = ownWidgets.get(object.id ?? '');
		ownWidget?.(event, data);
		return Boolean(ownWidget) || this.builder._defaultCallbackHandler(type, event, object, data, builder);
	}
}

/** Whether the tab comes and goes with what is selected. */
function isForSelection({ context = 'default' }: TabHeader): boolean {
	return !context.includes('default');
}

/** Tabs have ids such as "Home-tab-label". */
function nameOf(tabId: string): string {
	return tabId.split('-', 1)[0];
}

function pageIdOf(tabName: string): string {
	return `${tabName}-tab-page`;
}

function pageOf(tabId: string): HTMLElement | null {
	return document.getElementById(pageIdOf(nameOf(tabId)));
}
