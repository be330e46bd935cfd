/**
 * Base of the bars and panels that are described as windows are, but have a fixed place on the page: the sidebar, the
 * notes of slides. Several may take turns in one place, so a message only counts for whose content is shown there.
 */

import type { DocumentView } from '../../../map/DocumentView';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import type { DialogEvents } from '../events';
import { JSDialogModelState } from './JSDialogModelState';

/** Whose content a container shows. */
const owners = new WeakMap<HTMLElement, JSDialogComponent>();

export abstract class JSDialogComponent {
	builder!: JSDialogBuilder;
	container!: HTMLElement;
	private _listening = new AbortController();

	/** Subclasses make their builder and their container when they are added to the page. */
	constructor(
		readonly map: DocumentView,
		readonly name: string,
		public allowedJsonType: string,
		readonly model = new JSDialogModelState(name),
	) {}

	abstract createBuilder(): void;
	abstract setupContainer(parent?: HTMLElement): void;

	registerMessageHandlers(): void {
		this.unregisterMessageHandlers();
		this._listening = new AbortController();
		const { signal } = this._listening;
		this.map.on('jsdialogupdate', (event) => void this.onJSUpdate(event), signal);
		this.map.on('jsdialogaction', (event) => void this.onJSAction(event), signal);
	}

	unregisterMessageHandlers(): void {
		this._listening.abort();
	}

	/** False when the message is for somebody else. */
	onJSUpdate({ data }: Pick<DialogEvents['jsdialogupdate'], 'data'>): boolean {
		if (!this._isFor(data)) return false;
		this.model.applyUpdate(data);
		this.builder.updateWidget(this.container, data.control);
		return true;
	}

	onJSAction({ data }: DialogEvents['jsdialogaction']): boolean {
		if (!this._isFor(data)) return false;
		this.model.widgetAction(data);
		this.builder.executeAction(this.container, data.data);
		return true;
	}

	/** The container shows this component's content from now on. */
	markContainerContentOwner(): void {
		owners.set(this.container, this);
	}

	getWidgetSnapshot(id: string): WidgetJSON | undefined {
		return this.model.getWidget(id);
	}

	private _isFor({ jsontype }: { jsontype: string }): boolean {
		return jsontype === this.allowedJsonType && owners.get(this.container) === this;
	}
}
