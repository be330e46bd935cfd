/**
 * Which icon file shows a command. Commands, widget ids and the icon names that the engine puts into its dialogs
 * all come down to one "lc_….svg" among the client's own icons.
 */

import { unescapeToken } from '../../protocol/forms';
import { iconURLAliases } from './iconAliases';

/** Commands that menus and toolbars show without an icon. */
const commandWithoutIcon = [
	'InsertPageHeader',
	'InsertPageFooter',
	'FLD_COL_NUMBER',
	'MTR_FLD_COL_SPACING',
	'rows',
	'cols',
	'None',
];

/** Commands with arguments that have an icon all the same. */
const languageCommandsWithIcon = [
	'LanguageStatus?Language:string=Current_LANGUAGE_NONE',
	'LanguageStatus?Language:string=Current_RESET_LANGUAGES',
	'LanguageStatus?Language:string=Paragraph_LANGUAGE_NONE',
	'LanguageStatus?Language:string=Paragraph_RESET_LANGUAGES',
];

/**
 * Icons of ours that are better than those under these paths of the engine's icon theme: the name of a command's
 * icon, or a file name that ends in ".svg". Nothing is lost without an entry: the engine's own icon is shown.
 */
const engineIconPaths: ReadonlyMap<string, string> = new Map();

export const iconNames = {
	/**
	 * The icon file for a command, a widget id or an icon name of the engine; empty when there is none to ask
	 * for. `alreadyClean` is for names that are the end of a file name as they stand.
	 */
	getIconNameOfCommand(name: string, alreadyClean = false): string {
		let clean = name;
		let isClean = alreadyClean;
		if (/^[ls]c_/.test(name)) {
			clean = iconNames.stripName(name.slice(3));
			if (clean.includes('%')) {
				clean = unescapeToken(clean);
				isClean = false;
			}
		}
		if (!isClean) {
			const command = clean.replace(/^\.vyx:/, '').toWellFormed();
			clean = encodeURIComponent(command).replaceAll('%', '').toLowerCase();
		}
		// Ids of the engine's resources and of the page's own menus.
		if (!clean || /^(s[rc]|submenu)?\d+$/.test(clean) || clean.startsWith('overflow-button-')) return '';
		clean = clean.replace(/^sc_/, '');
		return `lc_${iconURLAliases.get(clean) ?? clean}.svg`;
	},

	/** For an icon name from the engine; one of the client's own file names stays as it is. */
	getIconNameOfIcon(iconFileName: string): string {
		return /^[ls]c_/.test(iconFileName) ? iconNames.getIconNameOfCommand(iconFileName, true) : iconFileName;
	},

	/** For a path of the engine's icon theme, such as "sw/res/sc20245.png"; empty when we have no such icon. */
	getIconNameOfIconPath(iconPath: string): string {
		const icon = engineIconPaths.get(iconPath);
		if (!icon) return '';
		return icon.endsWith('.svg') ? icon : `lc_${icon}.svg`;
	},

	/** "lc_bold.svg" gives "bold". */
	stripName(name: string): string {
		return name.replace(/\.svg$/, '').replace(/^lc_/, '');
	},

	/** Whether menus and toolbars show an icon beside the command. */
	existsIconForCommand(command: string, docType: string): boolean {
		const name = command.replace(/^\.vyx:/, '');
		if (!name.includes('?')) return !commandWithoutIcon.some((entry) => entry.startsWith(name));
		return (
			name.includes('SpellCheckIgnore') ||
			((docType === 'spreadsheet' || docType === 'presentation') && name.includes('LanguageStatus')) ||
			languageCommandsWithIcon.includes(name)
		);
	},
};
