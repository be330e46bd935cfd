/** What the document view asks of controls that aren't there in every document: callers test for them. */

import type { JSDialogBuilder } from '../control/jsdialog/builder/JSDialogBuilder';
import type { DropdownEntry } from '../control/jsdialog/dropdown/DropdownEntry';
import type { ReferenceMark } from '../protocol/cells';
import type { EditEngineSelection } from '../protocol/dialogs/richTexts';
import type { WidgetJSON } from '../protocol/dialogs/widgets';
import type { ExtensionManifest } from '../protocol/extensions';

/** The spreadsheet's formula bar. */
export interface FormulaBar {
	/** What is typed shows there. */
	hasFocus(): boolean;
	showFormulabar(): void;
	/** Colours the references in the formula. */
	setReferenceMarks(marks: ReferenceMark[]): void;
	/** Once there is all that they need. */
	addButtons(): void;
}

/** The field beside it with the address of the selected cells, and where people go to others. */
export interface AddressInputField {
	focus(): void;
}

/** The sign that says whether the document is saved. */
export interface SaveState {
	/** The user asks for a save, right now. */
	markUserSave(): void;
	showModifiedStatus(isModified: boolean): void;
	showSavingStatus(): void;
	showSavedStatus(): void;
	showSaveFailedStatus(): void;
}

/** The File view of the desktop apps over the document, with the user's files and the templates. */
export interface BackstageView {
	/** `view` is the id of a tab, such as "new". */
	show(view?: string): void;
	hide(): void;
	toggle(): void;
	isOpen(): boolean;
}

/** While one of them is open, the keys that aren't the document's are its own. */
export interface JSDialogs {
	/** By their ids. One that is `nonModal` stays open while people work in the document. */
	readonly dialogs: ReadonlyMap<
		string,
		{ container: HTMLElement; builder: JSDialogBuilder; isSubmenu: boolean; nonModal: boolean }
	>;
	closeAll(): void;
	closeAllDropdowns(): void;
	hasDialogOpened(): boolean;
	hasDropdownOpened(): boolean;
	/** A window has the focus, or covers whatever could have it. */
	hasKeyboard(): boolean;
	/** Puts the focus where people were in the window. */
	focusWindow(id: number | string): void;
	/** Nothing else can be done until it is closed. */
	hasBlockingDialogOpened(): boolean;
	/** True when it has used the key. */
	handleKeyEvent(event: KeyboardEvent): boolean;
}

/** A text in a dialog or panel that the engine edits, also while the buttons of a bar work on it. */
export interface EditedText {
	element: HTMLElement;
	/** As the engine has it. */
	readonly selection: EditEngineSelection;
	/** Tells the engine once more who writes there, and where. */
	enterAgain(): void;
	/** Selects it again, as far as it is still there. */
	goTo(selection: EditEngineSelection): void;
	/** False when it has gone from the page. */
	focus(): boolean;
	/** At the caret. */
	insert(text: string): void;
	/** People go on elsewhere. */
	release(): void;
}

/** Shows on each button which key stands for it, while Alt is in use. */
export interface KeyTips {
	/** Has the focus while they show. */
	accessibilityInputElement: HTMLElement;
	onDocumentKeyDown(event: KeyboardEvent): void;
	onDocumentKeyUp(event: KeyboardEvent): void;
	onDocumentMouseDown(): void;
}

/** The speaker's notes below a slide. */
export interface NotesPanel {
	/** Tells again which view of the notes is open. */
	refreshState(): void;
	isVisible(): boolean;
	/** Asks the engine to open or close it. */
	setOpen(open: boolean): void;
}

/** The classic menus. Entries are known by their ids, or by the engine's command. False: there is no such entry. */
export interface Menubar {
	hideItem(id: string): boolean;
	showItem(id: string): boolean;
	hideVyxItem(command: string): boolean;
	showVyxItem(command: string): boolean;
	/** For whoever opens them elsewhere. */
	getMenuEntries(): DropdownEntry[];
	executeMenuAction(id: string): void;
	/** On phones: what can be put into the document. */
	generateInsertMenuStructure(): WidgetJSON | undefined;
	/** Builds the menus of the document's type. */
	_onDocLayerInit(): void;
	/** What it offers may have changed. */
	refresh(): void;
	remove(): void;
}

/** The toolbar under the classic menus. */
export interface TopToolbar {
	onRemove(): void;
	/** What the host wants, the menus or the rights of the user have changed. */
	refresh(): void;
	hasItem(id: string): boolean;
	getToolItems(): WidgetJSON[];
}

/** The bar under the document. Its items are known by their ids. */
export interface StatusBar {
	enableItem(id: string, enabled: boolean): void;
	showItem(id: string, shown: boolean): void;
	updateHtmlItem(id: string, value: string): void;
	/** Where the selected drawing objects are, and how large. Null when there are none. */
	showObjectGeometry(box: TwipsBox | null): void;
	/** What the selected part of a chart is called, if one is selected. */
	showChartPartText(text: string | null): void;
}

