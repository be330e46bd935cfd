/**
 * What the ribbon of a type of document consists of; `K.Control.Notebookbar`. It knows nothing of the screen:
 * `NotebookbarBase` shows it, and it outlives that.
 */

import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { JSDialogModelState } from '../jsdialog/component/JSDialogModelState';
import {
	getNotebookbar,
	getTabPage,
	HOME_TAB_ID,
	headerOf,
	type RibbonTab,
	type TabHeader,
} from './ribbonTab';

export abstract class Notebookbar {
	readonly model = new JSDialogModelState('Notebookbar');

	constructor(readonly map: DocumentView) {}

	/** In their order on the screen. */
	protected abstract describeTabs(): RibbonTab[];

	onAdd(): void {
		// Who comes back to the ribbon finds it as it was.
		if (!this.model.getSnapshot()) this.model.fullUpdate(this.getFullJSON(this.getInitialTabId()));
	}

	getTabs(): TabHeader[] {
		return this.describeTabs().map(headerOf);
	}

	getTabsJSON(): WidgetJSON[] {
		return this.describeTabs().map(({ name, items }) => getTabPage(name, items()));
	}

	getFullJSON(selected?: string): WidgetJSON {
		return getNotebookbar(this.getTabsJSON(), selected);
	}

	getInitialTabId(): string {
		return HOME_TAB_ID;
	}
}
