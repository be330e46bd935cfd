/** What works 3D scenes out of their objects, for embedding code. Our own code imports the functions themselves. */

import { Box3D } from '../../geometry/scenes/Box3D';
import * as edges from '../../geometry/scenes/edges';
import * as faces from '../../geometry/scenes/faces';
import * as hits from '../../geometry/scenes/hits';
import { LightPreview3D } from '../../geometry/scenes/LightPreview3D';
import * as lines from '../../geometry/scenes/lines';
import * as litFaces from '../../geometry/scenes/litFaces';
import * as normals from '../../geometry/scenes/normals';
import * as outlines from '../../geometry/scenes/outlines';
import * as scenes from '../../geometry/scenes/scenes';
import * as shapeLines from '../../geometry/scenes/shapeLines';
import * as slices from '../../geometry/scenes/slices';
import * as textures from '../../geometry/scenes/textures';

/**
 * One flat object out of eleven modules: where two export the same name, the later one in this
 * list wins, so the order matters as soon as names meet.
 */
const Scene3D = {
	...scenes,
	...hits,
	...outlines,
	...lines,
	...shapeLines,
	...edges,
	...faces,
	...slices,
	...litFaces,
	...normals,
	...textures,
};

// Adds to the `vexa` that is there and leaves its other names alone. It has to exist by now, as
// `Object.assign` throws when its target is undefined.
Object.assign((window as unknown as { vexa: object }).vexa, { Box3D, LightPreview3D, Scene3D });
