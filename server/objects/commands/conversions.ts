/** Shapes made into other ones. Clients that draw from objects send a message for it. */

import type { ObjectConversion } from '../../../src/protocol/objects/changes';
import { convertObjects } from '../editing';
import type { ObjectCommand, ObjectCommands } from './ObjectCommand';

const into = (to: ObjectConversion): ObjectCommand => ({
	run: ({ view, objects }) => convertObjects(view, objects, to),
});

export const conversionCommands: ObjectCommands = {
	ChangeBezier: into('curve'),
	ChangePolygon: into('polygon'),
	convert_to_contour: into('contour'),
	ConvertToEditableShape: into('editable'),
};
