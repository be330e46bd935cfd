/**
 * The engine's shortcuts, as menus and tooltips show them: "Ctrl+Shift+B", the modifiers in the order Ctrl, Shift, Alt.
 * The engine runs them itself. They lie over one another: those for all, of a type of document, of a language.
 */

import type { DocumentType } from './session';

/** Shortcuts by commands: "Ctrl+B" for ".vyx:Bold". An empty text takes one away. */
export type ShortcutTable = Readonly<Record<string, string>>;

/**
 * The colon in it makes `keys` take it as it stands, without putting ".vyx:" in front. The Danish,
 * Spanish and German tables use the same constant, because a language can replace or remove this
 * entry only under exactly the same command.
 */
const findBar = 'vnd.vyx.api.findbar:FocusToFindbar';

/**
 * Written by shortcut because that is easier to read, but stored by command: "Ctrl+L" yields three
 * entries, one for each of its commands. Commands that share a shortcut must stand in one string,
 * since an object literal can't have the same key twice. `keys` is called here long before its
 * declaration, which works because function declarations are hoisted; as a `const` arrow function
 * it would throw while the module loads.
 */
export const vyxShortcutsMap = keys({
	// --- Files and the clipboard
	'Ctrl+O': 'Open',
	'Ctrl+S': 'Save',
	'Ctrl+Shift+S': 'SaveAs',
	'Ctrl+P': 'Print',
	'Ctrl+X': 'Cut',
	'Ctrl+C': 'Copy',
	'Ctrl+V': 'Paste',
	'Ctrl+Shift+V': 'PasteSpecial',
	'Ctrl+Z': 'Undo',
	'Ctrl+Y': 'Redo',
	'Ctrl+A': 'SelectAll',
	'Ctrl+F': findBar,
	'Ctrl+H': 'SearchDialog',

	// --- Characters and paragraphs
	'Ctrl+B': 'Bold',
	'Ctrl+I': 'Italic',
	'Ctrl+U': 'Underline',
	'Ctrl+D': 'UnderlineDouble',
	'Ctrl+Shift+B': 'SubScript',
	'Ctrl+Shift+P': 'SuperScript',
	'Ctrl+]': 'Grow',
	'Ctrl+[': 'Shrink',
	'Ctrl+Shift+K': 'SmallCaps',
	'Shift+F3': 'ChangeCaseRotateCase',
	'Ctrl+M': 'ResetAttributes',
	'Ctrl+L': 'LeftPara AlignLeft CommonAlignLeft',
	'Ctrl+E': 'CenterPara AlignHorizontalCenter CommonAlignHorizontalCenter',
	'Ctrl+R': 'RightPara AlignRight CommonAlignRight',
	'Ctrl+J': 'JustifyPara AlignBlock CommonAlignJustified',
	'Ctrl+1': 'SpacePara1',
	'Ctrl+2': 'SpacePara2',
	'Ctrl+5': 'SpacePara15',
	F12: 'DefaultNumbering',
	'Shift+F12': 'DefaultBullet',

	// --- What is put into documents
	'Ctrl+Return': 'InsertPagebreak',
	'Ctrl+Shift+Return': 'InsertColumnBreak',
	'Ctrl+-': 'InsertSoftHyphen',
	'Ctrl+Shift+-': 'InsertHardHyphen',
	'Ctrl+Shift+Space': 'InsertNonBreakingSpace',
	'Ctrl+K': 'HyperlinkDialog',
	'Ctrl+Alt+C': 'InsertAnnotation',
	'Ctrl+F12': 'InsertTable',
	'Ctrl+F2': 'InsertField',

	// --- Tools and views
	F7: 'SpellingAndGrammarDialog SpellDialog',
	'Shift+F7': 'SpellOnline',
	'Ctrl+F7': 'ThesaurusDialog',
	'Ctrl+Shift+C': 'TrackChanges',
	'Ctrl+G': 'GotoPage',
	F5: 'Navigator',
	F11: 'SidebarDeck.StyleListDeck',
	'Ctrl+F10': 'ControlCodes',
	'Ctrl+Shift+J': 'FullScreen',

	// --- Objects
	F4: 'TransformDialog',
	'Ctrl+Shift+G': 'Group FormatGroup',
	'Ctrl+Shift+Alt+G': 'Ungroup FormatUngroup',
	F3: 'EnterGroup',
	'Ctrl+F3': 'LeaveGroup DefineName',
	'Ctrl+Shift++': 'BringToFront',

	// --- Sheets
	F9: 'Calculate',
	'Ctrl+Shift+F9': 'CalculateHard',
	'Ctrl+;': 'InsertCurrentDate',
	'Ctrl+Shift+;': 'InsertCurrentTime',
	'Ctrl+Shift+L': 'DataFilterAutoFilter',
	'Ctrl+`': 'ToggleFormula',
});

