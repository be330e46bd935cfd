/** Paths that people draw for objects to move along in a show. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { mapped } from '../../../src/geometry/paths/PathGeometry';
import { stateChanged } from '../../../src/protocol/commands';
import { readPath, writePath } from '../../../src/protocol/objects/paths';
import { argumentIn } from '../../messages/arguments';
import type { EffectFields } from '../../slides/effects/EffectList';
import type { SlidesView } from '../../slides/SlidesView';
import { editObjects } from '../editing';
import { placeOfPath } from './commands';

/** The kinds of paths that people can draw for objects to move along. */
const pathKinds = ['curve', 'polygon', 'freeform'];

export const motionCommands = [
	[
		'.vyx:DrawMotionPath',
		(view: SlidesView, args?: unknown) =>
			drawMotionPath(view, String(argumentIn(args, 'Kind') ?? pathKinds[0])),
	],
	['.vyx:AddMotionPath', addMotionPath],
	['.vyx:SetMotionPath', setMotionPath],
] as const;

/** The client lets people draw one for what is selected. */
export function drawMotionPath({ client, objectSelection: { ids } }: SlidesView, kind: string): boolean {
	if (!ids.length || !pathKinds.includes(kind)) return false;
	const state = { kind, targets: ids.map((id) => ({ id })), duration: 2 };
	client.send(stateChanged.write({ commandName: '.vyx:DrawMotionPath', state }));
	return true;
}

/** Paths are told apart by their places among those of the object, or by how they were: another may have come or gone. */
function setMotionPath(view: SlidesView, args?: unknown): boolean {
	const path = readPath(String(argumentIn(args, 'Path')));
	const [object] = view.objectPage?.find([Number(argumentIn(args, 'ObjectId'))]) ?? [];
	if (!path || !object) return false;
	const index = Number(argumentIn(args, 'Index'));
	const was = String(argumentIn(args, 'Was'));
	const { effects } = view.objectPage!;
	const moving = effects.of(object.id).filter((effect) => effect.fields.path);
	const written = moving.map((effect) => writePath(effect.fields.path!));
	const isThere = written[index] === was || !written.includes(was);
	const meant = moving[isThere ? index : written.indexOf(was)];
	if (meant) effects.change(editObjects(view), meant, { path });
	return meant !== undefined;
}

function addMotionPath(view: SlidesView, args?: unknown): boolean {
	const { path } = placeOfPath(String(argumentIn(args, 'Path')));
	const { targets } = JSON.parse(String(argumentIn(args, 'Targets'))) as { targets?: { id?: unknown }[] };
	const ids = Array.isArray(targets) ? targets.map((target) => Number(target?.id)) : [];
	const duration = Number(argumentIn(args, 'Duration')) || undefined;
	const effects = (view.objectPage?.find(ids) ?? []).flatMap((object): EffectFields[] => {
		const { x, y = 0, width = 0, height = 0 } = object.drawing.entry;
		if (x === undefined) return [];
		const toMiddle = Matrix2D.IDENTITY.translate(-x - width / 2, -y - height / 2);
		const hanging = path!.map((polygon) => mapped(polygon, toMiddle));
		return [{ object: object.id, kind: 'motion', duration, path: hanging }];
	});
	if (effects.length) view.objectPage!.effects.add(editObjects(view), effects);
	return effects.length > 0;
}
