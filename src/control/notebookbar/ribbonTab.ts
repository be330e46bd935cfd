/** A tab of the ribbon, and how its page is described for the builder. */

import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import { cleanOpts } from '../toolButtons/hostTools';

export interface RibbonTab {
	/** Its ids are made of it, so it has no "-". */
	name: string;
	text: string;
	/** What must be selected for the tab to be offered: names with "|" between them. "default" is always. */
	context?: string;
	accessibility: KeyTip;
	/** Called when the page is described, which may be often. */
	items(): WidgetJSON[];
}

/** What the tab row shows of a tab. */
export type TabHeader = Omit<RibbonTab, 'items'> & { id: string };

export const HOME_TAB_ID = 'Home-tab-label';
export const ASSISTANT_TAB_ID = 'AIAssistant-tab-label';

export function keyTip(combination?: string, de: string | null = null, focusBack = true): KeyTip {
	return { focusBack, combination, de };
}

export function headerOf({ items, ...tab }: RibbonTab): TabHeader {
	return { ...tab, id: `${tab.name}-tab-label` };
}

export function getTabPage(name: string, content: WidgetJSON[]): WidgetJSON {
	const manager: WidgetJSON = {
		id: `${name}-container`,
		type: 'overflowmanager',
		text: '',
		children: cleanOpts(content),
	};
	return { id: '', type: 'tabpage', text: '', name, children: [manager] };
}

/** The whole ribbon, with the tab of that header selected. */
export function getNotebookbar(pages: WidgetJSON[], selected?: string): WidgetJSON {
	const tabs: WidgetJSON = {
		id: 'ContextContainer',
		type: 'tabcontrol',
		text: '',
		noCoreEvents: true,
		selected,
		children: pages,
	};
	const bar = { id: 'NotebookBar', type: 'container', text: '', children: [tabs] };
	return { id: '', type: 'control', text: '', children: [bar] };
}
