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

	// --- Functions of spreadsheets
	'lc_financialfunctionsmenu.svg': 'money-calculator',
	'lc_logicalfunctionsmenu.svg': 'branch-fork',
	'lc_textfunctionsmenu.svg': 'text-t',
	'lc_dateandtimefunctionsmenu.svg': 'calendar-clock',
	'lc_lookupandreffunctionsmenu.svg': 'table-search',
	'lc_mathandtrigfunctionsmenu.svg': 'math-symbols',
	'lc_morefunctionsmenu.svg': 'math-formula',

	// --- Cells
	'lc_borderstylemenu.svg': 'border-all',

	// --- Layouts of slides
	'lc_layout00.svg': 'rectangle-landscape',
	'lc_layout01.svg': 'slide-text-title',
	'lc_layout02.svg': 'slide-text',
	'lc_layout03.svg': 'layout-column-two',
	'lc_layout04.svg': 'slide-content',
	'lc_layout05.svg': 'text-align-center',
	'lc_layout06.svg': 'layout-column-two-split-left',
	'lc_layout07.svg': 'layout-column-two-split-right',
	'lc_layout08.svg': 'layout-row-two-split-top',
	'lc_layout09.svg': 'layout-row-two',
	'lc_layout10.svg': 'layout-cell-four',
	'lc_layout11.svg': 'slide-grid',
	'lc_layout12.svg': 'layout-column-one-third-right',
	'lc_layout13.svg': 'text-direction-rotate-90-right',

	// --- Of the widgets themselves
	'lc_morebutton.svg': 'more-horizontal',
	'lc_menuoverflow.svg': 'more-horizontal',
	'lc_overflow-morebutton.svg': 'open',
	'lc_edit.svg': 'edit',
	'lc_delete.svg': 'delete',
	'lc_searchdialog.svg': 'search',
};
