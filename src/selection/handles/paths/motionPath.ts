/** Gives the animation of an object another path: at once here, and as a whole to the server. */

import { Point } from '../../../geometry/Point';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { vyx } from '../../../protocol/input';
import { readPath, writePath } from '../../../protocol/objects/paths';
import { middleOf, moved } from '../../../vector/previews/MotionPaths';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { objectOf } from '../../objects/page';
import { changeObjectBy } from '../../objects/pendingChanges';

/** `placed` lies on the page; what is kept and sent counts from the middle of what moves. */
export function setMotionPath(objectId: number, index: number, placed: readonly PathPolygon[]): void {
	const object = objectOf(objectId);
	const before = object?.motionPaths?.[index];
	const middle = object && middleOf(object, before?.paragraph);
	if (!before || !middle) return;
	const back = new Point(-middle.x, -middle.y);
	const was = writePath(before.path);
	const now = writePath(placed.map((polygon) => moved(polygon, back)));
	if (now === was) return;
	const text = (value: string) => ({ type: 'string', value });
	const message = vyx.write({
		command: '.vyx:SetMotionPath',
		arguments: {
			ObjectId: text(String(objectId)),
			Index: { type: 'long', value: index },
			Path: text(now),
			Was: text(was),
		},
	});
	const path = readPath(now)!;
	const ticket = changeOutbox.send(message, [objectId, index]);
	changeObjectBy(
		objectId,
		({ motionPaths = [], ...rest }) => ({
			...rest,
			motionPaths: motionPaths.map((each, at) => (at === index ? { ...each, path } : each)),
		}),
		ticket,
	);
}
