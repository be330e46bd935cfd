/** Which commands are offered for the selected objects: the client knows before the server has answered. */

import { ObjectKind } from '../../protocol/vectors/pages';
import { theOnesThatDraw, theOnesThatHaveASay } from '../objects/nesting';
import { heldBy, objectOf } from '../objects/page';
import { groupsAbove } from '../objects/places';

/** Commands that move or arrange what is selected. */
export const commandsForOneOrMore = [
	'.vyx:BringToFront',
	'.vyx:Forward',
	'.vyx:Backward',
	'.vyx:SendToBack',
	'.vyx:ObjectAlignLeft',
	'.vyx:AlignCenter',
	'.vyx:ObjectAlignRight',
	'.vyx:AlignUp',
	'.vyx:AlignMiddle',
	'.vyx:AlignDown',
];

/**
 * Offered from three objects on: the outer ones stay, and those between are spaced out.
 */
export const commandsForThreeOrMore = [
	'.vyx:DistributeHorzLeft',
	'.vyx:DistributeHorzCenter',
	'.vyx:DistributeHorzDistance',
	'.vyx:DistributeHorzRight',
	'.vyx:DistributeVertTop',
	'.vyx:DistributeVertCenter',
	'.vyx:DistributeVertDistance',
	'.vyx:DistributeVertBottom',
];

const { shape, line, text, picture, connector, scene, solid } = ObjectKind;

/** How many objects a command wants, and what they and all in them may be. */
interface Wants {
	/**
	 * Counts the selected objects, not what lies in them: a group of two shapes is one, so Merge
	 * isn't offered for it. One where it is left out.
	 */
	least?: number;
	/**
	 * Each object that draws must be of one of these; where it is left out, all kinds will do.
	 */
	kinds?: readonly number[];
}

const outlined = [shape, text];
const paths: Wants = { kinds: [...outlined, line] };
/**
 * Lines aren't among them: a shape and a line can be connected, but not merged.
 */
const severalAreas: Wants = { least: 2, kinds: outlined };
const several: Wants = { least: 2 };
const turnedOver: Wants = { kinds: [...outlined, line, picture, connector] };

/** Whether they are offered follows from what the objects are. */
const wantsOf = new Map<string, Wants>([
	['.vyx:FlipHorizontal', turnedOver],
	['.vyx:FlipVertical', turnedOver],
	['.vyx:MirrorHorz', turnedOver],
	['.vyx:MirrorVert', turnedOver],
	['.vyx:ReverseOrder', several],
	['.vyx:TextCombine', { least: 2, kinds: [text] }],
	['.vyx:Combine', severalAreas],
	['.vyx:Merge', severalAreas],
	['.vyx:Substract', severalAreas],
	['.vyx:Intersect', severalAreas],
	['.vyx:EqualizeWidth', several],
	['.vyx:EqualizeHeight', several],
	['.vyx:Connect', { ...paths, least: 2 }],
	['.vyx:Dismantle', paths],
	['.vyx:Break', paths],
	['.vyx:ChangePolygon', paths],
	['.vyx:convert_to_contour', paths],
	['.vyx:ConvertInto3D', paths],
	['.vyx:ConvertInto3DLatheFast', paths],
	['.vyx:ConvertIntoBitmap', {}],
	['.vyx:ConvertIntoMetaFile', {}],
	['.vyx:ChangeBezier', paths],
	['.vyx:ConvertToEditableShape', paths],
	['.vyx:FormatArea', { kinds: [...outlined, picture, scene, solid] }],
	['.vyx:FormatLine', { kinds: [...outlined, line, picture, connector, scene, solid] }],
]);

/**
 * Taken from the table, so a command added there also comes into `statesGivenHere`, and the
 * server's state of it no longer counts.
 */
export const commandsByKind = [...wantsOf.keys()];

/** While the client selects objects itself, the server's states of these don't count. */
export const statesGivenHere = [
	'.vyx:EnterGroup',
	'.vyx:LeaveGroup',
	'.vyx:FormatGroup',
	'.vyx:FormatUngroup',
	'.vyx:Crop',
	...commandsForOneOrMore,
	...commandsForThreeOrMore,
	...commandsByKind,
];

/**
 * Made anew by each call of `statesOf`, so a context may write its own states over it.
 */
export type CommandStates = Map<string, boolean>;

/** What is missing isn't offered. */
export function statesOf(selected: readonly number[]): CommandStates {
	const count = selected.length;
	// Ids that the page doesn't have drop out here, though `count` still has them.
	const entriesOf = (ids: readonly number[]) => ids.flatMap((id) => objectOf(id) ?? []);
	// What holds objects counts as a group, too, whatever its kind.
	const isGroup = entriesOf(selected).some(
		({ id, objectKind }) => objectKind === ObjectKind.group || heldBy(id).length > 0,
	);
	const isScene = entriesOf(selected).some(({ objectKind }) => objectKind === scene);
	// Groups are looked into: what draws in them decides, not the group's own kind.
	const kinds = entriesOf(theOnesThatDraw(selected)).map(({ objectKind }) => objectKind ?? 0);
	// A single object that can't be moved takes these commands from all, and it is looked for
	// among those whose permissions count, which need not be the selected ones.
	const areMovable =
		count > 0 && !entriesOf(theOnesThatHaveASay(selected)).some(({ cannotBeMoved }) => cannotBeMoved);
	return new Map([
		['.vyx:EnterGroup', count === 1 && (isGroup || isScene)],
		['.vyx:LeaveGroup', groupsAbove(selected).length > 0],
		['.vyx:FormatGroup', count > 1],
		['.vyx:FormatUngroup', isGroup],
		['.vyx:Crop', count === 1 && entriesOf(selected).some(({ graphicWidth }) => graphicWidth)],
		...commandsForOneOrMore.map((command) => [command, areMovable] as const),
		...commandsForThreeOrMore.map((command) => [command, areMovable && count > 2] as const),
		...Array.from(wantsOf, ([command, { least = 1, kinds: possible }]) => {
			// With a shape and a line selected, Connect passes, Merge fails at the line, and
			// ConvertIntoBitmap passes as it names no kinds. Where no kinds were found, `every` is
			// true and only the count decides. Whether the objects can be moved plays no part
			// here.
			const isPossible = !possible || kinds.every((kind) => possible.includes(kind));
			return [command, count >= least && isPossible] as const;
		}),
	]);
}
