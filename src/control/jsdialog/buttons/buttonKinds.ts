/** What kind of button a command makes: one that stays pressed, one that opens a dialog, or one that opens a menu. */

import type { JSDialogBuilder } from '../builder/JSDialogBuilder';

/** The engine's commands, without their prefix and with blanks between, and the client's own names. */
function namesOf(commands: string, own: string[]): ReadonlySet<string> {
	return new Set([...commands.split(/\s+/).map((name) => `.vyx:${name}`), ...own]);
}

/** Commands whose buttons have a state that is true or false. */
const toggles = namesOf(
	`AccessibilityCheck AlignCenter AlignDown AlignHorizontalCenter AlignLeft AlignMiddle AlignRight
	AlignUp Bold CenterPara CharBackgroundExt ControlCodes DefaultBullet DefaultNumbering EditDoc
	FormatPaintbrush invertbackground Italic JustifyPara LeftPara ModifiedStatus Navigator
	ObjectAlignLeft ObjectAlignRight OnlineAutoFormat OutlineFont ParaLeftToRight ParaRightToLeft
	RightPara Shadowed showannotations ShowResolvedAnnotations showruler showstatusbar
	ShowTrackedChanges Sidebar SidebarDeck.PropertyDeck SidebarDeck.StyleListDeck SpacePara1 SpacePara15
	SpacePara2 SpellOnline Strikeout SubScript SuperScript TrackChanges TrackChangesInAllViews
	TrackChangesInThisView Underline`,
	[
		'viewchanges',
		'showannotations',
		'toggledarktheme',
		'animationdeck',
		'cleanupdeck',
		'transitiondeck',
		'notesmode',
	],
);

/** Commands whose buttons open a window. */
const dialogs = namesOf(
	`About AcceptTrackedChanges AddTheme AnimationEffects AutoCorrectDlg AutoFormatRedlineApply
	ChangeAlignment ChangeDistance ChangeFont ChangeFontSize ChapterNumberingDialog
	ContentControlProperties DocumentRepair EditRegion FontDialog FontworkGalleryFloater FootnoteDialog
	FormatColumns FormatLine ForumHelp HeaderAndFooter InsertAnnotation InsertBookmark InsertBreak
	InsertFieldCtrl InsertFrame InsertIndexesEntry InsertMultiIndex InsertQrCode InsertReferenceField
	InsertSection InsertSymbol KeyboardShortcuts LineNumberingDialog NameGroup ObjectTitleDescription
	OnlineHelp OutlineBullet PageDialog PageNumberWizard PageSetup ParagraphDialog Print
	RenameMasterPage ReportIssue RunMacro SearchDialog SearchDialog?InitialFocusReplace:bool=true
	SetDocumentProperties SetOutline Settings Signature Spacing SpellingAndGrammarDialog SpellDialog
	SplitCell SplitTable TableDialog TableNumberFormatDialog TableSort ThemeDialog ThesaurusDialog
	TitlePageDialog TransformDialog UpdateCurIndex Watermark WordCountDialog`,
	['hyperlinkdialog', 'languagemenu', 'remotelink', 'renamedocument', 'serveraudit'],
);

/** Commands whose buttons open a menu. */
const dropdowns = namesOf(
	`AutoSumMenu BasicShapes CharSpacing CompareDocuments ConditionalFormatMenu FormatMenu
	FormattingMarkMenu GrafContrast GrafLuminance GrafMode GrafTransparence InsertGraphic InsertTable
	LanguageMenu LineSpacing Paste SetBorderStyle XLineColor`,
	[
		'DateAndTimeFunctionsMenu',
		'documentmenu',
		'downloadas',
		'exportas',
		'FinancialFunctionsMenu',
		'LanguageStatusMenu',
		'LogicalFunctionsMenu',
		'LookupAndRefFunctionsMenu',
		'MathAndTrigFunctionsMenu',
		'MenuColumnWidth',
		'MenuMargins',
		'MenuOrientation',
		'MenuPageSizesTavlo',
		'MenuPageSizesPennar',
		'MenuPrintRanges',
		'MenuRowHeight',
		'Menu Statistic',
		'MoreFunctionsMenu',
		'saveas',
		'StateTableCellMenu',
		'TextFunctionsMenu',
		'viewModeDropdownButton',
		'zoom',
	],
);

/** The button of a folded group only opens the group, whatever command it stands for. */
const isOverflowButton = (id: string) => id.startsWith('overflow-button-');

export function IsToggleButton(id: string, commandName: string, builder: JSDialogBuilder): boolean {
	if (isOverflowButton(id)) return false;
	return toggles.has(commandName) || builder.map.stateChangeHandler.statusOf(commandName).isOn !== undefined;
}

export function IsDialogButton(id: string, commandName: string): boolean {
	return !isOverflowButton(id) && dialogs.has(commandName);
}

export function IsDropdownButton(id: string, commandName: string): boolean {
	return isOverflowButton(id) || dropdowns.has(commandName);
}
