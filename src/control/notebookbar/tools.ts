/** Buttons that stay whichever tab is selected: beside the tabs, and at the end of the page. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { cleanOpts, describeHostButton } from '../toolButtons/hostTools';
import { keyTip } from './ribbonTab';

/**
 * Save comes first and the host's buttons follow in their own order.
 */
export function describeShortcuts(): WidgetJSON {
	const { map } = app;
	const save = {
		id: 'save',
		type: 'savebutton',
		command: 'save',
		text: _('Save'),
		accessibility: keyTip('ZS'),
	};
	// Only an explicit `tablet: false` keeps a button off tablets; one that doesn't mention it is
	// undefined here and stays.
	const ofHost = map.uiManager.customButtons
		.filter(({ tablet }) => tablet !== false || !window.mode.isTablet())
		.map(describeHostButton);
	// The host's wish to hide saving removes this button alone. Without buttons of the host, the
	// toolbox is then empty.
	const items = map.wopi.HideSaveOption ? ofHost : [save, ...ofHost];
	return { id: 'shortcutstoolbox', type: 'toolbox', children: cleanOpts(items) };
}

/**
 * Both commands are also in the View tab, so the ids here have a prefix of their own.
 */
export function describeOptions(): WidgetJSON {
	const sidebar = {
		id: 'options-sidebar',
		type: 'toolitem',
		command: '.vyx:SidebarDeck.PropertyDeck',
		icon: 'lc_sidebar.svg',
		text: _('Sidebar'),
		accessibility: keyTip('ZB'),
	};
	const collapse = {
		id: 'options-collapse',
		type: 'customtoolitem',
		command: 'collapsenotebookbar',
		text: _('Collapse Tabs'),
		accessibility: keyTip('ZT'),
	};
	return { id: 'optionstoolbox', type: 'toolbox', children: cleanOpts([sidebar, collapse]) };
}
