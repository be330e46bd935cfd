/** The menus of spreadsheets. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { hasHtmlPopup } from './htmlPopups';
import { commandEntries, type Menu, separator } from './menuEntries';

/**
 * The function goes into the command as an argument: 'average' gives
 * `.vyx:AutoSum?Function:string=average`. The entry for the plain sum is written out in
 * AutoSumMenu instead, because it sends the command without an argument.
 */
const autoSum = (text: string, name: string): DropdownEntry => ({
	text,
	vyx: `.vyx:AutoSum?Function:string=${name}`,
});

/**
 * Makes a submenu named by `text`, with one entry for each pair. The number of the pair goes into
 * the command, so 2 gives `.vyx:ConditionalFormatEasy?FormatRule:short=2`. Every submenu made here
 * ends with the way to the dialog, so the lists don't bring that entry themselves.
 */
const rules = (text: string, list: [text: string, rule: number][]): DropdownEntry => ({
	text,
	items: [
		...list.map(([text, rule]) => ({ text, vyx: `.vyx:ConditionalFormatEasy?FormatRule:short=${rule}` })),
		separator(),
		{ text: _('More highlights...'), vyx: '.vyx:ConditionalFormatDialog' },
	],
});

/** Its choices are answers to the dialog of that command. */
const gallery = (id: string, text: string, command: string): DropdownEntry => ({
	id,
	text,
	// A function, because the entry is built once on loading while the state of the command
	// changes later. The state is only looked up when there is a popup for the id. The entry, this
	// check and the html item share that one id.
	isEnabled: () => hasHtmlPopup(id) && app.map.stateChangeHandler.statusOf(command).isEnabled,
	items: [{ type: 'html', htmlId: id }],
});

/**
 * The order of the pairs is the order in the menu, and the numbers follow their own: the first
 * three are 2, 1 and 0. A pair can move freely, but its text and its number have to stay together.
 */
const conditionalFormat = [
	rules(_('Highlight cells with'), [
		[_('Values greater than...'), 2],
		[_('Values less than...'), 1],
		[_('Values equal to...'), 0],
		[_('Values between...'), 6],
		[_('Values duplicate...'), 8],
		[_('Containing text...'), 23],
	]),
	rules(_('Top/Bottom Rules'), [
		[_('Top N elements...'), 11],
		[_('Top N percent...'), 13],
		[_('Bottom N elements...'), 12],
		[_('Bottom N percent...'), 14],
		[_('Above Average...'), 15],
		[_('Below Average...'), 16],
	]),
	separator(),
	gallery('scaleset', _('Color Scale'), '.vyx:ColorScaleFormatDialog'),
	gallery('databarset', _('Data Bar'), '.vyx:DataBarFormatDialog'),
	gallery('iconset', _('Icon Set'), '.vyx:IconSetFormatDialog'),
	...commandEntries('spreadsheet', ['.vyx:CondDateFormatDialog', '-', '.vyx:ConditionalFormatManagerDialog']),
];

const statistics = [
	'.vyx:SamplingDialog',
	'.vyx:DescriptiveStatisticsDialog',
	'.vyx:AnalysisOfVarianceDialog',
	'.vyx:CorrelationDialog',
	'.vyx:CovarianceDialog',
	'.vyx:ExponentialSmoothingDialog',
	'.vyx:MovingAverageDialog',
	'.vyx:RegressionDialog',
	'.vyx:TTestDialog',
	'.vyx:FTestDialog',
	'.vyx:ZTestDialog',
	'.vyx:ChiSquareTestDialog',
	'.vyx:FourierAnalysisDialog',
	'.vyx:PrincipalComponentAnalysisDialog',
];

const printRanges = [
	'.vyx:DefinePrintArea',
	'.vyx:AddPrintArea',
	'.vyx:EditPrintArea',
	'.vyx:DeletePrintArea',
];

/**
 * Apart from the decimals, because the menu gives each entry of this list a `checked` member and
 * leaves those of the other list as they are.
 */
const numberFormats = [
	'.vyx:NumberFormatStandard',
	'.vyx:NumberFormatDecimal',
	'.vyx:NumberFormatThousands',
	'.vyx:NumberFormatPercent',
	'.vyx:NumberFormatCurrency',
	'.vyx:NumberFormatDate',
	'.vyx:NumberFormatTime',
	'.vyx:NumberFormatScientific',
];

