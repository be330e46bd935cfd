/** Panels of the sidebar, and pages behind tabs: each is a row of the wizard with a level of its own. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { widget } from '../../jsdialog/builder/widgetTable';
import { addMoreOptions } from '../../jsdialog/layout/panels';
import { isOffered, type TabControlJSON, tabControl } from '../../jsdialog/layout/tabControl';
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
	const { tabs = [], showTabs = true } = data;
	const isInBar = showTabs && isOutermost(data, builder);
	const hasAllPages = pagesOf(data).length >= tabs.length;
	if (showTabs && hasAllPages && !(isInBar && tabs.length <= MOST_TABS)) {
		return tabPanels(parent, data, builder);
	}
	const { options } = builder;
	options.useSetTabs = isInBar;
	tabControl(parent, { ...data, tabControlDepth: 1 }, builder);
	options.useSetTabs = true;
	return false;
}

function isOutermost(data: WidgetJSON, builder: JSDialogBuilder): boolean {
	// An update says nothing of what is around the widget, but the page does.
	const replaced = builder._findReplaced(data);
	return replaced ? !replaced.parentElement?.closest('.ui-tabs-root, .ui-tab-panels') : !isInPage(data);
}

function isInPage({ parent }: WidgetJSON): boolean {
	return parent !== undefined && (parent.type === 'tabpage' || isInPage(parent));
}

function pagesOf({ children = [], vertical }: TabControlJSON): WidgetJSON[] {
	return children.filter(({ type }) => vertical || type === 'tabpage');
}

function tabPanels(parent: HTMLElement, data: TabControlJSON, builder: JSDialogBuilder): boolean {
	const { tabs = [] } = data;
	const pages = pagesOf(data);
	// biome-ignore lint/suspicious/noDoubleEquals: numbers and texts of the same digits are the same tab.
	let current = tabs.findIndex(({ id }) => id == data.selected);
	const list = builder._createIdentifiable('div', `ui-tab-panels ${builder.options.cssClass}`, parent, data);
	tabs.forEach(({ name, text, context }, position) => {
		const { entry, header, content } = explorableEntry(list, { type: 'panel', id: name, text }, builder);
		if (!isOffered(context, builder.map.context?.context)) entry.classList.add('hidden');
		builder.build(content, [pages[position]]);
		header.addEventListener('click', () => {
			if (data.noCoreEvents || position === current) return;
			current = position;
			builder.callback('tabcontrol', 'selecttab', data, position, builder);
		});
	});
	return false;
}

export const panelWidgets = [
	widget('panel', panel, 'mobile-wizard'),
	widget('tabcontrol', mobileTabs, 'mobile-wizard'),
];
