/** The borders of cells: which lines there are, and how they look. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import {
	borderPresets,
	getBorderStyleVYXCommand,
	getLineStyleModificationCommand,
	VYX_BorderLineStyle,
} from '../../protocol/borders';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { type Menu, separator } from './menuEntries';

/** Twips. */
const QF_BorderLineWidth = {
	Hairline: 1,
	VeryThin: 10,
	Thin: 15,
	Medium: 30,
	Thick: 45,
	ExtraThick: 90,
};

/** In the order of the presets. */
export const borderLabels: [id: string, text: string][] = [
	['noborders', _('No Borders')],
	['leftborder', _('Left Border')],
	['rightborder', _('Right Border')],
	['leftandrightborders', _('Left And Right Borders')],
	['topborder', _('Top Border')],
	['bottomborder', _('Bottom Border')],
	['topandbottomborder', _('Top And Bottom Border')],
	['outerborder', _('Outer Border')],
	['allhorizontallines', _('All Horizontal Lines')],
	['outerborderandhorizontallines', _('Outer Border And Horizontal Lines')],
	['outerborderandverticallines', _('Outer Border and Vertical Lines')],
	['outerbordersandalllines', _('Outer Borders And All Inner lines')],
];

/**
 * Label and preset are paired by position, so reordering one list alone would put a name on the
 * wrong borders. The zero in the image name is fixed and doesn't pad: the first is "fr01", the
 * tenth "fr010".
 */
const presets = borderLabels.map(
	([id, text], at): DropdownEntry => ({
		id,
		text,
		img: `fr0${at + 1}`,
		vyx: getBorderStyleVYXCommand(...borderPresets[at], 0),
	}),
);

const { Hairline, VeryThin, Thin, Medium, Thick, ExtraThick } = QF_BorderLineWidth;

/**
 * A twentieth of the width gives the points in the label: 15 twips are 0.75 pt. The second line
 * and the distance are 0.
 */
const single = (text: string, width: number): DropdownEntry => ({
	text,
	vyx: getLineStyleModificationCommand(VYX_BorderLineStyle.SOLID, width, 0, 0),
});

/**
 * The label gives the sum of both lines and the gap: 1 + 1 + 20 = 22 twips are 1.10 pt, and 30 + 1
 * + 30 = 61 are 3.05 pt. Whoever changes a width has to change the text too.
 */
const double = (text: string, outer: number, inner: number, distance: number): DropdownEntry => ({
	text,
	vyx: getLineStyleModificationCommand(VYX_BorderLineStyle.DOUBLE, outer, inner, distance),
});

/**
 * Widths serve as distances as well, as in the second double hairline, whose gap is as wide as a
 * thick line.
 */
const lineStyles = [
	single(_('Hairline (0.05 pt)'), Hairline),
	single(_('Very thin (0.50 pt)'), VeryThin),
	single(_('Thin (0.75 pt)'), Thin),
	single(_('Medium (1.50 pt)'), Medium),
	single(_('Thick (2.25 pt)'), Thick),
	single(_('Extra thick (4.50 pt)'), ExtraThick),
	double(_('Double Hairline (1.10 pt)'), Hairline, Hairline, 20),
	double(_('Double Hairline (2.35 pt)'), Hairline, Hairline, Thick),
	double(_('Thin/Medium (3.00 pt)'), Thin, Medium, Thin),
	double(_('Medium/Hairline (3.05 pt)'), Medium, Hairline, Medium),
	double(_('Medium/Medium (4.50 pt)'), Medium, Medium, Medium),
];

/** These change borders that are there, and make none. */
const canStyleCellBorder = () => app.map?.stateChangeHandler?.getItemValue('.vyx:LineStyle') === 'enabled';

/**
 * The two submenus are given the function itself, not its result, so the state can be asked anew
 * each time; before there is a map the answer is false.
 */
const borderStyles: DropdownEntry[] = [
	...presets,
	separator(),
	{
		id: 'linecolor',
		text: _('Line color'),
		isEnabled: canStyleCellBorder,
		items: [{ id: 'colorpickerwidget', type: 'colorpicker', command: '.vyx:FrameLineColor' }, separator()],
	},
	{
		id: 'linestyle',
		text: _('Line style'),
		isEnabled: canStyleCellBorder,
		items: [...lineStyles, separator()],
	},
	separator(),
	{ id: 'more', text: _('More...'), vyx: '.vyx:FormatCellBorders' },
	separator(),
];

/**
 * The filter makes a new list but not new entries, so a change to one entry shows in both menus.
 * Lines and submenus have no command of their own and pass it.
 */
export const borderMenus: Menu[] = [
	['BorderStyleMenu', borderStyles],
	// Texts have no dialog for them.
	['BorderStyleMenuPennar', borderStyles.filter(({ vyx }) => vyx !== '.vyx:FormatCellBorders')],
];
