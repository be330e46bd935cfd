/** The menus of text documents. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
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
 * Assembles the menu bar of a text document: the shared first menus, then Format, References,
 * Table, Form and Tools, then the shared last ones. The builders below keep no state, but some
 * read window flags, so a flag that changes later shows only in menus built after that. Labels
 * come through three helpers: label asks for a command's name in text documents, global asks
 * without a type, and named takes any text.
 */
export function textMenus(): MenuEntry[] {
	// Without printing items the File menu goes straight from Print to Close Document.
	return [
		...firstMenus('text', {
			editing: ['-', changes(), '-', 'GotoPage'],
			view: viewItems(),
			insert: insertItems(),
		}),
		formatMenu(),
		referencesMenu(),
		tableMenu(),
		formMenu(),
		toolsMenu(),
		...lastMenus(),
	];
}

/**
 * textMenus is hoisted, but this constant and those below are set only while the module loads.
 * Calling textMenus before that is done would throw a ReferenceError.
 */
const label = (command: string) => _VYX(`.vyx:${command}`, 'text');

/** A command under another name than its own. */
const named = (name: string, command: string, more?: MenuEntry): MenuEntry => ({
	name,
	vyx: `.vyx:${command}`,
	...more,
});

/** Called the same in all types of documents. */
const global = (command: string, more?: MenuEntry) => named(_VYX(`.vyx:${command}`), command, more);

function changes(): MenuEntry {
	// Gives a command an action id of its own and keeps the command beside it:
	// 'AcceptAllTrackedChanges' becomes the action 'acceptalltrackedchanges' with vyx
	// '.vyx:AcceptAllTrackedChanges'. Hiding can then find the entry by either name.
	const all = (id: string, command: string) => action(id, label(command), { vyx: `.vyx:${command}` });
	return submenu(
		'ChangesMenu',
		[
			'TrackChanges',
			action('comparechanges', _('Compare Changes')),
			'ShowTrackedChanges',
			'-',
			'AcceptTrackedChanges',
			'AcceptTrackedChange',
			'AcceptTrackedChangeToNext',
			all('acceptalltrackedchanges', 'AcceptAllTrackedChanges'),
			'RejectTrackedChange',
			'RejectTrackedChangeToNext',
			all('rejectalltrackedchanges', 'RejectAllTrackedChanges'),
			'ReinstateTrackedChange',
			'PreviousTrackedChange',
			'NextTrackedChange',
		],
		{ id: 'changesmenu' },
	);
}

/**
 * The property deck is shown under the plain name of the sidebar, so its label comes from
 * '.vyx:Sidebar' and not from the command it runs.
 */
function viewItems(): Item[] {
	return [
		...zooming('text'),
		'-',
		action('toggleuimode', _('Toggle UI Mode')),
		action('multipageview', _('Multi Page View')),
		action('showruler', _('Show Ruler')),
		action('showstatusbar', _('Show Status Bar')),
		action('togglemenubar', _('Hide Menu Bar')),
		...darkness,
		named(_VYX('.vyx:Sidebar'), 'SidebarDeck.PropertyDeck', { id: 'view-sidebar-property-deck' }),
		named(_('Style List'), 'SidebarDeck.StyleListDeck'),
		{ id: 'navigator', vyx: '.vyx:Navigator' },
		'-',
		actionFor('ShowAnnotations', 'showannotations', 'text'),
		actionFor('ShowResolvedAnnotations', 'showresolved', 'text'),
		'ControlCodes',
		{ id: 'showboundaries', vyx: '.vyx:ShowBoundaries' },
	];
}

/**
 * The header submenu starts with one disabled entry, whose command is '.vyx:InsertPageHeader?'
 * with nothing after the question mark. Its id and the '_ALL_' tag tell it apart from the page
 * styles that join it.
 */
function insertItems(): Item[] {
	/** The styles of the pages join the entry for all of them. */
	const all = (id: string, command: string) =>
		submenu(command, [named(_('All'), `${command}?`, { id, disabled: true, tag: '_ALL_' })]);
	// The label of the column break is asked for as in spreadsheets, while the command stays the
	// same.
	return [
		...pictures('text'),
		actionFor('InsertAnnotation', 'insertcomment', 'text'),
		'InsertObjectChart',
		action('insertshape', _('Shapes ...'), { vyxid: '.vyx:ShapesMenu' }),
		global('FontworkGalleryFloater', { id: 'fontworkgalleryfloater' }),
		global('DrawText'),
		'InsertFrame',
		global('VerticalText'),
		'-',
		{ id: 'insertsection', vyx: '.vyx:InsertSection' },
		{ id: 'pagenumberwizard', vyx: '.vyx:PageNumberWizard' },
		submenu('InsertFieldCtrl', fields),
		submenu('InsertHeaderFooterMenu', [
			all('insertheader', 'InsertPageHeader'),
			all('insertfooter', 'InsertPageFooter'),
		]),
		'InsertFootnote',
		'InsertEndnote',
		'-',
		'InsertPagebreak',
		'InsertBreak',
		named(_VYX('.vyx:InsertColumnBreak', 'spreadsheet'), 'InsertColumnBreak'),
		'-',
		...links(),
		'-',
		'InsertQrCode',
		'InsertSymbol',
		'InsertObjectQuenMath',
		formattingMarks,
	];
}

// biome-ignore format: as they stand together in the menu
const fields = [
	'InsertPageNumberField', 'InsertPageCountField', 'InsertDateField', 'InsertTimeField', 'InsertTitleField',
	'InsertAuthorField', 'InsertTopicField', '-',
	'InsertField',
];

// biome-ignore format: as above
const spacing = [
	'SpacePara1', 'SpacePara115', 'SpacePara15', 'SpacePara2', '-',
	'ParaspaceIncrease', 'ParaspaceDecrease', '-',
	'IncrementIndent', 'DecrementIndent',
];

