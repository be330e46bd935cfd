/** The menus of spreadsheets. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import { pageMarginOptions, tavloPageMarginCommand } from '../../menus/entries/pageMargins';
import { action, actionFor, type Item, type MenuEntry, submenu, topMenu } from './MenuEntry';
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
 * Builds the menu tree of a spreadsheet as plain data, with one function for each menu between the
 * shared first and last ones. spreadsheetMenus joins their results, and the order of its array is
 * the order of the menus. In the lists a string stands for a command, '-' divides groups, and an
 * object or a call is used where an entry needs its own id, label or submenu.
 */
const label = (command: string) => _VYX(`.vyx:${command}`, 'spreadsheet');

export function spreadsheetMenus(): MenuEntry[] {
	// The two printing entries land between Print and Close Document in the File menu. The editing
	// items go behind Find, the last shared entry, so they bring their own '-'.
	return [
		...firstMenus('spreadsheet', {
			printing: [
				action('print-active-sheet', _('Print Active Sheet')),
				action('print-all-sheets', _('Print All Sheets')),
			],
			editing: [
				'-',
				submenu('ChangesMenu', ['TraceChangeMode', 'ShowChanges', '-', 'AcceptChanges', 'CommentChange'], {
					id: 'changesmenu',
				}),
			],
			view: viewItems(),
			insert: insertItems(),
		}),
		formatMenu(),
		sheetMenu(),
		dataMenu(),
		toolsMenu(),
		...lastMenus(),
	];
}

/**
 * On a tablet zooming gives the single entry Reset Zoom, elsewhere five items with a '-' after the
 * first. The '-' behind the spread therefore has something above it in both cases.
 */
function viewItems(): Item[] {
	return [
		...zooming('spreadsheet'),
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
		'-',
		'FreezePanes',
		'FreezePanesColumn',
		'FreezePanesRow',
		'-',
		action('columnrowhighlight', _('Column/Row Highlighting')),
		'ToggleSheetGrid',
		'ToggleFormula',
	];
}

/**
 * The shapes entry is an action, yet its vyxid lets hideVyxItem find it by '.vyx:ShapesMenu' as
 * well as by its id. formattingMarks is one object made at load and also used by text documents,
 * so it must not be changed in place.
 */
function insertItems(): Item[] {
	return [
		...pictures('spreadsheet'),
		actionFor('InsertAnnotation', 'insertcomment', 'spreadsheet'),
		'InsertObjectChart',
		'InsertSparkline',
		'DataDataPilotRun',
		action('insertshape', _('Shapes ...'), { vyxid: '.vyx:ShapesMenu' }),
		{ id: 'fontworkgalleryfloater', vyx: '.vyx:FontworkGalleryFloater' },
		'DrawText',
		'VerticalText',
		'-',
		'FunctionDialog',
		'InsertCurrentDate',
		'InsertCurrentTime',
		'-',
		...links(),
		'-',
		'InsertQrCode',
		'InsertSymbol',
		formattingMarks,
		'-',
		'EditHeaderAndFooter',
	];
}

/**
 * alignments is spread into a new list because the indents follow it here; pushing them onto it
 * would alter the text menus as well.
 */
function formatMenu(): MenuEntry {
	return topMenu('format', label('FormatMenu'), 'MO', [
		characterFormats,
		submenu('TextAlign', [...alignments, '-', 'IncrementIndent', 'DecrementIndent']),
		submenu('NumberFormatMenu', ribbonMenu('NumberFormatMenu')),
		'-',
		'FormatPaintbrush',
		'ResetAttributes',
		'-',
		'FormatCellDialog',
		submenu('RowOperations', ['RowHeight', 'SetOptimalRowHeight', '-', 'HideRow', 'ShowRow']),
		submenu('ColumnOperations', ['ColumnWidth', 'SetOptimalColumnWidth', '-', 'HideColumn', 'ShowColumn']),
		'ToggleMergeCells',
		submenu('ConditionalFormatMenu', [
			'ConditionalFormatDialog',
			'ColorScaleFormatDialog',
			'DataBarFormatDialog',
			'IconSetFormatDialog',
			'CondDateFormatDialog',
			'-',
			'ConditionalFormatManagerDialog',
		]),
		'-',
		'PageFormatDialog',
		{ type: 'menu', name: _('Paper Size'), menu: paperSizes() },
		{ type: 'menu', name: _('Margins'), menu: margins() },
		{ type: 'menu', name: _('Print Ranges'), menu: ribbonMenu('MenuPrintRanges', 'printrange-') },
		'-',
		'TransformDialog',
		'FormatLine',
		'FormatArea',
	]);
}

export const paperSizes = () => ribbonMenu('MenuPageSizesTavloEntries', 'papersize-');

/**
 * The key of an option becomes part of the id, so a key `narrow` would give `pagemargins-narrow`,
 * and the entries keep the order of the keys.
 */
export function margins(): MenuEntry[] {
	return Object.entries(pageMarginOptions).map(([id, { title, details }]) => ({
		id: `pagemargins-${id}`,
		name: title,
		vyx: tavloPageMarginCommand(details),
	}));
}

function sheetMenu(): MenuEntry {
	return topMenu('sheet', _('Sheet'), 'MS', [
		'InsertRowsBefore',
		'InsertRowsAfter',
		'InsertColumnsBefore',
		'InsertColumnsAfter',
		'InsertCell',
		'-',
		'DeleteRows',
		'DeleteColumns',
		'DeleteCell',
		'Delete',
		'-',
		action('insertsheet', _('Insert Sheet at End')),
		'DuplicateSheet',
		'-',
		'AddName',
		'DefineName',
		'-',
		'SheetRightToLeft',
		'Protect',
	]);
}

/**
 * 'Menu Statistic' is spelt with a space because it is a lookup key: ribbonMenu turns a name it
 * can't find into an empty list without an error. DataDataPilotRun also stands in the Insert menu,
 * and hiding it by command takes away both.
 */
function dataMenu(): MenuEntry {
	return topMenu('data', label('DataMenu'), 'MD', [
		'DataSort',
		'SortAscending',
		'SortDescending',
		'-',
		'DataFilterAutoFilter',
		submenu('FilterMenu', [
			'DataFilterStandardFilter',
			'DataFilterSpecialFilter',
			'-',
			'DataFilterRemoveFilter',
			'DataFilterHideAutoFilter',
		]),
		'-',
		'TextToColumns',
		'Validation',
		'DataSubTotals',
		'DataConsolidate',
		submenu('GroupOutlineMenu', [
			'Group',
			'Ungroup',
			'-',
			action('foldgroup', _('Hide Details')),
			action('opengroup', _('Show Details')),
			'-',
			'AutoOutline',
			'ClearOutline',
		]),
		submenu('DataPilotMenu', ['DataDataPilotRun', 'RecalcPivotTable', 'DeletePivotTable']),
		'-',
		submenu('CellContentsMenu', ['Calculate', 'CalculateHard', 'AutomaticCalculation']),
		{
			type: 'menu',
			name: _('Statistics'),
			menu: ribbonMenu('Menu Statistic', 'statistic-'),
		},
	]);
}

/**
 * formDesign begins with its own '-', so none is written before it.
 */
function toolsMenu(): MenuEntry {
	return topMenu('tools', label('ToolsMenu'), 'MT', [
		'SpellDialog',
		'SpellOnline',
		languageMenu(),
		...toolsForAll(),
		'-',
		'GoalSeekDialog',
		'SolverDialog',
		'-',
		'AutoCorrectDlg',
		...formDesign,
		'-',
		{ id: 'runmacro', vyx: '.vyx:RunMacro' },
	]);
}
