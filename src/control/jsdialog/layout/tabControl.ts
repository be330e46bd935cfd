/** Pages of which one shows, and the tabs that choose it. Many tabs stand beside the pages in place of above them. */

import type { WidgetAria, WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import type { WidgetElement, WidgetHandler } from '../builder/widgetTypes';
import { AddAriaLabel } from '../focus/names';
import { KeyboardTabNavigation } from '../focus/tabNavigation';
import { container } from './containers';
import { part } from './frames';
import './tabControl.css';

interface TabJSON {
	/**
	 * A number or a text. Both forms are compared loosely with selected, and the button's id is
	 * made from it.
	 */
	id: number | string;
	text?: string;
	aria?: WidgetAria;
	/** The id of the tab's page. */
	name: string;
	/** Where the tab is offered: names with "|" between them, or a list. */
	context?: string | string[];
}

export interface TabControlJSON extends WidgetJSON {
	tabs?: TabJSON[];
	selected?: number | string;
	tabControlDepth?: number;
	/** Only false hides the tabs. */
	showTabs?: boolean;
	/** Which page shows is the client's own matter. */
	noCoreEvents?: boolean;
}

/** More tabs than this don't stand in a row. */
const VERTICAL_TABS_THRESHOLD = 4;

export function tabControl(
	parent: HTMLElement,
	data: TabControlJSON,
	builder: JSDialogBuilder,
	tabTooltip = '',
): boolean {
	if (!data.tabs) return false;
	const { map, options, wizard } = builder;
	const { cssClass } = options;
	// A tabControlDepth other than 0 keeps the tabs in a row however many there are. Without one,
	// the fifth tab makes the control a rail.
	const isRail = !data.tabControlDepth && data.tabs.length > VERTICAL_TABS_THRESHOLD;
	const direction = isRail ? 'vertical' : '';
	const root = builder._createIdentifiable('div', `ui-tabs-root ${cssClass} ${direction}`, parent, data);
	const strip = part('div', `ui-tabs ${cssClass} ui-widget ${direction}`, root);
	strip.role = 'tablist';
	strip.ariaOrientation = isRail ? 'vertical' : 'horizontal';
	if (data.showTabs === false) strip.classList.add('hidden');
	const content = part('div', `ui-tabs-content ${cssClass}`, root);

	// The two lists run side by side: the same index means a tab and its page. Selection, keyboard
	// and the building of pages rely on it, so a tab that isn't offered is hidden and not left
	// out.
	const tabs: HTMLButtonElement[] = [];
	const pages: HTMLElement[] = [];
	for (const tab of data.tabs) {
		const button = part('button', `ui-tab ${cssClass}`, strip);
		button.type = 'button';
		button.role = 'tab';
		// Ids that begin with a digit, with or without a sign, would easily be the same in two
		// controls, so they get the root's id in front: 3 in "tabs" becomes tabs-3. Another text,
		// such as "general", stays as it is.
		button.id = /^\s*[+-]?\d/.test(String(tab.id)) ? `${root.id}-${tab.id}` : String(tab.id);
		button.setAttribute('aria-controls', tab.name);
		const label = part('span', 'ui-tab-label', button);
		label.textContent = builder._cleanText(tab.text);
		AddAriaLabel(button, tab, builder);
		const accessKey = builder._getAccessKeyFromText(tab.text);
		builder._setAccessKey(button, accessKey);
		builder._stressAccessKey(label, accessKey);
		if (!isOffered(tab.context, map.context?.context)) button.classList.add('hidden');
		tabs.push(button);

		const page = part('div', `ui-content ${cssClass}`, content);
		page.id = tab.name;
		page.role = 'tabpanel';
		page.setAttribute('aria-labelledby', button.id);
		pages.push(page);
	}
	// biome-ignore lint/suspicious/noDoubleEquals: numbers and texts of the same digits are the same tab.
	const selected = data.tabs.findIndex(({ id }) => id == data.selected);
	// When no tab matches, selected is -1: all pages are hidden, no tab can be reached with the
	// Tab key, and the tooltip is left out.
	select(tabs, pages, selected);
	if (tabs[selected]) tabs[selected].dataset.vexatip = tabTooltip;

	// Lets code outside change the page by its index, counted from 0, without the callback that a
	// click brings.
	(root as WidgetElement).onSelect = (position) => select(tabs, pages, position);

	if (options.useSetTabs) wizard?.setTabs?.(strip, builder);
	tabs.forEach((tab, index) => {
		tab.addEventListener('click', () => {
			// The page changes at once, without waiting for an answer to the callback. The
			// callback gets the index, whereas the wizard gets the id of the button.
			select(tabs, pages, index);
			wizard?.selectedTab?.(tab.id);
			if (!data.noCoreEvents) builder.callback('tabcontrol', 'selecttab', root, index, builder);
		});
		tab.addEventListener('keydown', (event) => toggleFill(event, root, tab.id, builder));
	});
	KeyboardTabNavigation(tabs, pages, isRail);

	const descriptions = (data.children ?? []).filter(({ type }) => data.vertical || type === 'tabpage');
	// Several descriptions are matched to the pages by position, and those beyond the last page
	// are dropped. A single one goes into the selected page, whichever that is, and is not built
	// when nothing is selected.
	if (descriptions.length > 1) {
		descriptions.slice(0, pages.length).forEach((page, index) => {
			builder.build(pages[index], [page]);
		});
	} else if (descriptions.length === 1 && selected >= 0) builder.build(pages[selected], descriptions);
	return false;
}

function select(tabs: HTMLElement[], pages: HTMLElement[], selected: number): void {
	tabs.forEach((tab, index) => {
		const isSelected = index === selected;
		tab.classList.toggle('selected', isSelected);
		tab.ariaSelected = String(isSelected);
		// Only the selected tab is a stop for the Tab key.
		tab.tabIndex = isSelected ? 0 : -1;
		pages[index].classList.toggle('hidden', !isSelected);
	});
}

/** Decided when the control is built. */
export function isOffered(contexts: string | string[] | undefined, current?: string): boolean {
	if (!contexts) return true;
	// In a text this looks for the name anywhere, so "Chart" is found in "Chart|Series"; in a list
	// an entry has to be equal. Without a current context only "default" counts.
	return contexts.includes('default') || (Boolean(current) && contexts.includes(current!));
}

/** Some tabs have a checkbox of their own, which Space ticks. */
function toggleFill(event: KeyboardEvent, root: HTMLElement, tabId: string, builder: JSDialogBuilder): void {
	// For any other key box is false, and the check below ends the handler before the event is
	// touched.
	const box = event.key === ' ' && builder._findElement(root, `${tabId}-fill-input`);
	if (!(box instanceof HTMLInputElement)) return;
	event.preventDefault();
	box.checked = !box.checked;
	// Setting checked from a script fires no event, so listeners for a change have to be told by
	// hand.
	box.dispatchEvent(new Event('change', { bubbles: true }));
}

/**
 * The wrapper passes on three arguments only, so that nothing a caller adds can end up as
 * tabTooltip.
 */
export const tabWidgets = [
	widget('tabcontrol', (...[parent, data, builder]: Parameters<WidgetHandler<TabControlJSON>>) =>
		tabControl(parent, data, builder),
	),
	widget('tabpage', container),
];