function formatMenu(): MenuEntry {
	// A menu given as a bare object needs finished entries, so entries converts the two names;
	// submenu accepts the strings themselves. The indents stand under spacing here, so alignments
	// is used as it is.
	return topMenu('format', label('FormatMenu'), 'MO', [
		characterFormats,
		{ type: 'menu', name: _('Text Orientation'), menu: entries('ParaLeftToRight', 'ParaRightToLeft') },
		submenu('FormatSpacingMenu', spacing),
		submenu('TextAlign', alignments),
		submenu('FormatBulletsMenu', ribbonMenu('FormatBulletsMenu')),
		'-',
		'FormatPaintbrush',
		'ResetAttributes',
		'-',
		'FontDialog',
		'ParagraphDialog',
		'SidebarDeck.StyleListDeck',
		'OutlineBullet',
		'ThemeDialog',
		'-',
		'PageDialog',
		'TitlePageDialog',
		'FormatColumns',
		'Watermark',
		'EditRegion',
		'-',
		'TransformDialog',
		'FormatLine',
		'FormatArea',
		'NameGroup',
		'ObjectTitleDescription',
		'-',
		// For formulas
		'ChangeFont',
		'ChangeFontSize',
		'ChangeDistance',
		'ChangeAlignment',
	]);
}

function referencesMenu(): MenuEntry {
	// The citation entries are built in any case and only marked: with zoteroEnabled unset, all
	// eight, separators included, are copied with hidden set to true.
	return topMenu('references', _('References'), 'MR', [
		named(label('IndexesMenu'), 'InsertMultiIndex'),
		'InsertIndexesEntry',
		named(_('Update Index'), 'UpdateCurIndex'),
		'-',
		'InsertFootnote',
		'InsertEndnote',
		'FootnoteDialog',
		'-',
		'InsertBookmark',
		'InsertReferenceField',
		...citations().map((entry) => ({ ...entry, hidden: !window.zoteroEnabled })),
	]);
}

function citations(): MenuEntry[] {
	// The separators are objects and not '-', since the caller spreads each entry, and a spread
	// string would become an object of its characters.
	return [
		{ type: 'separator', id: 'zoteroseparator' },
		action('zoteroaddeditcitation', _('Add Citation')),
		action('zoteroaddnote', _('Add Citation Note')),
		action('zoteroaddeditbibliography', _('Add Bibliography')),
		{ type: 'separator', id: 'zoteroseparator2' },
		action('zoterorefresh', _('Refresh Citations')),
		action('zoterounlink', _('Unlink Citations')),
		action('zoterosetdocprefs', _('Citation Preferences'), { iosapp: false }),
	];
}

/**
 * The label for automatic fitting is asked for without a document type and handed to submenu
 * explicitly.
 */
function tableMenu(): MenuEntry {
	return topMenu('table', label('TableMenu'), 'MB', [
		'InsertTable',
		submenu('TableInsertMenu', [
			'InsertRowsBefore',
			'InsertRowsAfter',
			'-',
			'InsertColumnsBefore',
			'InsertColumnsAfter',
		]),
		submenu('TableDeleteMenu', ['DeleteRows', 'DeleteColumns', 'DeleteTable']),
		submenu('TableSelectMenu', ['SelectTable', 'EntireRow', 'EntireColumn', 'EntireCell']),
		'SplitCell',
		'MergeCells',
		submenu(
			'TableAutoFitMenu',
			[
				'SetMinimalRowHeight',
				'SetOptimalRowHeight',
				'DistributeRows',
				'-',
				'SetMinimalColumnWidth',
				'SetOptimalColumnWidth',
				'DistributeColumns',
			],
			{ name: _VYX('.vyx:TableAutoFitMenu') },
		),
		'-',
		'Protect',
		'UnsetCellsReadOnly',
		'-',
		action('tablestyles', _('Table Styles...')),
		'TableDialog',
	]);
}

/**
 * formDesign starts with a '-', which sets Design Mode apart from the content controls.
 */
function formMenu(): MenuEntry {
	return topMenu('form', label('FormatFormMenu'), 'MM', [
		named(_('Insert Rich Text'), 'InsertContentControl'),
		named(_('Insert Checkbox'), 'InsertCheckboxContentControl'),
		named(_('Insert Dropdown'), 'InsertDropdownContentControl'),
		named(_('Insert Picture'), 'InsertPictureContentControl'),
		named(_('Insert Date'), 'InsertDateContentControl'),
		named(_('Properties'), 'ContentControlProperties'),
		...formDesign,
	]);
}

function toolsMenu(): MenuEntry {
	const translation = { vyx: '.vyx:Translate', hideWhenDisabled: true };
	// Translation is left out altogether unless its flag is set at this moment; when present, it
	// may still vanish while its command is disabled. FootnoteDialog stands in the References menu
	// too, so hiding it by command affects both.
	return topMenu('tools', label('ToolsMenu'), 'MT', [
		'SpellingAndGrammarDialog',
		'SpellOnline',
		...(window.translationEnabled ? [translation] : []),
		'ThesaurusDialog',
		languageMenu(),
		'WordCountDialog',
		...toolsForAll(),
		'SidebarDeck.A11yCheckDeck',
		'-',
		submenu('AutoFormatMenu', [
			'OnlineAutoFormat',
			'AutoFormatApply',
			'AutoFormatRedlineApply',
			'-',
			'AutoCorrectDlg',
		]),
		'-',
		'ChapterNumberingDialog',
		'LineNumberingDialog',
		'FootnoteDialog',
		'-',
		global('RunMacro', { id: 'runmacro' }),
	]);
}
