/** The menus of presentations, and those that drawings have too. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { DocumentType } from '../../../protocol/session';
import { Styles } from '../../menus/Styles';
import { action, actionFor, entries, type Item, type MenuEntry, submenu, topMenu } from './MenuEntry';
import {
	alignments,
	characterFormats,
	darkness,
	firstMenus,
	formattingMarks,
	formDesign,
	languageMenu,
	lastMenus,
	links,
	pictures,
	ribbonMenu,
	toolsForAll,
	zooming,
} from './sharedMenus';

/**
 * Describes the menus of presentations as data, and lends drawings the parts that both have.
 * `presentationMenus` hands its view, insert and printing items to `firstMenus`, then adds the
 * menus for format, slides, tables, slide show and tools. The exported helpers build new lists for
 * each caller; some take the document's type or extra items to fit it. `label` names commands as
 * presentations do, also in the format, table and tools menus that drawings borrow.
 */
const label = (command: string) => _VYX(`.vyx:${command}`, 'presentation');

export function presentationMenus(): MenuEntry[] {
	// The ids of the slide show actions stand in `showActions` too, which lets a view that doesn't
	// edit keep them unless the host disables presentations. A new way to present has to be added
	// in both places. The name given to `AttributePageSize` replaces the label of its command.
	return [
		...firstMenus('presentation', {
			printing: [action('print-notespages', _('Print Notes Pages'))],
			view: [
				...barsAndPanes('presentation'),
				'-',
				'NormalMultiPaneGUI',
				'NotesMode',
				'SlideMasterPage',
				{
					type: 'menu',
					name: _('Notes Pane'),
					menu: [
						action('notespanelbottom', _('Below the Slide')),
						action('notespanelhandout', _('As Notes Page')),
						action('notespanelhidden', _('Hidden')),
					],
				},
			],
			insert: [
				...objects('presentation'),
				'-',
				action('insertmultimedia', _('Local Multimedia...')),
				action('remotemultimedia', _('Multimedia...')),
				'-',
				'HeaderAndFooter',
			],
		}),
		objectFormats([
			'SlideSetup',
			submenu('AttributePageSize', ribbonMenu('SlideSizeMenu'), { name: _('Slide Size') }),
		]),
		slideMenu(),
		slideTableMenu(),
		topMenu('slideshow', _('Slide Show'), 'MD', [
			action('fullscreen-presentation', _('Full Screen Presentation')),
			action('presentation-currentslide', _('Present Current Slide')),
			action('present-in-window', _('Present in Window')),
			'-',
			action('presentation-in-console', _('Presenter Console')),
		]),
		slideToolsMenu(),
		...lastMenus(),
	];
}

function slideMenu(): MenuEntry {
	// Slides are pages to the engine: the labels come from slide commands such as `InsertSlide`,
	// while `vyxid` names `InsertPage`, so hiding the page command hides the action. Renaming is
	// no action but sends `RenamePage` itself, under the label of `RenameSlide`.
	return topMenu('slide', _('Slide'), 'MS', [
		action('insertpage', label('InsertSlide'), { vyxid: '.vyx:InsertPage' }),
		action('duplicatepage', label('DuplicateSlide'), { vyxid: '.vyx:DuplicatePage' }),
		{ name: label('RenameSlide'), vyx: '.vyx:RenamePage' },
		action('importslides', _('Import Slides...')),
		action('updateslidelinks', _('Update Linked Slides')),
		action('deletepage', label('DeleteSlide'), { vyxid: '.vyx:DeletePage' }),
		'-',
		submenu('AssignLayout', layouts, { name: _('Layout') }),
		{ name: _('Add Section'), vyx: '.vyx:AddSlideSection' },
		action('overview', _('Overview'), { vyxid: '.vyx:InsertCanvasSlide' }),
		'-',
		actionFor('ShowSlide', 'showslide', 'presentation'),
		actionFor('HideSlide', 'hideslide', 'presentation'),
		'-',
		action('selectbackground', _('Background Image...')),
		action('videobackground', _('Background Video...')),
		'-',
		action('transitiondeck', label('SlideChangeWindow')),
		action('animationdeck', label('CustomAnimation')),
		'MasterSlidesPanel',
		action('cleanupdeck', _('Clean Up')),
		'-',
		'InsertMasterPage',
		'RenameMasterPage',
		'CloseMasterView',
	]);
}

/**
 * The layout's id becomes an argument within the command: an id of 3 gives
 * `.vyx:AssignLayout?WhatLayout:long=3`. The list is made once, when the module loads, and its
 * names are those that `Styles` has at that moment. `slideMenu` can stand above it because it
 * reads the list only when called.
 */
const layouts: MenuEntry[] = Styles.slidraLayout.map(({ id, translatedName }) => ({
	name: translatedName,
	vyx: `.vyx:AssignLayout?WhatLayout:long=${id}`,
}));

// --- Of drawings too