export interface TwipsBox {
	minX: number;
	minY: number;
	width: number;
	height: number;
}

/** The tabs of the sheets below a spreadsheet. */
export interface SheetTabs {
	/** The next list of sheets has a new one at its end, which is to be seen. */
	scrollToEnd: boolean;
	openContextMenuForFocusedTab(): void;
}

/** The engine's panels beside the document. */
export interface Sidebar {
	readonly wrapper: HTMLElement;
	/** What the engine describes stands in it. */
	readonly container: HTMLElement;
	readonly deckState: { activeDeckId: string };
	/** Shows a deck of the engine. */
	isVisible(): boolean;
	showSidebar(): void;
	closeSidebar(): void;
	/** The preference stays as it is. */
	closeForNow(): void;
	/** The command of the deck that is to show, or null. */
	setupTargetDeck(command: string | null): void;
	commandForDeck(deck: string): string;
}

/** Answers questions beside the document. */
export interface Assistant {
	isVisible(): boolean;
	hide(): void;
	isRequestInProgress(): boolean;
	stopRequest(): void;
}

/** Tabs of the ribbon as decks beside the slides. */
export interface SidebarFromNotebookbar {
	toggleAnimationsSidebar(): void;
	toggleTransitionsSidebar(): void;
	closePanelDeck(): void;
}

/** The column beside the document that leads through it: the headings of a text, or the list of slides. */
export interface Navigator {
	readonly navigationPanel: HTMLElement;
	isNavigationPanelVisible(): boolean;
	requestShow(): void;
	closePanel(): void;
	/** Of the button that opens it. */
	updateFloatingButtonVisibility(): void;
}

export type PaneMode = 'normal' | 'expanded';

/** Lets the lists of slides fill the place of the document. */
export interface PaneExpander {
	getMode(): PaneMode;
	toggle(): void;
	reset(): void;
	/** With the id of the panel. */
	onPanelClosing(closingPanelId: string): void;
	/** For the head of a panel. */
	createToggle(): HTMLButtonElement;
}

/** The switch between viewing, editing and reviewing. */
export interface PermissionViewMode {
	readonly viewModeContainer: HTMLElement | null;
	readonly viewModeDropdown?: HTMLElement;
	handleModeSelection(mode: 'view' | 'edit' | 'review'): void;
	/** Says at the switch how to get out of the mode. */
	showHint(text: string): void;
	updateShareButton(): void;
}

export interface AboutDialog {
	show(): void;
}

/** The document's name in the header, which shows how far a save in the background has come. */
export interface DocumentNameInput {
	showProgressBar(): void;
	setProgressBarValue(percent: number): void;
	hideProgressBar(): void;
	/** Asks the host to call the document so. */
	documentNameConfirm(name: string): void;
}

/** On phones: what bars and dialogs show elsewhere, at the bottom of the screen. */
export interface PhoneWizard {
	isOpen(): boolean;
	hasWindow(id: number | string): boolean;
	/** The properties of what is selected. */
	toggleSidebar(): void;
}

/** On phones: finds a phrase in the document, in the place of the top bar. */
export interface MobileSearchBar {
	isOpen(): boolean;
	show(): void;
	hide(): void;
	/** To the next place, or the one before. */
	step(backwards: boolean): void;
}

/** Shows newcomers where things are. */
export interface OnboardingTour {
	start(): void;
	/** The panes stand where they belong: a tour may be offered. */
	onSidebarSettled(): void;
}

/** The tooltip of the page's buttons. */
export interface Tooltip {
	/** Soon, as when the pointer comes to rest on the element. */
	beginShow(element: HTMLElement): void;
	/** At once, for so many milliseconds. */
	showFor(element: HTMLElement, text: string, time: number): void;
	beginHide(): void;
	dismiss(): void;
	/** The element has another text from now on, which shows if the old one did. */
	renew(element: HTMLElement, text: string): void;
}

/** Shows dialog windows that the server paints, and gives them the focus. */
export interface DialogHost {
	focus(winId: number): void;
}

export interface PaintedDialogs extends DialogHost {
	hasOpenedDialog(): boolean;
	/** The last one that was opened. */
	getCurrentDialogContainer(): HTMLElement | null;
	/** Reminds of the open dialogs, those that the server describes included. */
	blinkOpenDialog(): void;
}

/** Floats beside the selected text. */
export interface ContextToolbar {
	showContextToolbar(): void;
	hideContextToolbar(): void;
	/** The selected text is dragged: until the caret is told of again. */
	hideForDrag(): void;
	/** What the user did last: the toolbar has its place by the mouse, or leaves the keyboard alone. */
	setLastInputEventType(event: { input: 'mouse' | 'key'; type: string }): void;
	onVisibleAreaChanged(): void;
	refresh(): void;
}

/** An extension of the editor, with its panel. */
export interface Extension {
	options: { manifest: ExtensionManifest };
	/** Of one of its own files. Nothing for any other. */
	addressOf(path: string): string | undefined;
	/** Opens or closes the panel. */
	toggle(): void;
	invokeCommand(id: string): void;
}
