/** Functions by their kinds, and how formulas are seen and worked out. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { summing } from './sheetItems';

export function formulasTab(): WidgetJSON[] {
	const { small, big, checkbox } = commandItems('spreadsheet');
	// The kind makes both halves of the id: DateAndTime gives
	// formulas-dateandtime:DateAndTimeFunctionsMenu. The half after the colon keeps its capitals,
	// so the kind has to be written just as in the menu's name. There is no command to take a
	// label from, hence the text.
	const functions = (kind: string, text: string, letters: string): WidgetJSON => ({
		id: `formulas-${kind.toLowerCase()}:${kind}FunctionsMenu`,
		type: 'menubutton',
		text,
		accessibility: stayingTip(letters),
	});
	// The Sum button has no group, so its separator takes the id of the button up to the colon,
	// formulas-autosum. The tips are single letters, and a group shares its letter with its first
	// item, so a further kind of function needs a letter that is still free. The checkbox for
	// ToggleFormula is on the View tab too, under the id view-formulas.
	return [
		summing('formulas', keyTip('U')),
		separator('formulas-autosum'),
		group(
			'formulas-functions',
			_('Functions'),
			stayingTip('I'),
			[
				functions('Financial', _('Financial'), 'I'),
				functions('Logical', _('Logical'), 'L'),
				functions('Text', _('Text'), 'T'),
				functions('DateAndTime', _('Date & Time'), 'E'),
				functions('LookupAndRef', _('Lookup & Ref'), 'O'),
				functions('MathAndTrig', _('Math & Trig'), 'G'),
				functions('More', _('More'), 'Q'),
			],
			{ icon: 'lc_morefunctionsmenu.svg' },
		),
		separator('formulas-functions'),
		group(
			'formulas-names',
			_('Names'),
			stayingTip('N'),
			[
				stacked(
					small('formulas-define-name', 'AddName', stayingTip('N')),
					small('formulas-manage-names', 'DefineName', stayingTip('M')),
				),
			],
			{ icon: 'lc_addname.svg' },
		),
		separator('formulas-names'),
		group(
			'formulas-results',
			_('Results'),
			stayingTip('B'),
			[
				big('formulas-calculate', 'Calculate', keyTip('B')),
				checkbox('formulas-show', 'ToggleFormula', keyTip('H')),
			],
			{ icon: 'lc_calculate.svg' },
		),
	];
}
