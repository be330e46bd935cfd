/** What people use most in a text. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	brush,
	commandItems,
	fontBoxes,
	group,
	more,
	separator,
	smallAction,
	stacked,
	stayingTip,
	toolbox,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Describes the home tab as a flat list of groups and separators, with undo and redo in a plain
 * container in front. Nothing here depends on the state of the document: each call returns the
 * same structure, apart from the translated labels. Small local helpers cover the repeated shapes,
 * a horizontal row and the options for buttons without labels. Two sets of builders are in use,
 * one made for the component 'text' and one made without a component, and each button takes the
 * set that fits its command.
 */
export function homeTab(): WidgetJSON[] {
	const { small, menu } = commandItems();
	// Used for the commands that are looked up for 'text': CharBackColor, ControlCodes,
	// InsertTable and InsertPagebreak. Moving a button from one set to the other changes how its
	// command is looked up, even if the name stays the same.
	const inText = commandItems('text');
	// Lays items side by side. The flag is the string 'false', which is truthy in JavaScript, so
	// code that reads it has to compare the text. The font and paragraph groups stack two such
	// rows each.
	const row = (...items: WidgetJSON[]): WidgetJSON => ({
		type: 'container',
		vertical: 'false',
		children: items,
	});
	// One object shared by several buttons. Code that needs more options spreads it into a new
	// object, as the copy menu does, and leaves this one unchanged.
	const iconOnly = { noLabel: true };
	// color('FontColor') gives { noLabel: true, class: 'vyxspan-FontColor' }. The class name is
	// passed separately because it can differ from the command: the button for Color uses
	// FontColor.
	const color = (name: string) => ({ ...iconOnly, class: `vyxspan-${name}` });
	// Order matters inside some of the literals. The spacing menu and the CharmapControl button
	// spread a finished widget first and set command after it, so '.vyx:CharSpacing' and
	// '.vyx:InsertSymbol' win over whatever the builder put there. The paragraph group merges the
	// result of more into its options to have both the dialog and the vertical layout. The styles
	// group has no key tip of its own; the list inside it carries 'SD'.
	return [
		{
			id: 'home-do',
			type: 'container',
			vertical: 'true',
			children: [
				small('home-undo', 'Undo', keyTip('ZZ', 'ZZ')),
				small('home-redo', 'Redo', keyTip('O', 'W')),
			],
		},
		separator('home-undoredo'),
		group('home-clipboard', _('Clipboard'), stayingTip('V'), [
			menu('home-paste:PasteMenu', 'Paste', stayingTip('V'), { applyCallback: '.vyx:Paste' }),
			stacked(
				[small('home-cut', 'Cut', keyTip('X', 'X'), { type: 'customtoolitem' }), brush()],
				[
					menu('home-copy:CopyMenu', 'Copy', keyTip('C', 'C'), { ...iconOnly, applyCallback: 'copy' }),
					small('home-reset-attributes', 'ResetAttributes', keyTip('E', 'Q')),
				],
			),
		]),
		separator('home-resertattributes'),
		group(
			'home-font',
			_('Font'),
			stayingTip('FF'),
			[
				{
					type: 'container',
					vertical: 'true',
					children: [
						row(
							...fontBoxes('12 pt'),
							small('home-grow', 'Grow', keyTip('FG', 'SV')),
							small('home-shrink', 'Shrink', keyTip('FK', 'J')),
						),
						row(
							toolbox(
								small('home-bold', 'Bold', keyTip('1', '1')),
								small('home-italic', 'Italic', keyTip('2', '2')),
								small('home-underline', 'Underline', keyTip('3', '3')),
								small('home-strikeout', 'Strikeout', keyTip('4', '4')),
								small('home-subscript', 'SubScript', keyTip('5', '5')),
								small('home-superscript', 'SuperScript', keyTip('6', '6')),
								{
									...menu('home-spacing:CharSpacingMenu', 'Spacing', stayingTip('FT'), iconOnly),
									command: '.vyx:CharSpacing',
								},
								inText.small(
									'home-back-color:ColorPickerMenu',
									'CharBackColor',
									keyTip('HC'),
									color('CharBackColor'),
								),
								small('home-color:ColorPickerMenu', 'Color', keyTip('FC'), color('FontColor')),
							),
						),
					],
				},
			],
			more('.vyx:FontDialog', keyTip('MF')),
		),
		separator('home-fontcombobox'),
		group(
			'home-paragraph',
			_('Paragraph'),
			stayingTip('U', 'AA'),
			[
				row(
					toolbox(
						small('home-default-bullet', 'DefaultBullet', keyTip('U', 'AA')),
						small('home-default-numbering', 'DefaultNumbering', keyTip('N', 'GN')),
						small('home-increment-indent', 'IncrementIndent', keyTip('AI', 'ÖI')),
						small('home-decrement-indent', 'DecrementIndent', keyTip('AO', 'PI')),
						inText.small('home-control-codes', 'ControlCodes', keyTip('FM', 'FM')),
						small('home-para-left-to-right', 'ParaLeftToRight', keyTip('TL', 'EB')),
						small('home-para-right-to-left', 'ParaRightToLeft', keyTip('TR')),
					),
				),
				row(
					toolbox(
						small('home-left-para', 'LeftPara', keyTip('AL', 'AL')),
						small('home-center-para', 'CenterPara', keyTip('AC', 'RZ')),
						small('home-right-para', 'RightPara', keyTip('AR', 'RE')),
						small('home-justify-para', 'JustifyPara', keyTip('AJ', 'OL')),
						menu('home-line-spacing:LineSpacingMenu', 'LineSpacing', stayingTip('K'), iconOnly),
						small(
							'home-background-color:ColorPickerMenu',
							'BackgroundColor',
							keyTip('BC'),
							color('BackgroundColor'),
						),
					),
				),
			],
			{ vertical: 'true', ...more('.vyx:ParagraphDialog', keyTip('MP')) },
		),
		// The server knows the styles.
		group(
			'home-stylesview-group',
			_('Styles'),
			undefined,
			[
				{
					id: 'stylesview-iconview-list',
					type: 'iconviewlist',
					accessibility: stayingTip('SD'),
					children: [
						{
							id: 'stylesview',
							type: 'iconview',
							vertical: 'false',
							allowNoSelection: true,
							aria: { label: _('Styles') },
						},
					],
				},
			],
			{ icon: 'lc_styleapply.svg' },
		),
		group(
			'home-insert',
			_('Insert'),
			stayingTip('IT'),
			[
				toolbox(
					inText.menu('home-insert-table:InsertTableMenu', 'InsertTable', stayingTip('IT'), iconOnly),
					menu('home-insert-graphic:InsertImageMenu', 'InsertGraphic', keyTip('IG'), iconOnly),
				),
				toolbox(inText.small('home-insert-page-break', 'InsertPagebreak', keyTip('IP')), {
					...small('CharmapControl', 'CharmapControl', stayingTip('IS'), { class: 'vyxCharmapControl' }),
					command: '.vyx:InsertSymbol',
				}),
			],
			{ vertical: 'true' },
		),
		separator('home-charmapcontrol'),
		group('home-find-n-filter', _('Search'), stayingTip('SS', 'SS'), [
			stacked(smallAction('home-search', _('Search'), stayingTip('SS', 'SS'), { class: 'vyxSearch' }), {
				id: 'home-search-dialog',
				type: 'toolitem',
				command: '.vyx:SearchDialog?InitialFocusReplace:bool=true',
				text: _('Replace'),
				accessibility: stayingTip('FD', 'US'),
			}),
		]),
	];
}
