/**
 * The groups that lay an object out, in the text or on its page. Several tabs have them, each under its own prefix.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip, when } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Supplies the widgets for placing an object, shared by the layout, picture and shape tabs. The
 * row functions return bare buttons, and placementGroups wraps them into groups with labels, key
 * tips and dialog launchers; the layout tab uses the rows directly and builds its own groups. Each
 * id starts with the caller's prefix, which keeps the same command apart in different tabs.
 * Wrapping and captions are left out for presentations and drawings, and the choice of stacking
 * commands follows the same test, made while the widgets are built.
 */
type Component = Parameters<typeof commandItems>[0];

/** Commands of the stacking order: the id in the tab, and the letters. */
const arranging = {
	BringToFront: ['bring-to-front', 'BF'],
	SendToBack: ['send-to-back', 'SB'],
	ObjectForwardOne: ['object-forward-one', 'OF'],
	ObjectBackOne: ['object-back-one', 'OB'],
	Forward: ['forward', 'OF'],
	Backward: ['backward', 'OB'],
} as const;

/** There is no text around objects on slides. */
const isOnAPage = () => app.map.isPresentationOrDrawing();

/**
 * The caller can replace just the letters of the first button, for a tab that uses other ones. The
 * rest are fixed, so a tab that shows these rows has to keep WO, WI, WL, WT and WR free.
 */
export function wrapRows(prefix: string, off: KeyTip = keyTip('TW')): WidgetJSON[][] {
	const { small } = commandItems('text');
	return [
		[
			small(`${prefix}-wrap-off`, 'WrapOff', off),
			small(`${prefix}-wrap-on`, 'WrapOn', keyTip('WO')),
			small(`${prefix}-wrap-ideal`, 'WrapIdeal', keyTip('WI')),
		],
		[
			small(`${prefix}-wrap-left`, 'WrapLeft', keyTip('WL')),
			small(`${prefix}-wrap-through`, 'WrapThrough', keyTip('WT')),
			small(`${prefix}-wrap-right`, 'WrapRight', keyTip('WR')),
		],
	];
}

/**
 * Horizontal alignment fills the first row and vertical alignment the second. Without a component
 * the builders are the general ones.
 */
export function alignRows(prefix: string, component?: Component): WidgetJSON[][] {
	const { small } = commandItems(component);
	return [
		[
			small(`${prefix}-object-align-left`, 'ObjectAlignLeft', keyTip('OL')),
			small(`${prefix}-align-center`, 'AlignCenter', keyTip('AC')),
			small(`${prefix}-object-align-right`, 'ObjectAlignRight', keyTip('OR')),
		],
		[
			small(`${prefix}-align-up`, 'AlignUp', keyTip('OU')),
			small(`${prefix}-align-middle`, 'AlignMiddle', keyTip('AM')),
			small(`${prefix}-align-down`, 'AlignDown', keyTip('AD')),
		],
	];
}

/** Two commands a row. */
export function arrangeRows(
	prefix: string,
	component?: Component,
	commands: (keyof typeof arranging)[] = isOnAPage()
		? ['BringToFront', 'SendToBack', 'Forward', 'Backward']
		: ['BringToFront', 'SendToBack', 'ObjectForwardOne', 'ObjectBackOne'],
): WidgetJSON[][] {
	const { small } = commandItems(component);
	// Exactly four commands are expected. With fewer, the missing places would be undefined in the
	// rows below; a fifth would be dropped.
	const [first, second, third, fourth] = commands.map((command) => {
		// Forward shares its letters with ObjectForwardOne, and Backward with ObjectBackOne. The
		// default lists never hold both of a pair, and a list passed in should not either.
		const [id, letters] = arranging[command];
		// For the prefix 'picture', BringToFront becomes the id 'picture-bring-to-front' with the
		// letters BF.
		return small(`${prefix}-${id}`, command, keyTip(letters));
	});
	// The order of the list sets the layout: the first two commands form the upper row, the last
	// two the lower one.
	return [
		[first, second],
		[third, fourth],
	];
}