/**
 * Under the empty key stand commands whose entry becomes an empty text, which differs from leaving
 * them out: without an entry the general shortcut would still hold. In spreadsheets
 * "Ctrl+Shift+Space" goes to SelectAll, so InsertNonBreakingSpace, which has it in the general
 * table, is listed as losing it. A language can give a shortcut back, as German does with
 * "Shift+F3" for ChangeCaseRotateCase in presentations. Mind the space that ends each piece of the
 * long strings: without it two names would fuse into one unknown command.
 */
export const vyxShortcutsDocType: Readonly<Record<DocumentType, ShortcutTable>> = {
	drawing: keys({
		'':
			'ChangeCaseRotateCase DefineName DeleteCell FormatCellDialog GraphicDialog InsertCell InsertHardHyphen ' +
			'InsertObjectQuenMath InsertPage InsertSoftHyphen ResetAttributes SmallCaps SpellingAndGrammarDialog ' +
			'ToggleFormula',
	}),
	presentation: keys({
		'Ctrl+Shift+F5': 'Navigator',
		'Ctrl+Shift+M': 'SetDefault',
		'':
			'ChangeCaseRotateCase DefineName DeleteCell FormatCellDialog GotoPage GraphicDialog Group InsertCell ' +
			'InsertHardHyphen InsertObjectQuenMath InsertSoftHyphen MoveDown MoveUp PageDown PageUp ResetAttributes ' +
			'SidebarDeck.A11yCheckDeck SmallCaps SpellingAndGrammarDialog ToggleFormula',
	}),
	spreadsheet: keys({
		Backspace: 'Delete',
		'Ctrl+Alt+M': 'InsertAnnotation',
		'Ctrl+Shift+Space': 'SelectAll',
		'':
			'Backward CopyObjects Forward GraphicDialog Grow InsertField InsertNonBreakingSpace InsertPage ' +
			'InsertSoftHyphen InsertTable InsertZWSP LeaveGroup PageDown PageUp SetDefault Shrink ' +
			'SidebarDeck.ShapesDeck SpacePara1 SpellingAndGrammarDialog Text TransformDialog UnderlineDouble',
	}),
	text: keys({
		'Ctrl+#': 'SubScript',
		'':
			'Backward Calculate CalculateHard Combine CopyObjects DataFilterAutoFilter DefineName DeleteCell EnterGroup ' +
			'FormatCellDialog Forward FunctionDialog InsertCell InsertPage LeaveGroup SendToBack SetDefault ' +
			'SidebarDeck.ShapesDeck SpacePara1 SpacePara15 SpacePara2 SpellDialog Text TransformDialog Ungroup',
	}),
};

/**
 * A type that is absent here means that the language changes nothing for it, as with "zh-CN",
 * which has an entry for spreadsheets alone.
 */
type ByType = Partial<Record<DocumentType, ShortcutTable>>;

/**
 * One object serves all sixteen languages of the list below, and its spreadsheet table goes into
 * several others, so an edit here reaches all of them. It moves the two commands from "Ctrl+;" and
 * "Ctrl+Shift+;" to the comma.
 */
const withDates: ByType = {
	spreadsheet: keys({ 'Ctrl+,': 'InsertCurrentDate', 'Ctrl+Shift+,': 'InsertCurrentTime' }),
};
/**
 * Comes out as one entry, ".vyx:FontDialog" with an empty text.
 */
const noFontDialog = keys({ '': 'FontDialog' });
/**
 * Only for drawings and presentations. Hungarian spreadsheets need "Ctrl+Shift+." for the current
 * time, and Hungarian texts shrink with "Ctrl+Shift+8", so those two have tables of their own.
 */
