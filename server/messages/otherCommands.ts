/**
 * The commands of menus and bars for which plain documents have little use: switches that stay as they are put, windows
 * with nothing to set, and what can't be done here at all. A command that gets a row of its own elsewhere leaves the
 * last list by itself.
 */

import { stateChanged } from '../../src/protocol/commands';
import { EmptyDialog } from '../dialogs/EmptyDialog';
import type { View } from '../View';

/**
 * An array type, so that `Rows[0]` names a single row. The callbacks below state it as their
 * return type, since TypeScript would otherwise infer an array of mixed elements instead of a
 * pair.
 */
type Rows = [name: string, run: (view: View) => void][];

/**
 * Splits at any run of whitespace, so the lists can be wrapped and indented freely: 'GridVisible
 * GridUse' gives '.vyx:GridVisible' and '.vyx:GridUse'. A dot stays part of its name. The text
 * needs at least one word, as `match` returns null when it finds none.
 */
const commandsIn = (names: string) => names.match(/\S+/g)!.map((name) => `.vyx:${name}`);

/** Each view has its own, and hears of its state. */
const switches = commandsIn(`
	ControlCodes ShowResolvedAnnotations GridVisible GridUse ToggleSheetGrid ToggleFormula`);

/** All that are called so besides. */
const windows = commandsIn(`
	SetDocumentProperties AcceptChanges OutlineBullet FormatColumns Watermark
	EditRegion AutoCorrectDlg CompareDocumentsOptions HeaderAndFooter EditHeaderAndFooter SlideSetup PageSetup DefineName Validation`);

/**
 * Inside the first callback `switches` means the view's own states, which hide the list of names
 * outside. The state is read when the command runs, not when the row is made, so a run turns round
 * whatever that view holds at the time. The rows themselves keep no state and can serve many
 * views.
 */
export const otherCommands: Rows = [
	...switches.map((name): Rows[0] => [name, ({ switches }) => switches.set(name, !switches.get(name))]),
	...windows.map((name): Rows[0] => [name, (view) => new EmptyDialog(view, name).open()]),
];

/**
 * Goes by the ending alone, and upper and lower case count: '.vyx:IconSetFormatDialog' gets an
 * empty dialog, while '.vyx:AutoCorrectDlg' gets undefined here and depends on its row among the
 * windows. It looks at no table, so a caller that has a real handler for such a name must try that
 * one first.
 */
export function openAnyDialog(command: string): ((view: View) => void) | undefined {
	return command.endsWith('Dialog') ? (view) => new EmptyDialog(view, command).open() : undefined;
}

/**
 * Names that `tellOfMissing` checks against the commands there are. An entry has an effect only
 * while no command has that name, so one that gets a handler can stay in the list. The lines and
 * groups are for reading and affect nothing but the order of the messages.
 */
