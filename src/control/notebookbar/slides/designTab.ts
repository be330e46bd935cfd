/** How all slides look, or all pages of a drawing. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, separator, stayingTip, when } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { isPresentation, labelOf, slideMaster } from './slideItems';

export function designTab(): WidgetJSON[] {
	const { big, menu } = commandItems('presentation');
	// For a drawing, just the page setup and the background image stand outside the conditions.
	// The arguments of when are worked out before it is called, so the widgets are made for
	// drawings as well and must not fail there. The separator is inside the second condition, so
	// that a drawing's page doesn't end with one. Both background buttons run a plain action and
	// take their state from a .vyx: command, which for the video is InsertVideoBackground.
	return [
		...when(
			isPresentation(),
			menu('design-slide-size:SlideSizeMenu', 'AttributePageSize', stayingTip('Z'), {
				text: _('Slide Size'),
				icon: 'lc_slidesize.svg',
			}),
		),
		big('design-page-setup', 'PageSetup', stayingTip('P'), { text: labelOf('SlideSetup', 'PageSetup') }),
		bigAction('design-background', _('Background Image...'), stayingTip('B'), {
			command: 'selectbackground',
			stateCommand: '.vyx:SelectBackground',
		}),
		...when(
			isPresentation(),
			bigAction('design-video-background', _('Background Video...'), stayingTip('V'), {
				command: 'videobackground',
				stateCommand: '.vyx:InsertVideoBackground',
			}),
			separator('design-background'),
			big('design-master-slides', 'MasterSlidesPanel', stayingTip('S')),
			slideMaster('design-slide-master', 'M'),
			big('design-theme', 'ThemeDialog', stayingTip('T')),
		),
	];
}

/** For what all slides have from the same page, while that is shown. */
export function masterTab(): WidgetJSON[] {
	const { big } = commandItems('presentation');
	// Deleting runs the plain action deletepage, but its state comes from .vyx:DeleteMasterPage.
	// Nothing here asks for the document's type, because the ribbon of drawings leaves this tab
	// out.
	return [
		big('master-insert', 'InsertMasterPage', keyTip('N')),
		big('master-rename', 'RenameMasterPage', stayingTip('R')),
		bigAction('master-delete', _('Delete Master'), keyTip('D'), {
			command: 'deletepage',
			stateCommand: '.vyx:DeleteMasterPage',
		}),
		separator('master-delete'),
		big('master-close', 'CloseMasterView', keyTip('C')),
	];
}
