/** For a drawn object. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { captionGroup, placementGroups, transformItems } from './objectPlacement';

/**
 * Builds the shape tab from the shared placement functions and two groups of its own, for area and
 * line. The shared parts get the prefix 'shape' and a set of letters chosen for this tab, and
 * their lists are spread into the result.
 */
export function shapeTab(): WidgetJSON[] {
	const { small, big } = commandItems();
	// The line width button comes from small but overrides its type with 'menubutton'.
	return [
		...transformItems('shape'),
		group(
			'shape-area',
			_('Area'),
			stayingTip('FC'),
			[big('shape-fill-color:ColorPickerMenu', 'FillColor', keyTip('FC'))],
			more('.vyx:FormatArea', keyTip('MA')),
		),
		separator('shape-fillcolor'),
		group(
			'shape-line',
			_('Line'),
			stayingTip('LC'),
			[
				stacked(
					small('shape-line-color:ColorPickerMenu', 'XLineColor', keyTip('LC')),
					small('shape-line-width:LineWidthMenu', 'LineWidth', stayingTip('LW'), { type: 'menubutton' }),
				),
			],
			more('.vyx:FormatLine', keyTip('ML')),
		),
		separator('shape-line'),
		...placementGroups('shape', 'TransformDialog', {
			wrap: 'SW',
			align: 'SA',
			moreAlign: 'MS',
			arrange: 'AR',
			grouping: 'FG',
		}),
		...captionGroup('shape'),
	];
}
