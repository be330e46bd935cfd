/** Which pages of the document are shown, and what stands on and around them. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	actionCheckbox,
	bigAction,
	commandItems,
	group,
	separator,
	stacked,
	stayingTip,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { viewTab as commonViewTab } from '../text/viewTab';
import { isPresentation, slideMaster } from './slideItems';

/**
 * Puts the items that only slides or only drawings have before the grid boxes, and ends with the
 * whole view tab of text documents. The document type is read on each call.
 */
export function viewTab(): WidgetJSON[] {
	const { big, checkbox } = commandItems('presentation');
	// The two conditions are opposites, so one block or the other is meant. The separator belongs
	// to the first block, which is why full screen has none after it.
	return [
		...when(
			isPresentation(),
			group(
				'view-modes',
				_('Slides'),
				stayingTip('P'),
				[
					big('view-normal', 'NormalMultiPaneGUI', keyTip('P')),
					slideMaster('view-slide-master', 'M'),
					actionCheckbox('notespanel', _('Notes Below the Slide'), keyTip('BS')),
				],
				{ icon: 'lc_masterslide.svg' },
			),
			separator('view-modes'),
		),
		...when(
			!isPresentation(),
			bigAction('view-full-screen', _('Full Screen'), keyTip('L'), { command: 'fullscreen-drawing' }),
		),
		stacked(
			checkbox('view-grid-visible', 'GridVisible', keyTip('GV')),
			checkbox('view-grid-use', 'GridUse', keyTip('GU')),
		),
		separator('view-grid'),
		...commonViewTab(),
	];
}
