/** The order of rows, which of them show, and what may stand in cells. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, separator, smallAction, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { sorting } from './sheetItems';

/** As with Ungroup, there must be a group. */
const withGroup = { stateCommand: '.vyx:Ungroup' };

/**
 * Separators take the id of the group before them, so a renamed group needs its separator renamed
 * as well.
 */
export function dataTab(): WidgetJSON[] {
	const { small, big } = commandItems('spreadsheet');
	// The tips SA and SD come from sorting, and SA is also the tip of the whole group, whose first
	// button it is. The dialog has SS, so S alone must stay unused on this tab. Hide Details and
	// Show Details run foldgroup and opengroup, but take their state from .vyx:Ungroup through
	// withGroup. That is spread after the command and must not hold a command itself, or it would
	// replace theirs. The outline group gets its name from a command's label and not from a
	// translated text written here.
	return [
		group(
			'data-sort',
			_('Sort & Filter'),
			stayingTip('SA'),
			[
				stacked(...sorting('data')),
				big('data-sort-dialog', 'DataSort', stayingTip('SS')),
				big('data-autofilter', 'DataFilterAutoFilter', keyTip('T')),
				stacked(
					small('data-standard-filter', 'DataFilterStandardFilter', stayingTip('Q')),
					small('data-remove-filter', 'DataFilterRemoveFilter', keyTip('C')),
				),
			],
			{ icon: 'lc_datasort.svg' },
		),
		separator('data-sort'),
		group(
			'data-tools',
			_('Data Tools'),
			stayingTip('E'),
			[
				big('data-text-to-columns', 'TextToColumns', stayingTip('E'), { text: _('Text to Columns') }),
				big('data-validation', 'Validation', stayingTip('V')),
			],
			{ icon: 'lc_texttocolumns.svg' },
		),
		separator('data-tools'),
		group(
			'data-outline',
			_VYX('.vyx:GroupOutlineMenu', 'spreadsheet'),
			stayingTip('G'),
			[
				big('data-group', 'Group', keyTip('G')),
				big('data-ungroup', 'Ungroup', keyTip('U')),
				stacked(
					smallAction('data-hide-details', _('Hide Details'), keyTip('H'), {
						command: 'foldgroup',
						...withGroup,
					}),
					smallAction('data-show-details', _('Show Details'), keyTip('J'), {
						command: 'opengroup',
						...withGroup,
					}),
				),
				big('data-clear-outline', 'ClearOutline', keyTip('R')),
			],
			{ icon: 'lc_group.svg' },
		),
	];
}
