/** Paper, margins and orientation of pages, and the size of slides. */

import { _ } from '../../core/translate';
import { Paper } from '../../protocol/papers';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { currentPageMarginId, pageMarginOptions } from './entries/pageMargins';
import { isCurrentTavloPageSize } from './entries/pageSizeEntry';
import { type Menu, widgetMenu } from './menuEntries';

/**
 * The source of both lists of sizes below. The number from `Paper` goes into the command, so a row
 * with the wrong constant would show one size and set another.
 */
const pageSizes: [id: string, label: string, paper: number][] = [
	['A6', _('A6'), Paper.PAPER_A6],
	['A5', _('A5'), Paper.PAPER_A5],
	['A4', _('A4'), Paper.PAPER_A4],
	['A3', _('A3'), Paper.PAPER_A3],
	['B6ISO', _('B6 (ISO)'), Paper.PAPER_B6_ISO],
	['B5ISO', _('B5 (ISO)'), Paper.PAPER_B5_ISO],
	['B4ISO', _('B4 (ISO)'), Paper.PAPER_B4_ISO],
	['Letter', _('Letter'), Paper.PAPER_LETTER],
	['Legal', _('Legal'), Paper.PAPER_LEGAL],
	['LongBond', _('Long Bond'), Paper.PAPER_FANFOLD_LEGAL_DE],
	['Tabloid', _('Tabloid'), Paper.PAPER_TABLOID],
	['B6JIS', _('B6 (JIS)'), Paper.PAPER_B6_JIS],
	['B5JIS', _('B5 (JIS)'), Paper.PAPER_B5_JIS],
	['B4JIS', _('B4 (JIS)'), Paper.PAPER_B4_JIS],
	['16Kai', _('16 Kai'), Paper.PAPER_KAI16],
	['32Kai', _('32 Kai'), Paper.PAPER_KAI32],
	['Big32Kai', _('Big 32 Kai'), Paper.PAPER_KAI32BIG],
	['User', _('User'), Paper.PAPER_USER],
	['DLEnvelope', _('DL Envelope'), Paper.PAPER_ENV_DL],
	['C6Envelope', _('C6 Envelope'), Paper.PAPER_ENV_C6],
	['C6_5Envelope', _('C6/5 Envelope'), Paper.PAPER_ENV_C65],
	['C5Envelope', _('C5 Envelope'), Paper.PAPER_ENV_C5],
	['C4Envelope', _('C4 Envelope'), Paper.PAPER_ENV_C4],
	['No6_3_4Envelope', _('#6¾ Envelope'), Paper.PAPER_ENV_PERSONAL],
	['No7_3_4MonarchEnvelope', _('#7¾ (Monarch) Envelope'), Paper.PAPER_ENV_MONARCH],
	['No9Envelope', _('#9 Envelope'), Paper.PAPER_ENV_9],
	['No10Envelope', _('#10 Envelope'), Paper.PAPER_ENV_10],
	['No11Envelope', _('#11 Envelope'), Paper.PAPER_ENV_11],
	['No12Envelope', _('#12 Envelope'), Paper.PAPER_ENV_12],
	['JapanesePostcard', _('Japanese Postcard'), Paper.PAPER_POSTCARD_JP],
];

/**
 * Plain entries without a mark for the current size. The same array serves as a menu of its own
 * and as the `options` of the widget, so a change to an entry shows in both.
 */
const tavloPageSizes = pageSizes.map(([id, text, paper]) => ({
	id,
	text,
	vyx: `.vyx:TavloPageSize?PaperFormat:long=${paper}`,
}));

/**
 * Differs from the list above in the command, in the type of its number, `short` instead of
 * `long`, and in marking the current size.
 */
const pennarPageSizes = pageSizes.map(([id, text, paper]): DropdownEntry => {
	const vyx = `.vyx:AttributePageSize?PaperFormat:short=${paper}`;
	return {
		id,
		text,
		vyx,
		// Getters, since the size of the page changes while the menu lives on. The entry's own
		// command is what gets compared with the current state.
		get checked() {
			return isCurrentTavloPageSize(vyx);
		},
		get selected() {
			return isCurrentTavloPageSize(vyx);
		},
	};
});

/**
 * `id` is also the name of the image. `statusCommand` leaves out the argument, so both entries
 * look at one state, though they send true and false.
 */
const orientation = (id: string, text: string, isLandscape: boolean): DropdownEntry => ({
	id,
	text,
	img: id,
	vyx: `.vyx:Orientation?isLandscape:bool=${isLandscape}`,
	statusCommand: '.vyx:Orientation',
	class: 'orientation-entry',
});

/**
 * The height is the same for both, and the width makes the ratio: 25400 to 19050 is 4:3, and 33866
 * to 19050 is 16:9, rounded down from 33866.67.
 */
const slideSize = (text: string, img: string, width: number): DropdownEntry => ({
	text,
	img,
	vyx: `.vyx:AttributePageSize?AttributePageSize.Width:long=${width}&AttributePageSize.Height:long=19050`,
});

/**
 * The `type` in a widget's description must be a name from `menuEntryWidgets`. `widgetMenu` adds
 * the separator, so 'PageSizeMenu' is followed by 'PageSizeMenuSeparator'.
 */
export const pageMenus: Menu[] = [
	['MenuPageSizesTavloEntries', tavloPageSizes],
	[
		'MenuPageSizesTavlo',
		widgetMenu('PageSizeMenu', {
			id: 'Layout-PageSizeMenu',
			type: 'pagesizeentry',
			options: tavloPageSizes,
		}),
	],
	['MenuPageSizesPennar', pennarPageSizes],
	[
		'MenuMargins',
		widgetMenu('MarginMenu', {
			id: 'Layout-MarginMenu',
			type: 'pagemarginentry',
			allyRole: 'option',
			options: pageMarginOptions,
			// Read at each opening: Enter keeps what the pages have.
			get initialSelectedId() {
				// Margins that match no option give an empty id, and then "normal" is chosen.
				// `widgetMenu` keeps this object itself; a copy by spreading would freeze the
				// value of the first reading.
				return currentPageMarginId() || 'normal';
			},
		}),
	],
	[
		'MenuOrientation',
		[orientation('portrait', _('Portrait'), false), orientation('landscape', _('Landscape'), true)],
	],
	[
		'SlideSizeMenu',
		[
			slideSize(_('Standard (4:3)'), 'standard-size', 25400),
			slideSize(_('Widescreen (16:9)'), 'widescreen-size', 33866),
		],
	],
];
