/** For a formula that is being written. The engine fills the lists with its elements. */

import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Describes buttons for the look of a formula, a list of categories and a fixed number of places
 * for elements. The list and the icon views start without entries. The places are numbered 0 to
 * 14, and elementGroup makes a separator and a group for each. With a sixteenth the letters would
 * grow to G10, which begins like the G1 of the first.
 */
const ELEMENT_GROUPS = 15;

export function formulaTab(): WidgetJSON[] {
	const { big } = commandItems('text');
	// labelledBy has to match the id of the text above the list. Each elementGroup gives an array
	// of two, hence the flat at the end.
	return [
		big('change-font', 'ChangeFont', keyTip('CF'), { icon: 'lc_fontdialog.svg' }),
		separator('formula-changefont'),
		big('change-font-size', 'ChangeFontSize', keyTip('FZ'), { icon: 'lc_fontheight.svg' }),
		separator('formula-changefontsize'),
		big('change-distance', 'ChangeDistance', keyTip('CD'), { icon: 'lc_spacing.svg' }),
		separator('formula-changedistance'),
		big('change-alignment', 'ChangeAlignment', keyTip('CA'), { icon: 'lc_fontworkalignmentfloater.svg' }),
		separator('formula-changealignment'),
		{
			id: 'formula-element-categories',
			type: 'container',
			vertical: 'true',
			children: [
				{ id: 'categorylistlabel', type: 'fixedtext', text: _('Element Categories') },
				{
					id: 'categorylist',
					type: 'listbox',
					text: '',
					entries: [],
					labelledBy: 'categorylistlabel',
					accessibility: keyTip('EC'),
				},
			],
		},
		...Array.from({ length: ELEMENT_GROUPS }, (_, at) => elementGroup(at)).flat(),
	];
}

/** Only the first one shows until the engine shows others. Their names come with their elements. */
function elementGroup(at: number): WidgetJSON[] {
	// The icon view itself has the bare id, such as 'elements_group0'; the group and the list
	// around it add endings.
	const id = `elements_group${at}`;
	// Counts from one in hexadecimal: 0 gives G1, 9 gives GA and 14 gives GF, so two characters
	// are enough for all.
	const letters: KeyTip = stayingTip(`G${(at + 1).toString(16).toUpperCase()}`);
	return [
		separator(id),
		{
			id: `${id}-group`,
			type: 'overflowgroup',
			icon: 'lc_insertobjectquenmath.svg',
			visible: at === 0,
			children: [
				{
					id: `${id}-iconview-list`,
					type: 'iconviewlist',
					horizontal: true,
					nameFromIconView: true,
					expanderAccessKey: letters.combination,
					accessibility: letters,
					children: [{ id, type: 'iconview', entries: [], singleclickactivate: true }],
				},
			],
		},
	];
}
