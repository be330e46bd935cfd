/** What stands on several tabs of a spreadsheet. */

import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/** The button sums up, and its arrow offers other functions. */
export function summing(tab: string, accessibility: KeyTip): WidgetJSON {
	const { menu } = commandItems('spreadsheet');
	return menu(`${tab}-autosum:AutoSumMenu`, 'AutoSum', accessibility, {
		text: _('Sum'),
		applyCallback: '.vyx:AutoSum',
	});
}

export function sorting(tab: string): WidgetJSON[] {
	const { small } = commandItems('spreadsheet');
	return [
		small(`${tab}-sort-ascending`, 'SortAscending', keyTip('SA')),
		small(`${tab}-sort-descending`, 'SortDescending', keyTip('SD')),
	];
}
