/** For a picture: its look, and its place in the text. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import {
	alignRows,
	arrangeRows,
	captionGroup,
	groupingGroup,
	transformItems,
	wrapRows,
} from './objectPlacement';

export function pictureTab(): WidgetJSON[] {
	const { big, menu } = commandItems();
	const icon = (name: string) => ({ icon: `lc_${name}.svg` });
	return [
		group(
			'picture-adjustments',
			_('Image Controls'),
			stayingTip('BN'),
			[
				{
					type: 'container',
					children: [
						menu(
							'picture-brightness:PictureBrightness',
							'GrafLuminance',
							keyTip('BN'),
							icon('setbrightness'),
						),
						menu('picture-contrast:PictureContrast', 'GrafContrast', keyTip('CN'), icon('setcontrast')),
						menu(
							'picture-colormode:PictureColorMode',
							'GrafMode',
							keyTip('CO'),
							icon('setgraphtransparency'),
						),
						menu(
							'picture-transparency:PictureTransparency',
							'GrafTransparence',
							keyTip('TP'),
							icon('setgraphtransparency'),
						),
					],
				},
			],
			more('.vyx:GraphicDialog', keyTip('MG')),
		),
		separator('picture-transparency'),
		big('picture-tab-fillcolor:ColorPickerMenu', 'FillColor', keyTip('FC'), {
			disabledTooltip: _('Fill Color (Transparent Pictures Only)'),
		}),
		separator('picture-fillcolor'),
		...transformItems('picture'),
		group('picture-wrap', _('Wrap'), stayingTip('WR'), [stacked(...wrapRows('picture'))]),
		separator('picture-wrapright'),
		group(
			'picture-align',
			_('Align'),
			stayingTip('BP'),
			[stacked(...alignRows('picture'))],
			more('.vyx:GraphicDialog', keyTip('MA')),
		),
		separator('picture-aligndown'),
		group(
			'picture-arrange',
			_('Arrange'),
			stayingTip('AB'),
			[stacked(...arrangeRows('picture'))],
			more('.vyx:GraphicDialog', keyTip('MR')),
		),
		separator('picture-objectbackone'),
		groupingGroup('picture', 'EG'),
		separator('picture-leavegroup'),
		big('picture-crop', 'Crop', keyTip('CR'), { context: 'Graphic' }),
		separator('picture-crop'),
		captionGroup('picture'),
	];
}