const decimals = ['.vyx:NumberFormatIncDecimals', '.vyx:NumberFormatDecDecimals'];

/**
 * No '-' at the end: InsertCellsMenu adds a separator of its own before the entry for a new sheet.
 */
const insertCells = [
	'.vyx:InsertRowsBefore',
	'.vyx:InsertRowsAfter',
	'-',
	'.vyx:InsertColumnsBefore',
	'.vyx:InsertColumnsAfter',
	'-',
	'.vyx:InsertCell',
];

const deleteCells = ['.vyx:DeleteRows', '.vyx:DeleteColumns', '-', '.vyx:DeleteCell'];

/**
 * The heights and widths also stand in MenuRowHeight and MenuColumnWidth, which have their own
 * short lists. A change to one of those four commands has to be made there too.
 */
const cellSizes = [
	'.vyx:RowHeight',
	'.vyx:SetOptimalRowHeight',
	'.vyx:HideRow',
	'.vyx:ShowRow',
	'-',
	'.vyx:ColumnWidth',
	'.vyx:SetOptimalColumnWidth',
	'.vyx:HideColumn',
	'.vyx:ShowColumn',
];

/**
 * Pairs of a menu's name and its entries. The names are plain keys and follow no single pattern
 * ('Menu Statistic' has a space, 'Print' has no suffix), so they have to be kept letter for
 * letter. The texts are translated once, while the module loads; what may change later has to be a
 * function or a getter.
 */
export const sheetMenus: Menu[] = [
	[
		'NumberFormatMenu',
		[
			...commandEntries('spreadsheet', numberFormats).map((entry) => ({ ...entry, checked: false })),
			separator(),
			...commandEntries('spreadsheet', decimals),
		],
	],
	[
		'InsertCellsMenu',
		[
			...commandEntries('spreadsheet', insertCells, true),
			separator(),
			{ text: _('Insert Sheet at End'), action: 'insertsheet' },
		],
	],
	['DeleteCellsMenu', commandEntries('spreadsheet', deleteCells, true)],
	['CellSizeMenu', commandEntries('spreadsheet', cellSizes, true)],
	[
		'AutoSumMenu',
		[
			{ text: _('Sum'), vyx: '.vyx:AutoSum' },
			autoSum(_('Average'), 'average'),
			autoSum(_('Min'), 'min'),
			autoSum(_('Max'), 'max'),
			autoSum(_('Count'), 'count'),
		],
	],
	['Menu Statistic', commandEntries('spreadsheet', statistics)],
	[
		'EditSparklineMenu',
		[
			{ text: _VYX('.vyx:EditSparklineGroup', 'spreadsheet'), vyx: 'EditSparklineGroup' },
			{ text: _('Edit Single Sparkline'), vyx: 'EditSparkline' },
		],
	],
	[
		'DeleteSparklineMenu',
		[
			{ text: _VYX('.vyx:DeleteSparklineGroup', 'spreadsheet'), vyx: 'DeleteSparklineGroup' },
			{ text: _('Delete Single Sparkline'), vyx: 'DeleteSparkline' },
		],
	],
	['MenuPrintRanges', commandEntries('spreadsheet', printRanges)],
	[
		'Print',
		[
			{ text: _('Active Sheet'), action: 'print-active-sheet' },
			{ text: _('All Sheets'), action: 'print-all-sheets' },
		],
	],
	// The tabs of the sheets fill it.
	['SheetListMenu', [separator(), separator()]],
	['MenuRowHeight', commandEntries('spreadsheet', ['.vyx:RowHeight', '.vyx:SetOptimalRowHeight'])],
	['MenuColumnWidth', commandEntries('spreadsheet', ['.vyx:ColumnWidth', '.vyx:SetOptimalColumnWidth'])],
	['ConditionalFormatMenu', conditionalFormat],
	[
		'TavloAnnotationMenu',
		[
			{ text: _('Insert Comment'), action: 'insertthreadedcomment' },
			{ text: _('Insert Note'), action: 'insertcomment' },
			{ text: _('Comments list'), action: 'showcommentsnavigator' },
		],
	],
];