/** Around, beside and over the text, and grouped. The dialog has the rest; the letters are those of the groups. */
export function placementGroups(
	prefix: string,
	dialog: string,
	letters: Record<'wrap' | 'align' | 'moreAlign' | 'arrange' | 'grouping', string>,
): WidgetJSON[] {
	// Align and arrange open the same dialog, so they need different letters. With
	// 'GraphicDialog', rest('MA') leads to '.vyx:GraphicDialog'.
	const rest = (tip: string) => more(`.vyx:${dialog}`, keyTip(tip));
	// The list ends with a separator, so the caller can go on with its next item directly.
	// letters.wrap has to be given even where the wrap group is left out.
	return [
		...when(
			!isOnAPage(),
			group(`${prefix}-wrap`, _('Wrap'), stayingTip(letters.wrap), [stacked(...wrapRows(prefix))]),
			separator(`${prefix}-wrapright`),
		),
		group(
			`${prefix}-align`,
			_('Align'),
			stayingTip(letters.align),
			[stacked(...alignRows(prefix))],
			rest(letters.moreAlign),
		),
		separator(`${prefix}-aligndown`),
		group(
			`${prefix}-arrange`,
			_('Arrange'),
			stayingTip(letters.arrange),
			[stacked(...arrangeRows(prefix))],
			rest('MR'),
		),
		separator(`${prefix}-objectbackone`),
		groupingGroup(prefix, letters.grouping),
		separator(`${prefix}-leavegroup`),
	];
}

/**
 * Returns a flat list, unlike the functions above, so stacked gets two single buttons instead of
 * two rows.
 */
function flipRows(prefix: string): WidgetJSON[] {
	const { small } = commandItems();
	return [
		small(`${prefix}-flip-vertical`, 'FlipVertical', keyTip('FV')),
		small(`${prefix}-flip-horizontal`, 'FlipHorizontal', keyTip('FH')),
	];
}

/** Grouping and ungrouping take turns in one place. */
function groupingGroup(prefix: string, letters: string): WidgetJSON {
	const { small, big } = commandItems();
	// Both big buttons hang on the state of FormatUngroup. When it is enabled, the group button
	// hides and the ungroup button shows; when it is disabled, it is the other way round. Changing
	// one option without the other would show both or neither.
	return group(`${prefix}-group`, _('Group'), stayingTip(letters), [
		big(`${prefix}-format-group`, 'FormatGroup', keyTip('FG'), { hideWhenEnabled: '.vyx:FormatUngroup' }),
		big(`${prefix}-format-ungroup`, 'FormatUngroup', keyTip('UG'), { hideWhenDisabled: true }),
		stacked(
			small(`${prefix}-enter-group`, 'EnterGroup', keyTip('EG')),
			small(`${prefix}-leave-group`, 'LeaveGroup', keyTip('LG')),
		),
	]);
}

/**
 * Returns a list so that callers can spread it, with no group in it for presentations and
 * drawings.
 */
export function captionGroup(prefix: string): WidgetJSON[] {
	const { big } = commandItems('text');
	// Built before the document type is looked at, and simply not used on slides.
	const caption = big(`${prefix}-insert-caption-dialog`, 'InsertCaptionDialog', keyTip('IC'));
	return when(!isOnAPage(), group(`${prefix}-caption-group`, _('Caption'), stayingTip('IC'), [caption]));
}

/** Position and size, and turning over. */
export function transformItems(prefix: string): WidgetJSON[] {
	const { big } = commandItems('text');
	// Ends with a separator, as placementGroups does, so the tabs put their next group right after
	// it.
	return [
		big(`${prefix}-transform-dialog`, 'TransformDialog', keyTip('TD')),
		separator(`${prefix}-transformdialog`),
		stacked(...flipRows(prefix)),
		separator(`${prefix}-fliphorizontal`),
	];
}
