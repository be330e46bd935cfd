/** What people use most in a sheet: how cells look, which there are, and in which order. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	commandItems,
	fontBoxes,
	group,
	separator,
	smallAction,
	stacked,
	stayingTip,
	toolbox,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { clipboardGroup, undoing } from '../sharedGroups';
import { sorting, summing } from './sheetItems';

/**
 * For buttons whose icon is enough. Borders still has its text in the description beside this.
 */
const iconOnly = { noLabel: true };

export function homeTab(): WidgetJSON[] {
	// The order here is the order on the page, and a separator follows each part but the last. The
	// prefix given to sorting keeps its ids apart from those of the Data tab: home-sort-ascending
	// here, data-sort-ascending there. Search gets a class and no command in its options.
	return [
		undoing('spreadsheet'),
		separator('home-undoredo'),
		clipboardGroup('spreadsheet'),
		separator('home-clipboard'),
		font(),
		separator('home-font'),
		alignment(),
		separator('home-alignment'),
		numbers(),
		separator('home-numbers'),
		cells(),
		separator('home-cells'),
		group(
			'home-editing',
			_('Editing'),
			stayingTip('U'),
			[
				summing('home', keyTip('U')),
				stacked(...sorting('home')),
				smallAction('home-search', _('Search'), stayingTip('SS'), { class: 'vyxSearch' }),
			],
			{ icon: 'lc_autosum.svg' },
		),
	];
}

/** The boxes above, and a row of buttons below them. */
function font(): WidgetJSON {
	const { small } = commandItems('spreadsheet');
	// The value of vertical is the string 'false' and not a boolean, as in the other containers
	// here.
	const row = (...children: WidgetJSON[]): WidgetJSON => ({ type: 'container', vertical: 'false', children });
	// The name isn't always that of the command: the button for Color passes FontColor and so gets
	// the class vyxspan-FontColor.
	const color = (name: string) => ({ ...iconOnly, class: `vyxspan-${name}` });
	// Written out by hand because it has no command, so its text has to be given here. The part of
	// the id after the colon names the menu.
	const borders: WidgetJSON = {
		id: 'home-borders:BorderStyleMenu',
		type: 'menubutton',
		text: _('Borders'),
		accessibility: stayingTip('BO'),
		...iconOnly,
	};
	// The boxes with Grow and Shrink make the first row, and the toolbox with the buttons makes
	// the second. Bold to Strikeout have the digits 1 to 4 as tips, which leaves the letters to
	// the others on this crowded tab.
	const rows = [
		row(
			...fontBoxes('10 pt'),
			small('home-grow', 'Grow', keyTip('FG')),
			small('home-shrink', 'Shrink', keyTip('FK')),
		),
		row(
			toolbox(
				small('home-bold', 'Bold', keyTip('1')),
				small('home-italic', 'Italic', keyTip('2')),
				small('home-underline', 'Underline', keyTip('3')),
				small('home-strikeout', 'Strikeout', keyTip('4')),
				borders,
				small(
					'home-background-color:ColorPickerMenu',
					'BackgroundColor',
					keyTip('BC'),
					color('BackgroundColor'),
				),
				small('home-color:ColorPickerMenu', 'Color', keyTip('FC'), color('FontColor')),
			),
		),
	];
	// The outer container holds the two rows one above the other, so the group has a single child.
	return group('home-font', _('Font'), stayingTip('FF'), [
		{ type: 'container', vertical: 'true', children: rows },
	]);
}

function alignment(): WidgetJSON {
	const { small } = commandItems('spreadsheet');
	// The upper row places text vertically and wraps it; the lower places it horizontally and
	// merges cells. Seven of the eight buttons are given a text here, and merging is left with
	// what its command provides. The tips for aligning begin with A, so A alone must stay unused
	// on this tab.
	return group(
		'home-alignment',
		_('Alignment'),
		stayingTip('AT'),
		[
			stacked(
				[
					small('home-align-top', 'CommonAlignTop', keyTip('AT'), { text: _('Align Top') }),
					small('home-align-middle', 'CommonAlignVerticalCenter', keyTip('AM'), {
						text: _('Center Vertically'),
					}),
					small('home-align-bottom', 'CommonAlignBottom', keyTip('AB'), { text: _('Align Bottom') }),
					small('home-wrap-text', 'WrapText', keyTip('W'), { text: _('Wrap Text') }),
				],
				[
					small('home-align-left', 'CommonAlignLeft', keyTip('AL'), { text: _('Align Left') }),
					small('home-align-center', 'CommonAlignHorizontalCenter', keyTip('AC'), {
						text: _('Align Center'),
					}),
					small('home-align-right', 'CommonAlignRight', keyTip('AR'), { text: _('Align Right') }),
					small('home-merge-cells', 'ToggleMergeCells', keyTip('M')),
				],
			),
		],
		{ icon: 'lc_textalign.svg' },
	);
}

function numbers(): WidgetJSON {
	const { small, menu } = commandItems('spreadsheet');
	// Currency and percent stand above the buttons for more and fewer decimals. The tips in the
	// stack begin with N like the group's NF, so N alone must stay unused. The menu for
	// conditional formats sets hideWhenDisabled, so the group can be narrower at times.
	return group(
		'home-numbers',
		_('Number'),
		stayingTip('NF'),
		[
			menu('home-number-format:NumberFormatMenu', 'NumberFormatMenu', stayingTip('NF')),
			stacked(
				[
					small('home-currency', 'NumberFormatCurrency', keyTip('NC')),
					small('home-percent', 'NumberFormatPercent', keyTip('NP')),
				],
				[
					small('home-more-decimals', 'NumberFormatIncDecimals', keyTip('NI')),
					small('home-fewer-decimals', 'NumberFormatDecDecimals', keyTip('ND')),
				],
			),
			menu('home-conditional-format:ConditionalFormatMenu', 'ConditionalFormatMenu', stayingTip('L'), {
				hideWhenDisabled: true,
			}),
		],
		{ icon: 'lc_numberformatmenu.svg' },
	);
}

function cells(): WidgetJSON {
	// Unlike the menu function of commandItems, this one takes a finished text and no command
	// name, since these three buttons do nothing but open their menus.
	const menu = (id: string, text: string, letters: string): WidgetJSON => ({
		id,
		type: 'menubutton',
		text,
		accessibility: stayingTip(letters),
	});
	// Size has the tip O because S would be the beginning of SA, SD and SS in the Editing group.
	return group(
		'home-cells',
		_('Cells'),
		stayingTip('I'),
		[
			menu('home-insert-cells:InsertCellsMenu', _('Insert'), 'I'),
			menu('home-delete-cells:DeleteCellsMenu', _('Delete'), 'D'),
			menu('home-cell-size:CellSizeMenu', _('Size'), 'O'),
		],
		{ icon: 'lc_cellsmenu.svg' },
	);
}
