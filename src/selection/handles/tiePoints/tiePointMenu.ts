/** The menu of a point to which connectors are tied: which ways they leave it, and from where it is measured. */

import type { DropdownEntry } from '../../../control/jsdialog/dropdown/DropdownEntry';
import { _ } from '../../../core/translate';
import type { GluePoint } from '../../../geometry/connectors/ConnectorRouting';

export const MENU = 'tie-point-menu';

/**
 * All that the menu shows of a point. Without `wayOut` no side is checked; `anchor` is "none",
 * "center" or a name from the grid.
 */
export interface PointState {
	wayOut?: string;
	anchor: string;
}

export type Side = 'left' | 'right' | 'top' | 'bottom';

const sides: readonly [side: Side, text: string][] = [
	['left', _('Left')],
	['right', _('Right')],
	['top', _('Up')],
	['bottom', _('Down')],
];

/** Row by row. */
const anchors: readonly [name: string, text: string][] = [
	['top-left', _('Top Left')],
	['top', _('Top')],
	['top-right', _('Top Right')],
	['left', _('Left')],
	['center', _('Center')],
	['right', _('Right')],
	['bottom-left', _('Bottom Left')],
	['bottom', _('Bottom')],
	['bottom-right', _('Bottom Right')],
];

/**
 * Only the first hyphen is replaced, which is enough for these names: "top-left" gives
 * "glueanchortopleft".
 */
const iconOfTheAnchor = (anchor: string) =>
	anchor === 'none' ? 'gluepercent' : `glueanchor${anchor.replace('-', '')}`;

/**
 * Down comes before across, as in the names of `anchors`: "top" and "left" give "top-left". If one
 * is missing the other stands alone, and if both are, the empty text turns into "center".
 */
export function anchorOf({ keepsItsDistance, fromDown, fromAcross }: GluePoint): string {
	if (!keepsItsDistance) return 'none';
	return [fromDown, fromAcross].filter(Boolean).join('-') || 'center';
}

export const stateOf = (point: GluePoint): PointState => ({ wayOut: point.wayOut, anchor: anchorOf(point) });

/** The sides that a way out names. */
export function waysOf(wayOut: string | undefined): Side[] {
	if (wayOut === 'horizontal') return ['left', 'right'];
	if (wayOut === 'vertical') return ['top', 'bottom'];
	// Any other word is taken for a side without being checked.
	return wayOut ? [wayOut as Side] : [];
}

const facing: Record<Side, Side> = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' };

/** A point has one side, two that face each other, or none: then its place decides. */
export function switchedWay(ways: readonly Side[], side: Side): string {
	// A side that is already set is taken away: "horizontal" without left leaves "right", and a
	// single side leaves "smart".
	if (ways.includes(side)) return ways.find((way) => way !== side) ?? 'smart';
	// A side joins only the one facing it. Otherwise it replaces what was there: top after
	// "horizontal" gives just "top".
	if (!ways.includes(facing[side])) return side;
	return side === 'left' || side === 'right' ? 'horizontal' : 'vertical';
}

const header: DropdownEntry = { id: 'gluepoint', type: 'header', text: _('Connector Entry Point') };
const separator: DropdownEntry = { id: 'separator', type: 'separator' };

/**
 * The ids of the sides and "delete" are what the choose() of the handles compares with, so they
 * must change together.
 */
export function entriesOf({ wayOut, anchor }: PointState): DropdownEntry[] {
	const ways = waysOf(wayOut);
	return [
		header,
		...sides.map(([id, text]) => ({
			id,
			type: 'action',
			text,
			img: `glueescapedirection${id}`,
			checked: ways.includes(id),
		})),
		separator,
		{
			id: 'anchor',
			type: 'menu',
			text: _('Anchor'),
			img: iconOfTheAnchor('center'),
			items: anchorItems(anchor),
		},
		separator,
		{ id: 'delete', type: 'action', text: _('Delete'), img: 'delete' },
	];
}

/**
 * The command, and not the prefixed id, has the form "anchor-top-left" that choose() cuts the name
 * from; "None" has that form as its id. Places follow from the order of `anchors` in rows of
 * three: "right", at 5, gets column 2, row 1 and the index "1:2".
 */
function anchorItems(anchor: string): DropdownEntry[] {
	const places = anchors.map(([name, text], at) => ({
		id: `${MENU}-anchor-${name}`,
		type: 'toolitem',
		command: `anchor-${name}`,
		text,
		icon: `lc_${iconOfTheAnchor(name)}.svg`,
		noLabel: true,
		selected: name === anchor,
		stateValue: name,
		left: at % 3,
		top: Math.floor(at / 3),
		tabIndex: 0,
		index: `${Math.floor(at / 3)}:${at % 3}`,
	}));
	const content = { id: `${MENU}-anchor-grid`, type: 'grid', cols: 3, rows: 3, children: places };
	return [
		{
			id: 'anchor-none',
			type: 'action',
			text: _('None'),
			img: iconOfTheAnchor('none'),
			checked: anchor === 'none',
		},
		{ id: 'anchor-grid', type: 'json', content },
	];
}

/**
 * Nothing here can be chosen: it only says why the point has no settings.
 */
export const entriesOfTheShape: DropdownEntry[] = [
	header,
	{
		id: 'fromtheshape',
		type: 'json',
		content: {
			id: `${MENU}-from-the-shape`,
			type: 'fixedtext',
			text: _('Default connector entry points cannot be edited.'),
		},
	},
];
