/** What builders, the handlers of widgets and the owners of windows know of each other. */

import type { DocumentView } from '../../../map/DocumentView';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { WindowKey } from '../../../protocol/dialogs/windows';
import type { JSDialogBuilder } from './JSDialogBuilder';

/**
 * Builds a widget inside `parent`. True has the builder build the description's children there too. Widgets
 * listen with `builder.signal`, which ends when an update replaces them or their window goes.
 */
export type WidgetHandler<Data extends WidgetJSON = WidgetJSON> = (
	parent: HTMLElement,
	data: Data,
	builder: JSDialogBuilder,
	/** Takes the widget's events in place of the builder's callback. */
	callback?: JSDialogCallback,
) => boolean;

/**
 * Hears what people do with a widget: the kind of widget, what happened, whatever has the widget's id, and the
 * value. True says that it has been dealt with, "focusHandled" that the focus is where it should stay as well.
 */
export type JSDialogCallback = (
	objectType: string,
	eventType: string,
	object: { id?: string },
	data: unknown,
	/** A dropdown gives the chosen entry here. */
	builder: unknown,
) => unknown;

/** What a widget's main element offers to whoever has only its id. */
export interface WidgetElement extends HTMLElement {
	/** Shows a new description of the widget, or says no: then another widget takes its place. */
	update?(data: WidgetJSON): boolean;
	/** The server has selected an entry, or a selection of it has ended. */
	onSelect?(position: number): void;
	onUnSelect?(position: number): void;
	onSetText?(text: string): void;
	onFocus?(): void;
	onReeditCell?(row: number, col: number): void;
	/** The picture of an entry has come. */
	updateRenders?(position: number): void;
	/** A dropdown that belongs to the widget has opened or closed. */
	_onDropDown?(open: boolean): void;
	filterEntries?(text: string, immediately?: boolean): void;
	highlightEntries?(text: string): void;
	/** A text that the engine edits takes its new state without being built anew. */
	onEditEngineUpdate?(data: WidgetJSON): void;
	/** The engine's menu for the text has opened or closed. */
	onEditEngineMenu?(open: boolean): void;
	/** What the next paste there puts in, in the place of its own text. */
	editEnginePendingPasteText?: string;
}

/** What a builder's owner may offer: the phone's wizard, or a panel. */
export interface BuilderOwner {
	setTabs?(tabs: HTMLElement, builder: JSDialogBuilder): void;
	/** People have chosen a tab, by its element's id. */
	selectedTab?(id: string): void;
	/** Into an entry of the wizard that has a level of its own. */
	goLevelDown?(entry: HTMLElement): void;
	goLevelUp?(): void;
	/** Something has been chosen in a menu. */
	close?(): void;
	/** How the server last described a widget. */
	getWidgetSnapshot?(id: string): WidgetJSON | undefined;
}

export interface BuilderOptions {
	map?: DocumentView;
	mobileWizard?: BuilderOwner;
	/** Whose events they are. Without one they can't be sent. */
	windowId?: WindowKey;
	callback?: JSDialogCallback;
	/** Classes of every element that is built. */
	cssClass: string;
	/** Tells the inner elements of one widget from those of the same widget in another bar. */
	suffix?: string;
	noLabelsForVyxButtons?: boolean;
	useInLineLabelsForVyxButtons?: boolean;
	useSetTabs?: boolean;
	useScrollAnimation?: boolean;
	/** It is answered once. */
	isMessageBox?: boolean;
}

/** Pictures of entries that the engine has drawn for one list. */
export interface EntryPictures {
	/** Addresses by the id of the entry: its row or position. */
	readonly images: Map<string, string>;
	/** They never change: what is there isn't asked for again. */
	persistent: boolean;
	/** The pixel ratio for which they were drawn. */
	dpiScale: number;
	/** What each entry said when its picture was drawn. */
	texts: Map<string, string>;
}