const hungarianObjects = keys({
	'Ctrl+Shift+.': 'Grow',
	'Ctrl+Shift+H': 'InsertAnnotation',
	'Ctrl+Shift+,': 'Shrink',
});

/** By the code of a language, or of a language and its region. */
export const vyxShortcutsL10N: Readonly<Record<string, ByType>> = {
	...Object.fromEntries(
		['bs', 'et', 'fi', 'fo', 'hr', 'is', 'it', 'nb', 'nn', 'pt', 'ro', 'ru', 'sl', 'sq', 'sr', 'tr'].map(
			(language) => [language, withDates],
		),
	),
	eu: everywhere(noFontDialog),
	gl: everywhere(noFontDialog),
	nl: everywhere(noFontDialog),
	'pt-BR': everywhere(noFontDialog, withDates),
	'zh-CN': { spreadsheet: keys({ 'Ctrl+A': 'SelectAll' }) },
	'zh-TW': { spreadsheet: keys({ 'Ctrl+A': 'SelectAll' }) },
	da: everywhere(keys({ 'Ctrl+F': 'Bold', '': findBar }), {
		...withDates,
		presentation: keys({ 'Ctrl+B': 'SearchDialog' }),
	}),
	fr: everywhere(keys({ 'Ctrl+G': 'Bold' }), { spreadsheet: keys({ 'Ctrl+:': 'InsertCurrentTime' }) }),
	sv: everywhere(keys({ 'Ctrl+9': 'Grow', 'Ctrl+8': 'Shrink' }), withDates),
	hu: {
		drawing: hungarianObjects,
		presentation: hungarianObjects,
		spreadsheet: keys({
			'Ctrl+Shift+H': 'InsertAnnotation',
			'Ctrl+.': 'InsertCurrentDate',
			'Ctrl+Shift+.': 'InsertCurrentTime',
			'Alt+.': 'ToggleFormula',
		}),
		text: keys({
			'Ctrl+Shift+L': 'DefaultBullet',
			'Ctrl+Shift+.': 'Grow',
			'Ctrl+Shift+H': 'InsertAnnotation',
			'Ctrl+Shift+8': 'Shrink',
		}),
	},
	es: everywhere(
		keys({
			'Ctrl+T': 'AlignHorizontalCenter CenterPara CommonAlignHorizontalCenter',
			'Ctrl+N': 'Bold',
			'Ctrl+Alt+K': 'HyperlinkDialog',
			'Ctrl+K': 'Italic',
			'Ctrl+G': 'Save',
			'Ctrl+Alt+B': 'SearchDialog',
			'Ctrl+E': 'SelectAll',
			'Ctrl+S': 'Underline',
			'Ctrl+B': findBar,
		}),
		withDates,
	),
	de: everywhere(
		keys({
			'Ctrl+B': 'AlignBlock JustifyPara',
			'Ctrl+Shift+F': 'Bold',
			'Ctrl+Shift+K': 'Italic',
			'Ctrl+Alt+F': 'SearchDialog',
			'Ctrl+Shift+U': 'Underline',
			'': 'InsertFootnote',
		}),
		{
			drawing: keys({
				'Ctrl+Shift+C': 'Combine',
				'Ctrl+Shift+Alt+C': 'Dismantle',
				'Ctrl+9': 'Grow',
				'Ctrl+8': 'Shrink',
				'Ctrl+T': 'SubScript',
				'Ctrl+H': 'SuperScript',
				'': 'FontDialog',
			}),
			presentation: keys({
				'Shift+F3': 'ChangeCaseRotateCase',
				'Ctrl+Shift+C': 'Combine',
				'Ctrl+D': 'CopyObjects',
				'Ctrl+Shift+Alt+C': 'Dismantle',
				'Ctrl+Shift+H': 'FormatUngroup',
				'Shift+F9': 'GridVisible',
				'Ctrl+9': 'Grow',
				'Ctrl+8': 'Shrink',
				'Ctrl++': 'SubScript',
				'Ctrl+*': 'SuperScript',
				'': 'FontDialog Forward UnderlineDouble',
			}),
			spreadsheet: keys({
				'Ctrl+Shift+F3': 'ChangeCaseRotateCase',
				'Alt+0': 'FormatCellDialog',
				'Shift+F3': 'FunctionDialog',
				'Ctrl+F12': 'Group',
				'Ctrl+8': 'HideColumn',
				'Ctrl+9': 'HideRow',
				'Shift+F2': 'InsertAnnotation',
				'Ctrl+.': 'InsertCurrentDate',
				'Ctrl+Shift+.': 'InsertCurrentTime',
				'Ctrl+Shift+;': 'Shrink',
				'Ctrl+5': 'Strikeout',
				'Ctrl+T': 'SubScript',
				'Ctrl+Shift+F12': 'Ungroup',
				'': 'Combine FontDialog Navigator SmallCaps SpacePara15',
			}),
			text: keys({
				'Ctrl+*': 'ControlCodes',
				'Ctrl+Shift+M': 'DecrementIndent',
				'Ctrl+.': 'DefaultBullet',
				'Ctrl+/': 'DefaultNumbering',
				'Ctrl+D': 'FontDialog',
				'Ctrl+Shift+C': 'FormatPaintbrush',
				F5: 'GotoPage',
				'Ctrl+9': 'Grow',
				'Ctrl+M': 'IncrementIndent',
				'Ctrl+F': 'Navigator',
				'Ctrl+Alt+V': 'PasteSpecial',
				'Ctrl+Space': 'ResetAttributes',
				'Ctrl+8': 'Shrink',
				'Ctrl+Shift+Q': 'SmallCaps',
				'Ctrl+T': 'SubScript',
				'Ctrl++': 'SuperScript',
				'Ctrl+Shift+D': 'UnderlineDouble',
				'Shift+Alt+F': findBar,
				'': 'BringToFront InsertZWSP ParaRightToLeft',
			}),
		},
	),
};

