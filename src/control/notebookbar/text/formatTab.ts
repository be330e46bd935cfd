/** The dialogs and menus for the look of characters, paragraphs, pages and objects. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';

/**
 * Gathers entries that open dialogs or menus, from characters and lists through pages and columns
 * to objects and the theme. The items come from two sets of makers, one for text documents and one
 * without a document type, mixed in one list. Nothing is left out by a condition.
 */
export function formatTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('text');
	// Line, area, transformation and theme are made with this set, the others with the one for
	// text. The makers have the same names, so it matters which one an entry uses.
	const everywhere = commandItems();
	// The bullets menu has a command of its own for applyCallback, '.vyx:DefaultNumbering', apart
	// from the name of its menu. For the name and description items the id is written after the
	// spread, so it holds even if stacked sets one.
	return [
		group('format-style', _('Style'), stayingTip('A'), [
			big('format-font-dialog', 'FontDialog', stayingTip('A')),
			menu('format-FormatMenu:FormatMenu', 'FormatMenu', stayingTip('FT')),
			big('format-paragraph-dialog', 'ParagraphDialog', stayingTip('B')),
			big('format-style-dialog', 'SidebarDeck.StyleListDeck', stayingTip('SD'), { text: _('Style List') }),
		]),
		separator('format-styledialog'),
		group('format-bullets', _('Lists/Bullets'), stayingTip('FB'), [
			menu('format-FormatBulletsMenu:FormatBulletsMenu', 'FormatBulletsMenu', stayingTip('FB'), {
				applyCallback: '.vyx:DefaultNumbering',
			}),
			big('format-outline-bullet', 'OutlineBullet', stayingTip('C')),
		]),
		separator('format-outlinebullet'),
		big('format-page-dialog', 'PageDialog', stayingTip('PD')),
		separator('format-pagedialog'),
		big('format-format-columns', 'FormatColumns', stayingTip('E')),
		big('format-edit-region', 'EditRegion', stayingTip('RG')),
		everywhere.big('format-format-line', 'FormatLine', stayingTip('G')),
		everywhere.big('format-format-area', 'FormatArea', stayingTip('FA')),
		separator('format-formatarea'),
		everywhere.big('format-transform-dialog', 'TransformDialog', stayingTip('H')),
		separator('format-transformdialog'),
		big('format-chapter-numbering-dialog', 'ChapterNumberingDialog', stayingTip('I')),
		separator('format-chapternumberingdialog'),
		{
			...stacked(
				small('format-name-group', 'NameGroup', stayingTip('NG')),
				small('format-object-title-description', 'ObjectTitleDescription', stayingTip('DS')),
			),
			id: 'format-name-description',
		},
		separator('format-objecttitledescription'),
		everywhere.big('format-theme-dialog', 'ThemeDialog', stayingTip('J')),
	];
}
