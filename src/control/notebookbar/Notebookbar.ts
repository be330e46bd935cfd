/**
 * The bar above the document, with what people use most. The client describes it, and the server may change what
 * stands in it. It is loaded behind the first picture: nobody waits for it to read or to write.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import type { DocumentType } from '../../protocol/session';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import '../jsdialog/moreWidgets';
import { homeItems } from './homeItems';
import './notebookbar.css';

export class Notebookbar extends JSDialogComponent {
	constructor(map: DocumentView, docType: DocumentType) {
		super(map, 'Notebookbar', 'notebookbar');
		this.createBuilder();
		this.setupContainer();
		this.registerMessageHandlers();
		map.signal.addEventListener('abort', () => this.unregisterMessageHandlers());
		this.markContainerContentOwner();
		this.show([{ id: 'Home-container', type: 'overflowmanager', children: homeItems(docType) }]);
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
				callback,
			},
			'notebookbar',
		);
	}

	override setupContainer(): void {
		this.container = document.getElementById('notebookbar')!;
		this.container.addEventListener('keydown', (event) => this._onKeyDown(event));
	}

	show(children: WidgetJSON[]): void {
		this.model.fullUpdate({ type: 'notebookbar', children });
		this.container.replaceChildren();
		this.builder.build(this.container, children);
	}

	/** The arrow keys lead from button to button, and Escape back to the document. */
	private _onKeyDown(event: KeyboardEvent): void {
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
		return this.builder._defaultCallbackHandler(type, event, object, data, builder);
	}
}