const offeredElsewhere = commandsIn(`
	SpellOnline ShowBoundaries OnlineAutoFormat AutomaticCalculation Hyphenate
	Signature PasteSpecial ReinstateTrackedChange GotoPage RunMacro TraceChangeMode ShowChanges CommentChange JumpToTable
	InsertSignatureLine EditDiagram
	SidebarDeck.PropertyDeck SidebarDeck.StyleListDeck SidebarDeck.A11yCheckDeck Navigator MasterSlidesPanel

	InsertObjectChart InsertObjectQuenMath FontworkGalleryFloater DrawText VerticalText InsertFrame InsertQrCode
	InsertPageNumberField InsertPageCountField InsertTopicField InsertField InsertPageHeader InsertPageFooter
	InsertFootnote InsertEndnote InsertPagebreak InsertBreak InsertColumnBreak InsertMultiIndex InsertIndexesEntry
	UpdateCurIndex InsertBookmark InsertReferenceField InsertContentControl InsertCheckboxContentControl
	ContentControlProperties

	Bold Italic Underline UnderlineDouble Strikeout Overline SuperScript SubScript Shadowed OutlineFont Grow Shrink
	SmallCaps ParaLeftToRight ParaRightToLeft SpacePara1 SpacePara115 SpacePara15 SpacePara2 ParaspaceIncrease
	ParaspaceDecrease IncrementIndent DecrementIndent CommonAlignLeft CommonAlignHorizontalCenter CommonAlignRight
	CommonAlignJustified CommonAlignTop CommonAlignVerticalCenter CommonAlignBottom DefaultBullet DefaultNumbering
	DecrementLevel IncrementLevel DecrementSubLevels IncrementSubLevels MoveDown MoveUp MoveDownSubItems
	MoveUpSubItems InsertNeutralParagraph NumberingStart RemoveBullets JumpDownThisLevel JumpUpThisLevel
	ContinueNumbering FormatPaintbrush ResetAttributes SetDefault AutoFormatApply AutoFormatRedlineApply

	FormatLine FormatArea NameGroup ObjectTitleDescription BringToFront Forward Backward SendToBack FlipHorizontal
	FlipVertical ObjectAlignLeft AlignCenter ObjectAlignRight AlignUp AlignMiddle AlignDown FormatGroup
	FormatUngroup EnterGroup LeaveGroup ChangeFont ChangeFontSize ChangeDistance ChangeAlignment
	ObjectForwardOne ObjectBackOne TextWrap WrapOff WrapOn WrapIdeal WrapLeft WrapThrough WrapRight FillColor
	XLineColor Line BasicShapes GrafLuminance GrafContrast GrafMode GrafTransparence Crop InsertAnnotation
	ReplyComment DeleteComment DiagramType DataRanges DiagramData FormatSelection InsertMenuTitles Legend
	ToggleLegend ToggleGridHorizontal ToggleGridVertical DiagramAxisX DiagramAxisY DiagramArea DiagramWall View3D

	InsertTable InsertRowsBefore InsertRowsAfter InsertColumnsBefore InsertColumnsAfter DeleteRows DeleteColumns
	DeleteTable SelectTable EntireRow EntireColumn EntireCell SplitCell MergeCells SetMinimalRowHeight
	SetOptimalRowHeight DistributeRows SetMinimalColumnWidth SetOptimalColumnWidth DistributeColumns Protect
	UnsetCellsReadOnly SetBorderStyle SplitTable CellVertTop CellVertCenter CellVertBottom

	AssignLayout InsertCanvasSlide DeleteCanvasSlide InsertMasterPage RenameMasterPage DeleteMasterPage AttributePageSize
	Combine Merge Substract Intersect

	FreezePanes FreezePanesColumn FreezePanesRow InsertSparkline DataDataPilotRun InsertCurrentDate InsertCurrentTime
	InsertSymbol InsertNonBreakingSpace InsertHardHyphen InsertSoftHyphen InsertZWSP InsertWJ InsertLRM InsertRLM
	ChangeCaseToUpper ChangeCaseToLower ChangeCaseToSentenceCase ChangeCaseToTitleCase ChangeCaseToToggleCase
	ChangeCaseRotateCase NumberFormatStandard
	NumberFormatPercent NumberFormatCurrency NumberFormatDate NumberFormatTime NumberFormatScientific
	NumberFormatDecimal NumberFormatThousands NumberFormatIncDecimals NumberFormatDecDecimals RowHeight HideRow
	ShowRow ColumnWidth HideColumn ShowColumn ToggleMergeCells TavloPageSize TavloPageMargin DefinePrintArea
	AddPrintArea EditPrintArea DeletePrintArea InsertCell DeleteCell DuplicateSheet AddName DataSort SortAscending
	SortDescending WrapText Orientation InsertGraphic SpellDialog DeleteNote DataFilterAutoFilter DataFilterStandardFilter DataFilterSpecialFilter DataFilterRemoveFilter
	DataFilterHideAutoFilter DataSubTotals DataConsolidate Group Ungroup AutoOutline ClearOutline RecalcPivotTable
	DeletePivotTable Calculate CalculateHard ConditionalFormatMenu ColorScaleFormatDialog
	DataBarFormatDialog IconSetFormatDialog`);

/** Some are only for one type of document, and some this server can't write at all. */
const otherFormats = 'odt odm doc docx rtf epub html ods xls xlsx csv odp odg ppt pptx png'.split(' ');

/** So that nobody is offered what would do nothing. */
export function tellOfMissing({ client, document }: View, commands: ReadonlyMap<string, unknown>): void {
	// Only the keys of `commands` matter, and they must carry the '.vyx:' prefix to match.
	// `filter` makes a new array, so the names pushed below don't pile up in the shared list from
	// one view to the next.
	const missing = offeredElsewhere.filter((name) => !commands.has(name));
	for (const format of otherFormats) {
		// Each format that the document can't write adds three names, without the '.vyx:' prefix:
		// for rtf these are 'downloadas-rtf', 'exportas-rtf' and 'exportrtf'. The formats differ
		// between documents, so this can't be worked out once for all.
		if (!document.formats.has(format))
			missing.push(`downloadas-${format}`, `exportas-${format}`, `export${format}`);
	}
	// One message goes out for each name, and the state is 'disabled' every time. Nothing here
	// enables a command again, so a set of commands that grows later would have to be announced in
	// some other way.
	for (const commandName of missing) client.send(stateChanged.write({ commandName, state: 'disabled' }));
}
