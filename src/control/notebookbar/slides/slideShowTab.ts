/** Giving the talk. The menu of the first button says how it begins. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { actionCheckbox, bigAction, separator, stacked, stayingTip, when } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { hiding } from './slideItems';

/**
 * Lists the ways to start a show, then repeating, then what concerns other people in the document,
 * then hiding and showing a slide. The part for others comes from forAll() and depends on
 * window.canvasSlideshowEnabled; the last two buttons come from hiding(), with ids such as
 * 'slideshow-hide-slide'.
 */
export function slideShowTab(): WidgetJSON[] {
	// forAll() runs before when gets the flag, so it must work even where the flag is off.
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
		...when(window.canvasSlideshowEnabled, ...forAll()),
		...hiding('slideshow', 'big', { hide: 'H', show: 'S' }),
	];
}

/** Everybody in the document sees the show. The second button is there while somebody else gives one. */
function forAll(): WidgetJSON[] {
	// The type is tested, not the truth of the value, so a presenter whose view id is 0 counts.
	// Without a presenter the chain gives undefined, and the result is false.
	const isPresented = typeof app.map.slideShowPresenter?._presenterViewId === 'number';
	// While somebody presents, the first button stays but is disabled, and the second becomes
	// visible. Otherwise the first is enabled and the second hidden.
	return [
		bigAction('slide-presentation-follow-me', _('Follow Me'), keyTip('M'), {
			command: 'followmepresentation',
			tooltip: _('Present to everybody in the document'),
			enabled: !isPresented,
		}),
		bigAction('slide-presentation-follow', _('Follow Presentation'), keyTip('F'), {
			command: 'followpresentation',
			visible: String(isPresented),
		}),
		stacked(
			actionCheckbox('presenttoall', _('Always Present to All'), keyTip('A')),
			actionCheckbox('presenterconsole', _('Presenter Console'), keyTip('N')),
		),
		separator('presenttoall'),
	];
}
