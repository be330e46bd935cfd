/** For a picture: its look, and its place in the text. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { captionGroup, placementGroups, transformItems } from './objectPlacement';

/**
 * Describes the picture tab: image adjustments first, then fill colour, size and flipping,
 * placement, cropping and the caption. What is special to pictures is written out here, while the
 * rest comes from the shared placement functions under the prefix 'picture'. Those return lists,
 * which are spread into the flat result.
 */
export function pictureTab(): WidgetJSON[] {
	const { big, menu } = commandItems();
	// icon('setbrightness') gives { icon: 'lc_setbrightness.svg' }, which names the image
	// explicitly for each adjustment menu.
	const icon = (name: string) => ({ icon: `lc_${name}.svg` });
	// The letters handed to placementGroups must not collide with the fixed ones in the shared
	// rows. captionGroup stands last because it may add nothing and brings no separator.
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
		...placementGroups('picture', 'GraphicDialog', {
			wrap: 'WR',
			align: 'BP',
			moreAlign: 'MA',
			arrange: 'AB',
			grouping: 'EG',
		}),
		big('picture-crop', 'Crop', keyTip('CR'), { context: 'Graphic', stateValue: 'true' }),
		separator('picture-crop'),
		...captionGroup('picture'),
	];
}
