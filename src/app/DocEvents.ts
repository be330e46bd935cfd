/**
 * The bus of what concerns the document area as a whole: `app.events`. Its events are custom events of the
 * page element that holds the document; what the server sends goes over the document view's own bus.
 */

import type { Permission } from '../core/app';
import { console } from '../core/console';

/** Every event with its payload, which listeners read from `event.detail`, and who fires it. */
export interface DocumentEvents {
	/** The view's permission has changed. Fired by the document view. */
	updatepermission: { perm: Permission };
	/** The document area has another size. Fired by the bus itself, and by hand without entries. */
	resize: ResizeObserverEntry[] | undefined;
	/** The text caret shows or hides. Fired by the document layer and the graphic selection. */
	TextCursorVisibility: { visible: boolean };
	/** Other objects are selected. Fired by the graphic selection. */
	graphicselectionchanged: { objectIds: number[] };
	/** Another part of the document is in sight. Fired by the view layout. */
	viewmoved: undefined;
	/** The user has scrolled there. Fired by the view layout. */
	userscrolled: undefined;
	/** The pointer moves over the document, here in twips. Fired by the mouse control. */
	pointeronthepage: { x: number; y: number };
	/** Slides follow others than before, or what they follow has changed. Fired by the links of slides. */
	'slidelink:changed': undefined;
	/** An insert of slides from another presentation: how far it is, and what is picked for it. Fired by its session. */
	'slideimport:statechange': undefined;
	'slideimport:error': undefined;
	'slideimport:selection': undefined;
	'slideimport:exportwanted': undefined;
	'slideimport:inserted': { count: number };
	/** Slides of the source in use were dropped behind a slide, or at the front (-1). Fired by the list of slides. */
	'slideimport:dropinsert': { pos: number; slides: readonly number[] };
	/** The caret or selection stands in another kind of content. Fired by the document layer. */
	contextchange: {
		appId: string;
		/** The selection's own context, the first of `contexts`; those of the structures around it follow. */
		context: string;
		contexts: string[];
		oldAppId: string;
		oldContext: string;
		oldContexts: string[];
	};
}

export type DocumentEventName = keyof DocumentEvents;

export type DocumentEventListener<Name extends DocumentEventName> = (
	event: CustomEvent<DocumentEvents[Name]>,
) => void;

type FireArguments<Detail> = undefined extends Detail ? [detail?: Detail] : [detail: Detail];

export class DocEvents {
	static readonly documentContainerId = 'document-container';

	readonly container: HTMLElement | null;

	constructor() {
		this.container = document.getElementById(DocEvents.documentContainerId);
		if (!this.container) {
			console.error('DocEvents initation failed.');
			return;
		}
		new ResizeObserver((entries) => this.fire('resize', entries)).observe(this.container);
	}

	/** Runs every listener before it returns. */
	fire<Name extends DocumentEventName>(name: Name, ...[detail]: FireArguments<DocumentEvents[Name]>): void {
		this.container?.dispatchEvent(new CustomEvent(name, { detail }));
	}

	/** Until the signal ends it. The same function registered twice for a name is called once. */
	on<Name extends DocumentEventName>(
		name: Name,
		listener: DocumentEventListener<Name>,
		signal?: AbortSignal,
	): void {
		this.container?.addEventListener(name, listener as EventListener, { signal });
	}

	off<Name extends DocumentEventName>(name: Name, listener: DocumentEventListener<Name>): void {
		this.container?.removeEventListener(name, listener as EventListener);
	}
}
