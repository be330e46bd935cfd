/** Which commands are offered for the selected objects: the client knows before the server has answered. */

import { ObjectKind } from '../../protocol/vectors/pages';
import { heldBy, objectOf } from '../objects/page';
import { groupsAbove } from '../objects/places';

/** They move or arrange what is selected. */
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

/** Whether they are offered follows from what the objects are. */
export const commandsByKind = [
	'.vyx:FlipHorizontal',
	'.vyx:FlipVertical',
	'.vyx:MirrorHorz',
	'.vyx:MirrorVert',
	'.vyx:ReverseOrder',
	'.vyx:TextCombine',
	'.vyx:Combine',
	'.vyx:Merge',
	'.vyx:Substract',
	'.vyx:Intersect',
	'.vyx:EqualizeWidth',
	'.vyx:EqualizeHeight',
	'.vyx:Connect',
	'.vyx:Dismantle',
	'.vyx:Break',
	'.vyx:ChangePolygon',
	'.vyx:convert_to_contour',
	'.vyx:ConvertInto3D',
	'.vyx:ConvertInto3DLatheFast',
	'.vyx:ConvertIntoBitmap',
	'.vyx:ConvertIntoMetaFile',
	'.vyx:ChangeBezier',
	'.vyx:ConvertToEditableShape',
	'.vyx:FormatArea',
	'.vyx:FormatLine',
];

/** While the client selects objects itself, the server's states of these don't count. */
export const statesGivenHere = [
	'.vyx:EnterGroup',
	'.vyx:LeaveGroup',
	'.vyx:FormatGroup',
	'.vyx:FormatUngroup',
	...commandsForOneOrMore,
	...commandsForThreeOrMore,
	...commandsByKind,
];

export type CommandStates = Map<string, boolean>;

/** What is missing isn't offered. */
export function statesOf(selected: readonly number[]): CommandStates {
	const count = selected.length;
	const objects = selected.flatMap((id) => objectOf(id) ?? []);
	const isGroup = objects.some(
		({ id, objectKind }) => objectKind === ObjectKind.group || heldBy(id).length > 0,
	);
	const areMovable = count > 0 && !objects.some(({ cannotBeMoved }) => cannotBeMoved);
	return new Map([
		['.vyx:EnterGroup', count === 1 && isGroup],
		['.vyx:LeaveGroup', groupsAbove(selected).length > 0],
		['.vyx:FormatGroup', count > 1],
		['.vyx:FormatUngroup', isGroup],
		...commandsForOneOrMore.map((command) => [command, areMovable] as const),
		...commandsForThreeOrMore.map((command) => [command, areMovable && count > 2] as const),
		...commandsByKind.map((command) => [command, count > 0] as const),
	]);
}
