/**
 * Looks for what keeps people out of dialogs, the sidebar or the ribbon, who listen to them or use the keyboard;
 * `app.a11yValidator`. It prints each fault to the browser's console, and then their number.
 */

import { app } from '../../core/app';
import * as containerChecks from './containerChecks';
import { isHtml } from './lookups';
import * as ribbonChecks from './ribbonChecks';
import { WidgetChecks } from './WidgetChecks';

/**
 * Runs the checks over whole areas. Each area's method adds up the faults of single widgets, from
 * `validateContainer`, and those of checks that look at the area as a whole, then prints one
 * summary. Reports are printed as they are found, so they come ahead of it.
 */
export class A11yValidator extends WidgetChecks {
	/**
	 * These fields are set only after the base constructor has returned, so `setupChecks()`, which
	 * runs inside it, can't use them.
	 */
	readonly checkInitialFocusNotCloseButton = containerChecks.checkInitialFocusNotCloseButton;
	readonly checkSpinButtonsHaveVisibleLabel = containerChecks.checkSpinButtonsHaveVisibleLabel;
	readonly checkVisibleLabelsForFormControls = containerChecks.checkVisibleLabelsForFormControls;
	readonly checkDuplicateButtonLabels = containerChecks.checkDuplicateButtonLabels;
	readonly checkTabContainerConsistency = ribbonChecks.checkTabContainerConsistency;
	readonly checkDuplicateShortcuts = ribbonChecks.checkDuplicateShortcuts;
	readonly collectAllCombinations = ribbonChecks.collectAllCombinations;
	readonly checkOverflowGroupChildIds = ribbonChecks.checkOverflowGroupChildIds;
	readonly findJSONNodeById = ribbonChecks.findJSONNodeById;
	readonly findDuplicateIdInChildren = ribbonChecks.findDuplicateIdInChildren;

	validateAllOpenDialogs(): void {
		const dialogs = app.map?.jsdialog?.dialogs;
		if (!dialogs) app.console.error('A11yValidator: no jsdialog manager found');
		else if (!dialogs.size) app.console.error('A11yValidator: no open dialogs to validate');
		else for (const { container } of dialogs.values()) if (container) this.validateDialog(container);
	}

	validateDialog(dialogElement: HTMLElement): void {
		const content = dialogElement.querySelector<HTMLElement>('.ui-dialog-content');
		const faults =
			this.validateContainer(dialogElement, content) +
			this.checkInitialFocusNotCloseButton(dialogElement) +
			this.checkSpinButtonsHaveVisibleLabel(dialogElement);
		sumUp('dialog', faults);
	}

	/** For a page that is framed in a dialog, such as the settings. */
	validateIframeDialog(container: HTMLElement): void {
		// The browser gives no `contentDocument` for a frame of another origin. Nothing is printed
		// then, not even a summary.
		const body = container.querySelector('iframe')?.contentDocument?.body;
		if (body) this.validateDialog(body);
	}

	validateSidebar(): void {
		const container = app.map?.sidebar?.container;
		if (!container) {
			app.console.error('A11yValidator: no open sidebar to validate');
			return;
		}
		sumUp('sidebar', this.validateContainer(container) + this.checkVisibleLabelsForFormControls(container));
	}

	/** Only one tab is open. To check the others too, open them. */
	validateNotebookbar(): void {
		const notebookbar = app.map?.uiManager?.notebookbar;
		if (!notebookbar) {
			app.console.error('A11yValidator: no notebookbar to validate');
			return;
		}
		const faults =
			this.validateContainer(notebookbar.container) +
			this.checkTabContainerConsistency(notebookbar) +
			this.checkOverflowGroupChildIds(notebookbar);
		sumUp('notebookbar', faults);
	}

	/** Checks all that has an id. Gives the number of faults. */
	validateContainer(container: HTMLElement, extraElement?: HTMLElement | null): number {
		// Holds descendants only: the container itself isn't judged, even if it has an id.
		const widgets = new Set(container.querySelectorAll('[id]'));
		// Must be set before the first check. Without it, a fault in "b" inside "a" would be
		// reported for both.
		this._directlyValidatedElements = widgets;
		let faults = 0;
		// An empty id attribute matches `[id]` as well, hence "unknown".
		for (const widget of widgets) if (isHtml(widget) && this._fails(widget.id || 'unknown', widget)) faults++;
		// Reaches what stands in the content outside any element with an id. If the content has an
		// id itself, the loop has already judged it.
		if (extraElement && !widgets.has(extraElement) && this._fails('dialog-content', extraElement)) faults++;
		faults += this.checkDuplicateButtonLabels(container);
		this._directlyValidatedElements = undefined;
		return faults;
	}

	/**
	 * Turns a throw into a yes, so that one faulty widget doesn't end the walk. A widget counts
	 * once at most, because `checkWidget` stops at its first fault.
	 */
	private _fails(type: string, widget: HTMLElement): boolean {
		try {
			this.checkWidget(type, widget);
			return false;
		} catch {
			return true;
		}
	}
}

/**
 * A pass goes to the error channel too, so a run's result stands beside its reports.
 */
function sumUp(what: string, faults: number): void {
	const result = faults ? `has ${faults} accessibility issues` : 'passed all checks';
	app.console.error(`A11yValidator: ${what} ${result}`);
}
