/**
 * The page is light or dark as the editor is, which may have another theme than the system. Only the system's reaches a frame
 * by itself.
 */

import { given } from './given';

let theme = given.theme;

/** Pages that are made for one theme alone stay as they are. */
export function showTheme(current = theme): void {
	theme = current;
	const root = document.documentElement;
	root.style.colorScheme = '';
	const schemes = getComputedStyle(root).colorScheme.split(' ');
	if (theme && schemes.includes('light') && schemes.includes('dark')) root.style.colorScheme = theme;
}