/** What the languages call the modifiers. */
export const vyxShortcutsModifierL10N: Readonly<Record<string, ShortcutTable>> = {
	ca: { Shift: 'Maj' },
	da: { Shift: 'Skift' },
	de: { Ctrl: 'Strg', Shift: 'Umschalt' },
	es: { Shift: 'Mayús' },
	fr: { Shift: 'Maj' },
	it: { Shift: 'Maiusc' },
	lt: { Ctrl: 'Vald', Shift: 'Lyg2' },
	nb: { Shift: 'Skift' },
	nn: { Shift: 'Skift' },
	sl: { Ctrl: 'Krmilka', Shift: 'Dvigalka', Alt: 'Izmenjalka' },
	sv: { Shift: 'Skift' },
};

/** By shortcut, its commands without ".vyx:"; under the empty text those that lose theirs. */
function keys(commandsByShortcut: Record<string, string>): ShortcutTable {
	// Turns the table round: "Ctrl+9" with "Grow" becomes ".vyx:Grow" with "Ctrl+9". A command has
	// room for one shortcut, so if it is named under two, the later one silently wins. Names must
	// be parted by exactly one space, because a second one would produce an entry for the bare
	// ".vyx:".
	return Object.fromEntries(
		Object.entries(commandsByShortcut).flatMap(([shortcut, commands]) =>
			commands
				.split(' ')
				.map((command) => [command.includes(':') ? command : `.vyx:${command}`, shortcut] as const),
		),
	);
}

/**
 * Gives a language the same shortcuts in every type of document, with additions for single types
 * in `more`.
 */
function everywhere(shortcuts: ShortcutTable, more: ByType = {}): ByType {
	// The compiler doesn't notice a type that is missing from this list, so a new DocumentType has
	// to be added by hand; otherwise these languages would have no table for it.
	const types: DocumentType[] = ['drawing', 'presentation', 'spreadsheet', 'text'];
	// What `more` says about a command wins over the shared table, and a type that it lacks
	// spreads as nothing. Swedish spreadsheets thus get four entries, the other types two. The
	// merging goes by command and doesn't see two commands on one shortcut: Danish gives "Ctrl+F"
	// to Bold and therefore has to empty `findBar` itself.
	return Object.fromEntries(types.map((type) => [type, { ...shortcuts, ...more[type] }]));
}
