/** What the document view asks of controls that aren't there in every document: callers test for them. */

/** The spreadsheet's formula bar. */
export interface FormulaBar {
	hasFocus(): boolean;
	isInEditMode(): boolean;
	show(): void;
}

/** The sign that says whether the document is saved. */
export interface SaveState {
	showSavingStatus(): void;
	showSavedStatus(): void;
	showSaveFailedStatus(): void;
}

/** The start screen over the document, with the user's files and the templates. */
export interface BackstageView {
	show(view?: string): void;
}

/** Shows dialog windows that the server paints, and gives them the focus. */
export interface DialogHost {
	focus(winId: number): void;
}
