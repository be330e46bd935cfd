/** What people use most on slides and in drawings. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, designModeSwitch, group, separator, stacked } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function homeTab(): WidgetJSON[] {
	const { small, menu } = commandItems('presentation');
	return [
		{
			...stacked(small('home-undo', 'Undo', keyTip('ZZ')), small('home-redo', 'Redo', keyTip('O', 'W'))),
			id: 'home-do',
		},
		separator('home-undoredo'),
		group('home-clipboard', _('Clipboard'), keyTip('V'), [
			menu('home-paste:PasteMenu', 'Paste', keyTip('V'), { applyCallback: '.vyx:Paste' }),
			stacked(
				small('home-cut', 'Cut', keyTip('X')),
				menu('home-copy:CopyMenu', 'Copy', keyTip('C'), { noLabel: true, applyCallback: '.vyx:Copy' }),
			),
		]),
		separator('home-clipboard'),
		group(
			'home-font',
			_('Font'),
			keyTip('FF'),
			[
				stacked(
					[small('home-bold', 'Bold', keyTip('1')), small('home-italic', 'Italic', keyTip('2'))],
					[
						small('home-underline', 'Underline', keyTip('3')),
						small('home-color:ColorPickerMenu', 'Color', keyTip('FC')),
					],
				),
			],
			{ icon: 'lc_fontdialog.svg' },
		),
		...designModeSwitch(),
	];
}
