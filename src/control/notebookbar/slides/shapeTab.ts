/** For drawn objects on slides, which also lie in rows, and whose outlines can be changed. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { shapeTab as sharedItems } from '../text/shapeTab';

/**
 * Takes the whole shape tab of text documents and appends what slides need: distributing, equal
 * sizes, combining and the editing of points. The appended part is fixed except for pathItems(),
 * which asks the current selection whether it is a path. The result therefore fits the selection
 * at the time of the call.
 */
export function shapeTab(): WidgetJSON[] {
	const { small, menu } = commandItems('presentation');
	// The shared items are spread, so they stand in the same flat list as the groups after them.
	return [
		...sharedItems(),
		group('shape-distribute', _('Distribute'), stayingTip('DH'), [
			stacked(
				[
					small('shape-distribute-left', 'DistributeHorzLeft', keyTip('DHL')),
					small('shape-distribute-center', 'DistributeHorzCenter', keyTip('DHC')),
					small('shape-distribute-right', 'DistributeHorzRight', keyTip('DHR')),
					small('shape-distribute-across', 'DistributeHorzDistance', keyTip('DHD')),
				],
				[
					small('shape-distribute-top', 'DistributeVertTop', keyTip('DVT')),
					small('shape-distribute-middle', 'DistributeVertCenter', keyTip('DVC')),
					small('shape-distribute-bottom', 'DistributeVertBottom', keyTip('DVB')),
					small('shape-distribute-down', 'DistributeVertDistance', keyTip('DVD')),
				],
			),
		]),
		separator('shape-distribute'),
		stacked(
			small('shape-equalize-width', 'EqualizeWidth', keyTip('EW')),
			small('shape-equalize-height', 'EqualizeHeight', keyTip('EH')),
		),
		separator('shape-equalize'),
		group(
			'shape-combine',
			_('Combine Shapes'),
			stayingTip('CO'),
			[
				menu('shape-convert:ConvertShapeMenu', 'ConvertMenu', stayingTip('CV')),
				stacked(
					[small('shape-combine-all', 'Combine', keyTip('CO')), small('shape-merge', 'Merge', keyTip('CM'))],
					[
						small('shape-subtract', 'Substract', keyTip('CS')),
						small('shape-intersect', 'Intersect', keyTip('CI')),
					],
				),
			],
			{ icon: 'lc_merge.svg' },
		),
		separator('shape-combine'),
		...pathItems(),
		bigAction('showtiepoints', _('Entry Points'), keyTip('TP'), { icon: 'lc_gluepercent.svg' }),
	];
}

/** A path has points that people move. Everything else is made into one first. Both stand in one place. */
function pathItems(): WidgetJSON[] {
	const { big, menu } = commandItems('presentation');
	const { graphicSelection } = app.definitions;
	// Asked once and kept, so that the report below and both visible values can't disagree.
	const isPath = graphicSelection.isOnePath();
	// Tells the selection object for which of the two cases the buttons are made. It has to get
	// the same value as the buttons do.
	graphicSelection.pathButtonsBuiltFor(isPath);
	// Both items are in the list in either case, and exactly one is visible: for a path the values
	// are 'true' and 'false', otherwise 'false' and 'true'. They are strings here, not booleans.
	return [
		menu('shape-edit-points:EditPointsMenu', 'BezierEdit', stayingTip('EP'), {
			text: _('Edit Points'),
			icon: 'lc_beziereliminatepoints.svg',
			applyCallback: 'showpathpoints',
			stateCommand: 'showpathpoints',
			visible: String(isPath),
		}),
		big('shape-convert-editable', 'ConvertToEditableShape', keyTip('CE'), { visible: String(!isPath) }),
	];
}
