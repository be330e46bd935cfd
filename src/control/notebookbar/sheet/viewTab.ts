/** Which cells stay in sight, what is shown of them, and what stands around the sheet. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { actionCheckbox, commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { viewTab as commonViewTab } from '../text/viewTab';

export function viewTab(): WidgetJSON[] {
	const { small, big, checkbox } = commandItems('spreadsheet');
	// What is special to sheets comes first, and the common page follows unchanged. Its tips share
	// this tab, so P, 1, 2, L and H must stay unused there. The checkbox for formulas has another
	// id than its twin on the Formulas tab, though both switch ToggleFormula.
	return [
		group(
			'view-freeze',
			_('Freeze'),
			stayingTip('P'),
			[
				big('view-freeze-panes', 'FreezePanes', keyTip('P'), { text: _('Freeze Panes') }),
				stacked(
					small('view-freeze-row', 'FreezePanesRow', keyTip('1')),
					small('view-freeze-column', 'FreezePanesColumn', keyTip('2')),
				),
			],
			{ icon: 'lc_freezepanes.svg' },
		),
		separator('view-freeze'),
		stacked(
			actionCheckbox('columnrowhighlight', _('Column/Row Highlighting'), keyTip('L')),
			checkbox('view-formulas', 'ToggleFormula', keyTip('H')),
		),
		separator('view-cells'),
		...commonViewTab(),
	];
}
