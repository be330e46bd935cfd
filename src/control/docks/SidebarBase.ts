/**
 * Base of the panes beside the document, which the engine fills. Several components may take turns in one dock:
 * "dockcontent" tells whose content shows there, and only that one hears what the engine says of its widgets.
 */

import { app } from '../../core/app';
import { DomUtil } from '../../dom/DomUtil';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { WindowKey } from '../../protocol/dialogs/windows';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { keepTyping } from '../jsdialog/builder/typedText';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import type { DialogEvents } from '../jsdialog/events';
import { GetTabStops } from '../jsdialog/focus/focusables';
import { makeRoomFor } from './takeTurns';
import './docks.css';

/** The word that names the elements of a pane, and its messages. */
type SidebarType = 'sidebar' | 'navigator' | 'quickfind' | 'notebookbar' | 'cleanup';

/** Names that recur in each panel. Whole panels come and go with a new description. */
const frames = /^(contents|titlebar|expander|addonimage)/;

export abstract class SidebarBase extends JSDialogComponent {
	readonly wrapper: HTMLElement;

	constructor(
		map: DocumentView,
		readonly type: SidebarType,
		private windowId: WindowKey,
		/** Whose place it has. */
		private readonly dock: SidebarType = type,
	) {
		super(map, type, type);
		this.wrapper = document.getElementById(`${dock}-dock-wrapper`)!;
		this.createBuilder();
		this.setupContainer();
		this.registerMessageHandlers();
		map.signal.addEventListener('abort', () => this.unregisterMessageHandlers());
	}

	override createBuilder(): void {
		this.builder = new JSDialogBuilder({
			map: this.map,
			windowId: this.windowId,
			cssClass: 'jsdialog sidebar',
			suffix: this.type,
			callback: (...event) => this.callback(...event),
		});
	}

	override setupContainer(): void {
		const { dock } = this;
		const known = document.getElementById(`${dock}-container`);
		const panel = document.getElementById(`${dock}-panel`)!;
		this.container = known ?? DomUtil.create('div', 'dock-content', panel);
		this.container.id = `${dock}-container`;
	}

	/** Who has chosen with the mouse writes on in the document. With the keyboard people may go on choosing. */
	protected callback(...[type, event, object, data, builder]: Parameters<JSDialogCallback>): unknown {
		const isChoice = event === 'selected' || event === 'activate';
		const isUsed = this.builder._defaultCallbackHandler(type, event, object, data, builder);
		if (isChoice && !document.activeElement?.matches(':focus-visible')) this.map.focus();
		return isUsed;
	}

	/** What the engine has described takes the place of what is there. Who works in the pane goes on at the same widget. */
	protected buildContent(id: WindowKey, children: WidgetJSON[]): void {
		const { activeElement } = document;
		const focused = this.container.contains(activeElement) ? activeElement!.id : undefined;
		const goOnTyping = focused !== undefined && keepTyping(activeElement!);
		this.builder.end();
		this.windowId = id;
		this.createBuilder();
		this.model.fullUpdate({ type: 'container', children });
		this.container.replaceChildren();
		this.markContainerContentOwner();
		this.builder.build(this.container, children);
		if (!goOnTyping) return;
		const widget = this.builder._findElement(this.container, focused!);
		(widget ?? GetTabStops(this.wrapper)[0] ?? this.map).focus();
		if (widget) goOnTyping(widget);
	}

	/** For panels that the client makes itself. */
	protected placeContent(element: HTMLElement, heading: string): void {
		this.builder.end();
		this.createBuilder();
		this.model.fullUpdate({ type: 'container' });
		this.container.replaceChildren(element);
		this.markContainerContentOwner();
		document.getElementById(`${this.wrapper.id}-heading`)!.textContent = heading;
	}

	// --- Showing and hiding

	/** It shows what the engine has described. */
	isVisible(): boolean {
		const { classList } = this.wrapper;
		return classList.contains('visible') && classList.contains('coreBased');
	}

	showSidebar(): void {
		this.showSidebarImpl(true);
	}

	closeSidebar(): void {
		this.showSidebarImpl(false);
	}

	/** Without `isWish` the preference stays, and the pane comes back with the next document. */
	protected showSidebarImpl(show: boolean, isWish = true): void {
		const { wrapper, map, type } = this;
		const hadFocus = wrapper.contains(document.activeElement);
		if (show !== wrapper.classList.contains('visible')) map._docLayer.recalculateZoomOnResize();
		wrapper.classList.toggle('visible', show);
		wrapper.classList.toggle('coreBased', show && type === this.dock);
		if (show) makeRoomFor(wrapper);
		if (!show && hadFocus) map.focus();
		const preference = `Show${type[0].toUpperCase()}${type.slice(1)}`;
		if (isWish) map.uiManager.setDocTypePref(preference, show, type === 'sidebar');
		map.fire('dockcontent', { wrapper, jsontype: show ? this.allowedJsonType : null });
	}

	// --- What the engine says of single widgets

	override onJSUpdate(event: Pick<DialogEvents['jsdialogupdate'], 'data'>): boolean {
		const { id } = event.data.control;
		if (id !== 'addonimage') return super.onJSUpdate(event);
		app.console.debug(`Ignored update for control: ${id}`);
		return false;
	}

	override onJSAction(event: DialogEvents['jsdialogaction']): boolean {
		const { action_type: type, control_id: id } = event.data.data;
		if (!frames.test(id)) return super.onJSAction(event);
		app.console.debug(`Ignored action: ${type} for control: ${id}`);
		return false;
	}
}
