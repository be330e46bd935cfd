/** The gallery of a spreadsheet's table styles as a group of the bar, which has no entries before the engine tells them. */

import { _ } from '../../../core/translate';
import type { IconViewEntry, IconViewJSON } from '../../../protocol/dialogs/iconViews';
import type { OverflowGroupJSON } from '../../notebookbar/overflowGroup';
import './tableStyles.css';

export const TABLE_STYLES = 'tablestyles_design';

export function describeTableStyles(entries: IconViewEntry[] = [], enabled = true): OverflowGroupJSON {
	const view: IconViewJSON = {
		id: TABLE_STYLES,
		type: 'iconview',
		text: _('Table Styles'),
		command: '.vyx:DatabaseSettings',
		enabled,
		aria: { label: _('Table Styles') },
		accessibility: { focusBack: true, combination: 'TS' },
		entries,
		singleclickactivate: true,
		textWithIconEnabled: false,
		selectionmode: 'single',
	};
	const gallery = {
		id: `${TABLE_STYLES}-iconview-list`,
		type: 'iconviewlist',
		accessibility: { focusBack: false, combination: 'TL', de: null },
		children: [view],
	};
	return {
		id: 'Tablestyles_design--group',
		type: 'overflowgroup',
		name: _('Table Styles'),
		icon: 'lc_tablestyle.svg',
		children: [gallery],
	};
}
