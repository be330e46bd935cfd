import type { EditEngineSelection } from '../protocol/dialogs/richTexts';
import type { ExtensionManifest } from '../protocol/extensions';

/** The File view of the desktop apps over the document, with the user's files and the templates. */
export interface BackstageView {
	/** `view` is the id of a tab, such as "new". */
	show(view?: string): void;
	hide(): void;
	toggle(): void;
	isOpen(): boolean;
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

/** Answers questions beside the document. */
export interface Assistant {
	isVisible(): boolean;
	hide(): void;
	isRequestInProgress(): boolean;
	stopRequest(): void;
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

export interface AboutDialog {
	show(): void;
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

/** An extension of the editor, with its panel. */
export interface Extension {
	options: { manifest: ExtensionManifest };
	/** Of one of its own files. Nothing for any other. */
	addressOf(path: string): string | undefined;
	/** Opens or closes the panel. */
	toggle(): void;
	invokeCommand(id: string): void;
}
