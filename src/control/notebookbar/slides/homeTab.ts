/** What people use most on slides and in drawings. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	commandItems,
	designModeSwitch,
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
import { clipboardGroup, undoing } from '../sharedGroups';
import { arrangeRows } from '../text/objectPlacement';
import { deletion, hiding, isPresentation, labelOf, newSlide } from './slideItems';

const iconOnly = { noLabel: true };
/**
 * For example, color('FontColor') gives { noLabel: true, class: 'vyxspan-FontColor' }.
 */
const color = (name: string) => ({ ...iconOnly, class: `vyxspan-${name}` });

export function homeTab(): WidgetJSON[] {
	// The order here is the order on the page. The group for slides is there for drawings too,
	// with fewer buttons. Search stands without a group, and the list from designModeSwitch is
	// spread after it.
	return [
		undoing('presentation'),
		separator('home-undoredo'),
		clipboardGroup('presentation'),
		separator('home-clipboard'),
		slides(),
		separator('home-slides'),
		font(),
		separator('home-font'),
		paragraph(),
		separator('home-paragraph'),
		drawing(),
		separator('home-drawing'),
		smallAction('home-search', _('Search'), stayingTip('SS'), { class: 'vyxSearch' }),
		...designModeSwitch(),
	];
}

function slides(): WidgetJSON {
	const { small, menu } = commandItems('presentation');
	// Made once for both cases below, as just one of them uses it. The command is DuplicatePage in
	// both, and labelOf picks the text.
	const duplicate = small('home-duplicate-page', 'DuplicatePage', keyTip('DU'), {
		text: labelOf('DuplicateSlide', 'DuplicatePage'),
	});
	// A presentation gets a layout menu and two rows with hiding and sections; a drawing gets new
	// page, duplicate and delete. The rows are arrays in the first case and single widgets in the
	// second, where each widget is a row. What hiding returns is a list, so it is spread into the
	// row, and its buttons have the tips HS and SH.
	const children = isPresentation()
		? [
				newSlide('home', 'I'),
				menu('home-layout:ChangeSlideLayoutMenu', 'AssignLayout', stayingTip('Y'), {
					text: _('Layout'),
					icon: 'lc_changelayout.svg',
				}),
				stacked(
					[duplicate, ...hiding('home', 'small', { hide: 'HS', show: 'SH' })],
					[
						deletion('home', keyTip('DE')),
						small('home-add-section', 'AddSlideSection', keyTip('SE'), { text: _('Add Section') }),
					],
				),
			]
		: [newSlide('home', 'I'), stacked(duplicate, deletion('home', keyTip('DE')))];
	return group('home-slides', isPresentation() ? _('Slides') : _('Pages'), stayingTip('I'), children, {
		icon: 'lc_insertpage.svg',
	});
}

/** The boxes above, and a row of buttons below them. */
function font(): WidgetJSON {
	const { small, menu } = commandItems('presentation');
	const row = (...children: WidgetJSON[]): WidgetJSON => ({ type: 'container', vertical: 'false', children });
	// The first row has the boxes, the second the toolbox, where 1 to 6 are the tips from Bold to
	// SuperScript. The spacing menu is made from the name Spacing, and then its command is
	// replaced by .vyx:CharSpacing. The command must stay after the spread, or the one from menu
	// would win.
	const rows = [
		row(
			...fontBoxes('18 pt'),
			small('home-grow', 'Grow', keyTip('FG')),
			small('home-shrink', 'Shrink', keyTip('FK')),
		),
		row(
			toolbox(
				small('home-bold', 'Bold', keyTip('1')),
				small('home-italic', 'Italic', keyTip('2')),
				small('home-underline', 'Underline', keyTip('3')),
				small('home-strikeout', 'Strikeout', keyTip('4')),
				small('home-subscript', 'SubScript', keyTip('5')),
				small('home-superscript', 'SuperScript', keyTip('6')),
				{
					...menu('home-spacing:CharSpacingMenu', 'Spacing', stayingTip('FT'), iconOnly),
					command: '.vyx:CharSpacing',
				},
				small('home-back-color:ColorPickerMenu', 'CharBackColor', keyTip('HC'), color('CharBackColor')),
				small('home-color:ColorPickerMenu', 'Color', keyTip('FC'), color('FontColor')),
			),
		),
	];
	// What more returns is spread into the options after the icon, so that one object holds both.
	return group(
		'home-font',
		_('Font'),
		stayingTip('FF'),
		[{ type: 'container', vertical: 'true', children: rows }],
		{ icon: 'lc_fontdialog.svg', ...more('.vyx:FontDialog', stayingTip('MF')) },
	);
}

/**
 * The group mixes plain command buttons with those from align, whose actions can also move a
 * selected object.
 */
function paragraph(): WidgetJSON {
	const { small, menu } = commandItems('presentation');
	/** What is selected moves on its page, unless it is a text that is being written. */
	const align = (name: string, letters: string) =>
		smallAction(`home-${name.toLowerCase()}`, _VYX(`.vyx:${name}`), keyTip(letters), {
			command: name.toLowerCase(),
			stateCommand: `.vyx:${name}`,
		});
	// For example, align('LeftPara', 'AL') gives the id home-leftpara and the action leftpara,
	// with its state from .vyx:LeftPara. JustifyPara doesn't go through align, since justifying
	// has a meaning for text alone. The tips AL, AC, AR, AJ, AI and AO share their first letter,
	// so A alone must stay unused on this tab. The group has the tip U of its first button.
	return group(
		'home-paragraph',
		_('Paragraph'),
		stayingTip('U'),
		[
			stacked(
				[
					small('home-default-bullet', 'DefaultBullet', keyTip('U')),
					small('home-default-numbering', 'DefaultNumbering', keyTip('N')),
					small('home-increment-indent', 'IncrementIndent', keyTip('AI')),
					small('home-decrement-indent', 'DecrementIndent', keyTip('AO')),
				],
				[
					align('LeftPara', 'AL'),
					align('CenterPara', 'AC'),
					align('RightPara', 'AR'),
					small('home-justify-para', 'JustifyPara', keyTip('AJ')),
					menu('home-line-spacing:LineSpacingMenu', 'LineSpacing', stayingTip('K'), iconOnly),
				],
			),
		],
		{ icon: 'lc_defaultbullet.svg', ...more('.vyx:ParagraphDialog', stayingTip('MP')) },
	);
}

function drawing(): WidgetJSON {
	const { small, menu } = commandItems('presentation');
	// Two rows are taken from arrangeRows, with home as the first argument like the prefix of the
	// other ids on this tab. They are arrays, so they can be lengthened below.
	const [front, back] = arrangeRows('home', 'presentation');
	// The fill colour ends the upper row and the line colour the lower, so the two stand near each
	// other. The shapes menu is the same InsertShapesMenu as on the Insert tab of sheets, under an
	// id that begins with home-. Its text is given here, as the command behind it is BasicShapes.
	return group(
		'home-drawing',
		_('Drawing'),
		stayingTip('G'),
		[
			menu('home-shapes:InsertShapesMenu', 'BasicShapes', stayingTip('G'), { text: _('Shapes') }),
			stacked(
				[...front, small('home-fill-color:ColorPickerMenu', 'FillColor', keyTip('FI'), iconOnly)],
				[...back, small('home-line-color:ColorPickerMenu', 'XLineColor', keyTip('LC'), iconOnly)],
			),
		],
		{ icon: 'lc_insertshape.svg' },
	);
}
