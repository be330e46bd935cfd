/**
 * What the ribbon of a type of document consists of; `K.Control.Notebookbar`. It knows nothing of the screen:
 * `NotebookbarBase` shows it, and it outlives that.
 */

import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { addExtensionTabs } from './extensionTabs';
import { RibbonModel } from './RibbonModel';
import {
	ASSISTANT_TAB_ID,
	getNotebookbar,
	getTabPage,
	HOME_TAB_ID,
	headerOf,
	type RibbonTab,
	type TabHeader,
} from './ribbonTab';

export abstract class Notebookbar {
	readonly model = new RibbonModel('Notebookbar');
	/** Of the ribbon on the screen, which also hears of a new layout. */
	builder?: JSDialogBuilder;
	onNewLayout?: () => void;
	/** The pages that the model got last. */
	private _lastLayout = '';

	constructor(readonly map: DocumentView) {}

	/** In their order on the screen. What isn't offered here is left out. */
	protected abstract describeTabs(): (RibbonTab | undefined)[];

	onAdd(): void {
		// Who comes back to the ribbon finds it as it was.
		if (!this._lastLayout) this._layOut(this.getInitialTabId());
	}

	getTabs(): TabHeader[] {
		return this._tabs.map(headerOf);
	}

	getTabsJSON(): WidgetJSON[] {
		return this._tabs.map(({ name, items }) => getTabPage(name, items()));
	}

	getFullJSON(selected?: string): WidgetJSON {
		return getNotebookbar(this.getTabsJSON(), selected);
	}

	getInitialTabId(): string {
		const { uiManager } = this.map;
		const opensOnAssistant = uiManager.shouldSelectAIAssistantTab() && uiManager.isAIAssistantTabOffered();
		return opensOnAssistant ? ASSISTANT_TAB_ID : HOME_TAB_ID;
	}

	private get _tabs(): RibbonTab[] {
		const tabs = this.describeTabs().filter((tab) => tab !== undefined);
		return addExtensionTabs(tabs, this.map._extensions);
	}

	/** What the tabs look at has changed: the host's wishes, the extensions, the assistant. */
	refresh(): void {
		if (!this._lastLayout) return;
		this._layOut(this.model.selectedTab);
		this.onNewLayout?.();
	}

	/** After what may have left the tabs as they are. */
	refreshIfChanged(): void {
		if (JSON.stringify(this.getTabsJSON()) !== this._lastLayout) this.refresh();
	}

	private _layOut(selected: string): void {
		const pages = this.getTabsJSON();
		this._lastLayout = JSON.stringify(pages);
		this.model.describeAnew(getNotebookbar(pages, selected));
	}

	/** After a change between the ribbon and the classic bars. */
	reportFormulaTabShown(): void {}

	/** True when an update of the engine is for the definition alone, and no widget of the ribbon. */
	onCoreWidgetUpdate(_control: WidgetJSON): boolean {
		return false;
	}
}
