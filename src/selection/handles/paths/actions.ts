/** What menus and buttons do to the points of the selected path. */

import type { ActionRow } from '../../../app/actionTable';
import { app } from '../../../core/app';
import { changeOutbox } from '../../keys/ChangeOutbox';
import type { SelectionSection } from '../../section/SelectionSection';
import { selection } from '../../selection';
import { PathEditing } from './PathEditing';

/** An undo that is on its way changes the path first. */
const withTheSection = (act: (section: SelectionSection) => void) => () =>
	changeOutbox.whenTheUndosAreIn(() => selection.selectionSection && act(selection.selectionSection));

/**
 * What touches the path waits for pending undos, and takes the section that is there when its turn
 * comes. Without one nothing happens.
 */
export const pathActions: ActionRow[] = [
	['showpathpoints', withTheSection((section) => section.pathPoints.switch())],
	[
		'insertpathpoint',
		withTheSection((section) => {
			// `stopAdding` both asks and acts: from adding it goes back to the shown points and
			// returns true, otherwise adding starts.
			if (!section.pathPoints.stopAdding()) section.pathPoints.startAdding();
		}),
	],
	[
		'eliminatepathpoints',
		() => {
			// A static setting, which needs no section and no wait for undos. PathPointsMode
			// doesn't report it, so its toggle state is told here.
			PathEditing.eliminatesPoints = !PathEditing.eliminatesPoints;
			app.map.uiManager.reportToggleState('eliminatepathpoints', PathEditing.eliminatesPoints);
		},
	],
	['closepath', withTheSection(({ pathGroup }) => pathGroup?.switchClosed())],
	['simplifypathcurves', withTheSection(({ pathGroup }) => pathGroup?.simplify(false))],
	['simplifypathall', withTheSection(({ pathGroup }) => pathGroup?.simplify(true))],
];
