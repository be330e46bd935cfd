/** The look of the table with the caret. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { DESIGN_STYLES } from '../../gallery/tableStyles/TableStyleGalleryService';
import { group, more, separator, stayingTip } from '../ribbonItems';

/**
 * Describes the table design tab, which has a gallery of styles and a borders menu. The gallery
 * starts with an empty entries list and is filled from elsewhere.
 */
export function tableDesignTab(): WidgetJSON[] {
	// The ids derive from DESIGN_STYLES, which the gallery service exports, so both sides agree on
	// the name; a literal here could fall out of step. The borders button has a stateCommand but
	// no command.
	return [
		// The engine knows the styles.
		group(
			`${DESIGN_STYLES}-group`,
			_('Table Styles'),
			undefined,
			[
				{
					id: `${DESIGN_STYLES}-iconview-list`,
					type: 'iconviewlist',
					accessibility: stayingTip('TL'),
					children: [
						{
							id: DESIGN_STYLES,
							type: 'iconview',
							entries: [],
							allowNoSelection: true,
							aria: { label: _('Table Styles') },
						},
					],
				},
			],
			{ icon: 'lc_tablestyle.svg' },
		),
		separator('table-design-styles'),
		group(
			'table-design-borders',
			_('Borders'),
			stayingTip('B'),
			[
				{
					id: 'table-design-borders-menu:BorderStyleMenuPennar',
					type: 'menubutton',
					stateCommand: '.vyx:SetBorderStyle',
					text: _('Borders'),
					accessibility: stayingTip('B'),
				},
			],
			more('.vyx:TableDialog', stayingTip('MT')),
		),
	];
}
