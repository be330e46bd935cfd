/** The menus for writing and for the clipboard. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { ShortcutsUtil } from '../ShortcutsUtil';
import { commandEntries, type Menu } from './menuEntries';

// biome-ignore format: as they stand together in the menu
const formats = [
	'Bold', 'Italic', 'Underline', 'UnderlineDouble', 'Strikeout', 'Overline', '-',
	'SuperScript', 'SubScript', '-',
	'Shadowed', 'OutlineFont', '-',
	'Grow', 'Shrink', '-',
	'ChangeCaseToUpper', 'ChangeCaseToLower', 'ChangeCaseRotateCase', '-',
	'ChangeCaseToSentenceCase', 'ChangeCaseToTitleCase', 'ChangeCaseToToggleCase', '-',
	'SmallCaps',
];

// biome-ignore format: as above
const bullets = [
	'DefaultBullet', '-',
	'DecrementLevel', 'IncrementLevel', 'DecrementSubLevels', 'IncrementSubLevels', '-',
	'MoveDown', 'MoveUp', 'MoveDownSubItems', 'MoveUpSubItems', '-',
	'InsertNeutralParagraph', 'NumberingStart', 'RemoveBullets', '-',
	'JumpDownThisLevel', 'JumpUpThisLevel', 'ContinueNumbering',
];

// biome-ignore format: as above
const marks = [
	'InsertNonBreakingSpace', 'InsertHardHyphen', 'InsertSoftHyphen', 'InsertZWSP', 'InsertWJ', 'InsertLRM', 'InsertRLM',
];

// biome-ignore format: as above
const lineSpacings = [
	'SpacePara1', 'SpacePara115', 'SpacePara15', 'SpacePara2', '-',
	'ParaspaceIncrease', 'ParaspaceDecrease', '-',
	'ParagraphDialog',
];

/**
 * The value goes into the command with its sign: -60 gives `Spacing?Spacing:short=-60`. Below 0
 * the letters move together, above it apart, and 0 brings back the normal distance.
 */
const charSpacing = (text: string, value: number): DropdownEntry => ({
	text,
	vyx: `Spacing?Spacing:short=${value}`,
});

/**
 * The command only lends its label here; choosing the entry runs `action`.
 */
const language = (command: string, action: string): DropdownEntry => ({
	text: _VYX(command, 'text'),
	action,
});

/**
 * The command serves as label, as action and as key for the shortcut. It stands in `action` and
 * not in `vyx`, unlike the entries that are sent as commands.
 */
const clipboard = (command: string): DropdownEntry => {
	const text = _VYX(command, 'text');
	return {
		text,
		action: command,
		// Put together when it is read, while the text is fixed when the entry is built.
		get hint() {
			return ShortcutsUtil.getTooltipLabel(text, command);
		},
	};
};

const mergeFormatting: DropdownEntry = {
	text: _('Merge Formatting'),
	action: 'paste-merged',
	// The entries are built while the module loads, so the type of the document is asked for only
	// when the entry is read. Outside of text documents the entry stays in the list, but hidden.
	get hidden() {
		return app.map.getDocType() !== 'text';
	},
};

export const textMenus: Menu[] = [
	['FormattingMarkMenu', commandEntries('text', marks)],
	['FormatMenu', commandEntries('text', formats)],
	['FormatBulletsMenu', commandEntries('text', bullets)],
	[
		'LineSpacingMenu',
		commandEntries(undefined, lineSpacings).map((entry) => {
			// Entries without a command, such as separators, have no name to derive and pass
			// through unchanged. The others get the command in lower case as both id and image.
			// The spread makes a copy, so the entry from commandEntries isn't altered.
			const name = entry.vyx?.toLowerCase();
			return name ? { ...entry, id: name, img: name } : entry;
		}),
	],
	[
		'CharSpacingMenu',
		[
			charSpacing(_('Very Tight'), -60),
			charSpacing(_('Tight'), -30),
			charSpacing(_('Normal'), 0),
			charSpacing(_('Loose'), 60),
			charSpacing(_('Very Loose'), 120),
		],
	],
	[
		'LanguageMenu',
		[
			language('.vyx:SetLanguageSelectionMenu', 'morelanguages-selection'),
			language('.vyx:SetLanguageParagraphMenu', 'morelanguages-paragraph'),
			language('.vyx:SetLanguageAllTextMenu', 'morelanguages-all'),
		],
	],
	['CopyMenu', [clipboard('.vyx:Copy'), { text: _('Copy Markdown'), action: 'copy-markdown' }]],
	['PasteMenu', [clipboard('.vyx:Paste'), clipboard('.vyx:PasteSpecial'), mergeFormatting]],
];
