/**
 * The icons that bars, menus and dialogs show, by their file names here: those of commands are "lc_" and the command
 * in small letters. Each is the name of an icon of the package, without its size and weight.
 */

export const icons: Record<string, string> = {
	// --- Clipboard and history
	'lc_copy.svg': 'copy',
	'lc_cut.svg': 'cut',
	'lc_paste.svg': 'clipboard-paste',
	'lc_clipboard-check.svg': 'clipboard-checkmark',
	'lc_undo.svg': 'arrow-undo',
	'lc_redo.svg': 'arrow-redo',

	// --- Text
	'lc_bold.svg': 'text-bold',
	'lc_italic.svg': 'text-italic',
	'lc_underline.svg': 'text-underline',
	'lc_strikeout.svg': 'text-strikethrough',
	'lc_fontdialog.svg': 'text-font',
	'lc_color.svg': 'text-color',
	'lc_fontcolor.svg': 'text-color',
	'lc_wordcountdialog.svg': 'text-word-count',

	// --- Pages
	'lc_pagemargin.svg': 'document-margins',
	'lc_pagemarginwide.svg': 'text-column-one-narrow',
	'lc_pagemarginnarrow.svg': 'text-column-one-wide',
	'lc_pagesize.svg': 'document-one-page',
	'lc_orientation.svg': 'orientation',
	'lc_portrait.svg': 'document',
	'lc_landscape.svg': 'document-landscape',

	// --- Of the widgets themselves
	'lc_morebutton.svg': 'more-horizontal',
	'lc_menuoverflow.svg': 'more-horizontal',
	'lc_overflow-morebutton.svg': 'open',
	'lc_edit.svg': 'edit',
	'lc_delete.svg': 'delete',
	'lc_searchdialog.svg': 'search',
};
