/** Panels of the sidebar, and pages behind tabs: each is a row of the wizard with a level of its own. */

import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { addMoreOptions } from '../jsdialog/layout/panels';
import { type TabControlJSON, tabControl } from '../jsdialog/layout/tabControl';
import { explorableEntry } from './explorableEntry';

/** More don't stand beside each other in the panel's bar. */
const MOST_TABS = 4;

function panel(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const { entry, content } = explorableEntry(parent, data, builder);
	if (data.hidden) entry.classList.add('hidden');
	builder.build(content, data.children ?? []);
	addMoreOptions(content, data, builder);
	return false;
}

/**
 * The tabs of a dialog stand in the panel's bar. Many, and those inside of others, are a list of their pages. The
 * server may describe only the page that shows, and then the tabs are needed to have the others.
 */
function mobileTabs(parent: HTMLElement, data: TabControlJSON, builder: JSDialogBuilder): boolean {
	const { tabs = [] } = data;
	const isInBar = !isInTabs(data) && !builder._findReplaced(data)?.classList.contains('ui-tab-panels');
	if (pagesOf(data).length < tabs.length || (isInBar && tabs.length <= MOST_TABS)) {
		const { options } = builder;
		options.useSetTabs = isInBar;
		tabControl(parent, { ...data, tabControlDepth: 1 }, builder);
		options.useSetTabs = true;
		return false;
	}
	return _tabsToPanelConverter(parent, data, builder);
}

function isInTabs({ parent }: WidgetJSON): boolean {
	return parent !== undefined && (parent.type === 'tabpage' || isInTabs(parent));
}

function pagesOf({ children = [], vertical }: TabControlJSON): WidgetJSON[] {
	return children.filter(({ type }) => vertical || type === 'tabpage');
}

function _tabsToPanelConverter(parent: HTMLElement, data: TabControlJSON, builder: JSDialogBuilder): boolean {
	const { tabs = [], selected } = data;
	const list = builder._createIdentifiable('div', `ui-tab-panels ${builder.options.cssClass}`, parent, data);
	pagesOf(data).forEach((page, position) => {
		const { name, text } = tabs[position];
		const { header, content } = explorableEntry(list, { type: 'panel', id: name, text }, builder);
		builder.build(content, [page]);
		header.addEventListener('click', () => {
			// biome-ignore lint/suspicious/noDoubleEquals: numbers and texts of the same digits are the same tab.
			if (data.noCoreEvents || tabs[position].id == selected) return;
			builder.callback('tabcontrol', 'selecttab', data, position, builder);
		});
	});
	return false;
}

export const panelWidgets = [
	widget('panel', panel, 'mobile-wizard'),
	widget('tabcontrol', mobileTabs, 'mobile-wizard'),
];
