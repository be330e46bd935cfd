/**
 * The ribbon on the screen: a row of tabs in the header, and under it the page of the selected one. A page is built
 * when its tab is first opened; until then updates and wishes reach its description.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { WindowId } from '../../protocol/dialogs/windows';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { BuilderOwner, JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import type { TabControlJSON } from '../jsdialog/layout/tabControl';
import type { Notebookbar } from './Notebookbar';
import { ownWidgets } from './ownWidgets';
import './notebookbar.css';

export class NotebookbarBase extends JSDialogComponent implements BuilderOwner {
	constructor(
		map: DocumentView,
		readonly impl: Notebookbar,
	) {
		super(map, 'Notebookbar', 'notebookbar', impl.model);
		this.setupContainer();
		map.signal.addEventListener('abort', () => this.onRemove());
	}

	onAdd(): void {
		this.impl.onAdd();
		this.createBuilder();
		this._build();
		this.registerMessageHandlers();
		this.markContainerContentOwner();
		MessageRouter.flushPending('notebookbar');
	}

	onRemove(): void {
		this.unregisterMessageHandlers();
		this.builder.end();
		this._tabRow.replaceChildren();
		this.container.replaceChildren();
	}

	override createBuilder(): void {
		const callback: JSDialogCallback = (...event) => this._onWidgetEvent(...event);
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
	}

	override setupContainer(): void {
		this.container = document.getElementById('notebookbar')!;
		this.container.addEventListener('keydown', (event) => this._onKeyDown(event));
	}

	private get _tabRow(): HTMLElement {
		return document.getElementById('notebookbar-tabs')!;
	}

	private _build(): void {
		const tabs = this.impl.getTabs().map((tab) => ({ ...tab, name: pageIdOf(tab.name) }));
		const control = this.model.getWidget('ContextContainer') as TabControlJSON;
		this.builder.build(this.container, [{ ...control, tabs, tabControlDepth: 1, children: [] }]);
		this.selectedTab(String(control.selected));
	}

	// --- As the owner of the tabs

	setTabs(row: HTMLElement): void {
		this._tabRow.replaceChildren(row);
	}

	selectedTab(id: string): void {
		const name = id.split('-', 1)[0];
		const page = document.getElementById(pageIdOf(name));
		const content = this.model.getWidget(`${name}-container`);
		if (page && content && !page.hasChildNodes()) this.builder.build(page, [content]);
	}

	/** The arrow keys lead from button to button, and Escape back to the document. */
	private _onKeyDown(event: KeyboardEvent): void {
		// Menus that stand in the bar have keys of their own.
		if ((event.target as Element).closest('.jsdialog-window')) return;
		if (event.key === 'Escape') {
			event.preventDefault();
			this.map.focus();
		}
		if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
		const next = FindNextElementInContainer(this.container, event.target as HTMLElement, event.key);
		if (!next) return;
		event.preventDefault();
		next.focus();
	}

	/** Buttons run their commands; what else happens is the engine's to know. */
	private _onWidgetEvent(...[type, event, object, data, builder]: Parameters<JSDialogCallback>): boolean {
		if (type === 'toolbutton' && event === 'click') {
			app.dispatcher.dispatch(String(data));
			return true;
		}
		const ownWidget = ownWidgets.get(object.id ?? '');
		ownWidget?.(event, data);
		return Boolean(ownWidget) || this.builder._defaultCallbackHandler(type, event, object, data, builder);
	}
}

function pageIdOf(tabName: string): string {
	return `${tabName}-tab-page`;
}
