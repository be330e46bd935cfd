/** Buttons that stay whichever tab is selected: beside the tabs, and at the end of the page. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { cleanOpts, keyTip } from './ribbonTab';

/** Commands of the buttons that tell the host page of a click, in place of doing something. */
const HOST = 'hostbutton-';

export function describeShortcuts(): WidgetJSON {
	const { map } = app;
	const save = {
		id: 'save',
		type: 'customtoolitem',
		command: 'save',
		text: _('Save'),
		accessibility: keyTip('ZS'),
	};
	const ofHost = map.uiManager.customButtons
		.filter(({ tablet }) => tablet !== false || !window.mode.isTablet())
		.map(({ id, hint, imgurl, vyxCommand }) => ({
			id,
			type: 'toolitem',
			command: vyxCommand ?? HOST + id,
			text: hint,
			image: imgurl || undefined,
		}));
	const items = map.wopi.HideSaveOption ? ofHost : [save, ...ofHost];
	return { id: 'shortcutstoolbox', type: 'toolbox', children: cleanOpts(items) };
}

/** True when the command is that of a host's button. */
export function tellHost(command: string): boolean {
	if (!command.startsWith(HOST)) return false;
	app.map.fire('postMessage', { msgId: 'Clicked_Button', args: { Id: command.slice(HOST.length) } });
	return true;
}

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
