/** Giving the talk. The menu of the first button says how it begins. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { hiding } from './slideItems';

export function slideShowTab(): WidgetJSON[] {
	return [
		{
			id: 'slideshow-present:PresentMenu',
			type: 'menubutton',
			text: _('Present'),
			icon: 'lc_presentation.svg',
			accessibility: stayingTip('P'),
			applyCallback: 'slideshow-present',
		},
		separator('slideshow-present'),
		bigAction('slideshow-from-beginning', _('From Beginning'), keyTip('B'), { command: 'presentation' }),
		bigAction('slideshow-from-here', _('From Current Slide'), keyTip('C'), {
			command: 'presentation-currentslide',
		}),
		bigAction('slideshow-in-window', _('Present in Window'), keyTip('W'), { command: 'presentinwindow' }),
		separator('slideshow-in-window'),
		{
			id: 'slideshow-repeat:RepeatShowMenu',
			type: 'menubutton',
			text: _('Repeat'),
			icon: 'lc_repeatshow.svg',
			accessibility: stayingTip('R'),
		},
		separator('slideshow-repeat'),
		...hiding('slideshow', 'big', { hide: 'H', show: 'S' }),
	];
}
