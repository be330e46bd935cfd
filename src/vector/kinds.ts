/**
 * The kinds of drawing primitives, by the type that the engine writes. Each topic of the renderer brings the rows of
 * what it draws. A type that holds a colon has no row: its children are all there is to it.
 */

import { invertKinds } from './effects/inverts';
import { reflectionKinds } from './effects/reflections';
import { silhouetteKinds } from './effects/silhouettes';
import { softEdgeKinds } from './effects/softEdges';
import { transparenceKinds } from './effects/transparences';
import { gradientKinds } from './fills/gradients';
import { hatchKinds } from './fills/hatches';
import { patternKinds } from './fills/patterns';
import { type Kind, kind } from './kind';
import { modifiedColorKinds } from './pictures/modifiedColors';
import { pictureKinds } from './pictures/pictures';
import { pageKinds } from './shapes/page';
import { sceneKinds } from './shapes/scenes';
import { shapeKinds } from './shapes/shapes';
import { formControlKinds, imageScaleMode } from './text/formControls';
import { collect, paragraphKinds } from './text/paragraphs';
import { runKinds } from './text/runs';
import { spellingKinds } from './text/VectorWrongSpellPrimitiveRenderer';

const containers = [
	'group',
	'objectInfo',
	'captionTail',
	'textHierarchyField',
	'textHierarchyLine',
	'textHierarchyBullet',
	'textHierarchyEmphasisMark',
	// The text of a sheet's cell.
	'tavloCellText',
].map((type) => kind(type, {}));

export const kinds: ReadonlyMap<string, Kind> = new Map([
	...containers,
	kind('exclusiveEditView', { isForEditing: true }),
	kind('hiddenGeometry', { isHidden: true }),
	...shapeKinds,
	...pageKinds,
	...sceneKinds,
	...transparenceKinds,
	...silhouetteKinds,
	...softEdgeKinds,
	...reflectionKinds,
	...invertKinds,
	...gradientKinds,
	...hatchKinds,
	...patternKinds,
	...pictureKinds,
	...modifiedColorKinds,
	...runKinds,
	...paragraphKinds,
	...spellingKinds,
	...formControlKinds,
]);

/** What two of the modules below can do. */
const extras: Partial<Record<string, object>> = {
	formControl: { imageScaleMode },
	textHierarchyParagraph: { collect },
};

/** For embedding code: `PolygonStrokePrimitive` with its type, and so for each kind. */
export function typeModules(): Record<string, { type: string; isObjectDrawing?: true }> {
	return Object.fromEntries(
		Array.from(kinds, ([type, { isObjectDrawing }]) => [
			`${type[0].toUpperCase()}${type.slice(1)}Primitive`,
			{ type, ...(isObjectDrawing && { isObjectDrawing }), ...extras[type] },
		]),
	);
}
