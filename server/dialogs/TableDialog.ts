/** How the table looks in which the caret is, and where the text of its cells stands. */

import { align, alignmentAt } from '../text/looks/alignment';
import { setTableLook, tableLookNames, tableLookStates } from '../text/tables/tableLooks';
import { choice, FormDialog } from './FormDialog';
import { alignments } from './ParagraphDialog';

/**
 * Both fields work on the table and cell at the caret, read when the form is described and changed
 * through the view.
 */
export class TableDialog extends FormDialog {
	protected override readonly name = 'TableDialog';
	protected override readonly title = 'Table';

	/**
	 * Choices are known by their places, so the present value is looked up in the list and the new
	 * place turned back into a value. A value that isn't in the list gives -1. Each pair in
	 * alignments holds the value first and its name second.
	 */
	protected override fields() {
		const { view } = this;
		return [
			choice(
				'Style',
				tableLookNames,
				tableLookNames.indexOf(tableLookStates(view)['.vyx:SetTableStyle']),
				(place) => setTableLook(view, { SetTableStyle: { value: tableLookNames[place] } }),
			),
			choice(
				'~Alignment',
				alignments.map(([, name]) => name),
				alignments.findIndex(([alignment]) => alignment === alignmentAt(view)),
				(place) => align(view, alignments[place][0]),
			),
		];
	}
}
