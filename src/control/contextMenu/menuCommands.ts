/** Which commands the context menu offers of those that the engine names: the client must be able to carry them out. */

const names = (text: string) => new Set(text.split(/\s+/).map((name) => `.vyx:${name}`));

/**
 * Both sets are made by `names`, which splits at white space and puts the prefix on: 'Cut Copy'
 * becomes '.vyx:Cut' and '.vyx:Copy'. Write names without prefix and arguments, as the menu looks
 * them up by what stands before the '?'. A text must not start or end with white space, or a bare
 * '.vyx:' gets into the set. A command that isn't in the allowlist never shows, so a new one has
 * to be added there. The denylist only takes away from it, and only on small screens.
 */
export const MenuCommands = {
	allowlist: names(
		`Cut Copy Paste PasteSpecial Delete SelectAll
		SpellCheckApplySuggestion SpellCheckIgnore SpellCheckIgnoreAll AddToWordbook SpellingAndGrammarDialog
		LanguageStatus ThesaurusDialog
		OpenHyperlink CopyHyperlinkLocation EditHyperlink RemoveHyperlink InsertAnnotation
		AcceptTrackedChange RejectTrackedChange AcceptTrackedChangeToNext RejectTrackedChangeToNext
		PreviousTrackedChange NextTrackedChange
		FontDialog ParagraphDialog OutlineBullet PageDialog ResetAttributes
		IncrementLevel DecrementLevel ContinueNumbering
		UpdateCurIndex EditCurIndex FormatColumns
		EntireRow EntireColumn EntireCell InsertRowsBefore InsertRowsAfter InsertColumnsBefore InsertColumnsAfter
		DeleteRows DeleteColumns DeleteTable MergeCells SplitCell TableDialog SetOptimalColumnWidth SetOptimalRowHeight
		FormatCellDialog FormatCellBorders InsertCell DeleteCell
		RowHeight ColumnWidth HideRow ShowRow HideColumn ShowColumn DataFilterAutoFilter
		DeleteNote
		TransformDialog FormatArea FormatLine NameGroup ObjectTitleDescription
		FormatGroup FormatUngroup EnterGroup LeaveGroup BringToFront ObjectForwardOne ObjectBackOne SendToBack
		WrapOff WrapOn WrapIdeal WrapThrough WrapLeft WrapRight
		FlipHorizontal FlipVertical Crop CompressGraphic
		InsertPage DuplicatePage DeletePage SlideSetup`,
	),

	/** Their dialogs have no room on a phone. */
	mobileDenylist: names(
		`FontDialog ParagraphDialog OutlineBullet PageDialog TableDialog FormatCellDialog TransformDialog
		FormatArea FormatLine NameGroup ObjectTitleDescription SpellingAndGrammarDialog ThesaurusDialog
		PasteSpecial EditCurIndex FormatColumns SlideSetup`,
	),
};
