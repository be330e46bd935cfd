/** The menus of drawings. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import { action, type MenuEntry, topMenu } from './MenuEntry';
import { barsAndPanes, objectFormats, objects, slideTableMenu, slideToolsMenu } from './presentationMenus';
import { firstMenus, lastMenus } from './sharedMenus';

/**
 * Builds the top menus of drawings as data: the shared first and last menus enclose a page menu of
 * their own and the format, table and tools menus that presentations use too. `label` names the
 * page commands as drawings call them.
 */
const label = (command: string) => _VYX(`.vyx:${command}`, 'drawing');

export function drawingMenus(): MenuEntry[] {
	// `RenamePage` is a plain command; its neighbours run by their ids, and `vyxid` ties each to
	// the command that hides it.
	return [
		...firstMenus('drawing', { view: barsAndPanes('drawing'), insert: objects('drawing') }),
		objectFormats(['PageSetup']),
		topMenu('page', _('Page'), 'MP', [
			action('insertpage', label('InsertPage'), { vyxid: '.vyx:InsertPage' }),
			action('duplicatepage', label('DuplicatePage'), { vyxid: '.vyx:DuplicatePage' }),
			'RenamePage',
			action('deletepage', label('DeletePage'), { vyxid: '.vyx:DeletePage' }),
			'-',
			action('selectbackground', _('Background Image...')),
		]),
		slideTableMenu(),
		slideToolsMenu(),
		...lastMenus(),
	];
}
