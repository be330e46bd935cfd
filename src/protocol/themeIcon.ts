/** Icons of the engine's own icon theme, which the client asks for when it has none itself. */

import { escapeToken, unescapeToken } from './forms';

/** An icon is asked for as the values of a command that names its path; they come as a `ThemeIcon`. */
export const themeIcon = {
	commandName: '.vyx:ThemeIcon',

	write: (path: string): string => `.vyx:ThemeIcon?path=${escapeToken(path)}`,

	/** The path, or nothing when the command is another one. */
	read(command: string): string | undefined {
		const path = /^\.vyx:ThemeIcon\?path=(.+)$/.exec(command)?.[1];
		return path && unescapeToken(path);
	},
};

/** Without a picture when the theme has no such icon. */
export interface ThemeIcon {
	/** Such as "sd/cmd/transition-wipe.png". */
	path: string;
	svg?: string;
	/** A PNG as data address. */
	image?: string;
}