export function barsAndPanes(docType: DocumentType): Item[] {
	// The name of `toggleuimode` is a placeholder on the page, where `_getLabel` puts the view to
	// switch to in its stead. The sidebar entry borrows the label of `.vyx:Sidebar` but sends the
	// command for its property deck.
	return [
		...zooming(docType),
		'-',
		action('toggleuimode', _('Toggle UI Mode')),
		action('showstatusbar', _('Show Status Bar')),
		action('togglemenubar', _('Hide Menu Bar')),
		...darkness,
		{
			id: 'view-sidebar-property-deck',
			name: _VYX('.vyx:Sidebar'),
			vyx: '.vyx:SidebarDeck.PropertyDeck',
		},
		{ id: 'navigator', vyx: '.vyx:Navigator' },
		'-',
		'GridVisible',
		'GridUse',
	];
}

/** What can be put on a slide. */
export function objects(docType: DocumentType): Item[] {
	// The type only reaches the pictures and the label of the comment; the other items are alike
	// for presentations and drawings.
	return [
		...pictures(docType),
		actionFor('InsertAnnotation', 'insertcomment', docType),
		'InsertTable',
		'InsertObjectChart',
		action('insertshape', _('Shapes ...'), { vyxid: '.vyx:ShapesMenu' }),
		{ id: 'fontworkgalleryfloater', vyx: '.vyx:FontworkGalleryFloater' },
		action('inserttextbox', _VYX('.vyx:Text'), { vyxid: '.vyx:Text' }),
		'VerticalText',
		'-',
		...links(),
		'-',
		'InsertQrCode',
		'InsertSymbol',
		formattingMarks,
	];
}

// biome-ignore format: as they stand together in the menu
const spacing = [
	'SpacePara1', 'SpacePara15', 'SpacePara2', '-',
	'ParaspaceIncrease', 'ParaspaceDecrease', '-',
	'IncrementIndent', 'DecrementIndent',
];

/**
 * `ofPage` comes right after the paragraph dialog and before a separator: `PageSetup` for
 * drawings, slide setup and slide size for presentations. An empty list would leave no doubled
 * separator.
 */
export function objectFormats(ofPage: Item[]): MenuEntry {
	// `Combine` is both the command of a submenu and the first item in it. Without a name of its
	// own the submenu would be called the same as that item.
	return topMenu('format', label('FormatMenu'), 'MO', [
		characterFormats,
		submenu('FormatSpacingMenu', spacing),
		submenu('TextAlign', alignments),
		submenu('FormatBulletsMenu', ['DefaultBullet', 'DefaultNumbering', '-', 'OutlineBullet']),
		'-',
		'FormatPaintbrush',
		'SetDefault',
		'-',
		'FontDialog',
		'ParagraphDialog',
		...ofPage,
		'-',
		submenu('ArrangeMenu', ['BringToFront', 'Forward', 'Backward', 'SendToBack']),
		submenu('RotateMenu', ['FlipHorizontal', 'FlipVertical']),
		submenu('ObjectAlign', [
			'ObjectAlignLeft',
			'AlignCenter',
			'ObjectAlignRight',
			'-',
			'AlignUp',
			'AlignMiddle',
			'AlignDown',
		]),
		submenu('GroupMenu', ['FormatGroup', 'FormatUngroup', '-', 'EnterGroup', 'LeaveGroup']),
		submenu('ConvertMenu', ribbonMenu('ConvertShapeMenu')),
		submenu('Combine', ['Combine', 'Merge', 'Substract', 'Intersect'], { name: _('Combine Shapes') }),
		'-',
		'TransformDialog',
		'FormatLine',
		'FormatArea',
		'NameGroup',
		'ObjectTitleDescription',
	]);
}

export function slideTableMenu(): MenuEntry {
	return topMenu('table', label('TableMenu'), 'MB', [
		'InsertTable',
		'-',
		'InsertRowsBefore',
		'InsertRowsAfter',
		'InsertColumnsBefore',
		'InsertColumnsAfter',
		'-',
		'DeleteRows',
		'DeleteColumns',
		'DeleteTable',
		'-',
		'SelectTable',
		'EntireRow',
		'EntireColumn',
		'-',
		'MergeCells',
		'SplitCell',
		'DistributeRows',
		'DistributeColumns',
		'-',
		'TableDialog',
	]);
}

// biome-ignore format: as they stand together in the menu
const formControls = (): Item[] => [
	'Pushbutton', 'CheckBox', 'RadioButton', { name: _('Text Box'), vyx: '.vyx:Edit' }, 'ListBox', 'ComboBox', 'Label',
	'GroupBox', '-',
	'DateField', 'TimeField', 'NumericField', 'CurrencyField', 'FormattedField', 'PatternField', '-',
	'FileControl', 'Imagebutton', 'ImageControl', 'ScrollBar', 'SpinButton',
];

export function slideToolsMenu(): MenuEntry {
	// `entries` doesn't look into the `menu` of an object, so the form controls need a call of
	// their own to turn their strings into entries. `submenu` would do that itself, but it wants a
	// command, and this menu has just a name and an id. `formControls` is a function so that its
	// translated label is looked up at each call.
	return topMenu('tools', label('ToolsMenu'), 'MT', [
		'SpellDialog',
		'SpellOnline',
		'ThesaurusDialog',
		languageMenu(),
		...toolsForAll(),
		'SidebarDeck.A11yCheckDeck',
		'-',
		'AutoCorrectDlg',
		...formDesign,
		{ type: 'menu', id: 'formcontrols', name: _('Form'), menu: entries(...formControls()) },
		'-',
		{ id: 'runmacro', vyx: '.vyx:RunMacro' },
	]);
}
