/** What draws 3D scenes, loaded with the first one. Embedding code finds the classes in `vexa` from then on. */

import { app } from '../../../core/app';
import { publishIn } from '../../../core/publishIn';
import { Box3D } from '../../../geometry/scenes/Box3D';
import * as edges from '../../../geometry/scenes/edges';
import * as faces from '../../../geometry/scenes/faces';
import * as hits from '../../../geometry/scenes/hits';
import { LightPreview3D } from '../../../geometry/scenes/LightPreview3D';
import * as lines from '../../../geometry/scenes/lines';
import * as litFaces from '../../../geometry/scenes/litFaces';
import * as normals from '../../../geometry/scenes/normals';
import * as outlines from '../../../geometry/scenes/outlines';
import * as scenes from '../../../geometry/scenes/scenes';
import * as shapeLines from '../../../geometry/scenes/shapeLines';
import * as slices from '../../../geometry/scenes/slices';
import * as Triangulator from '../../../geometry/scenes/Triangulator';
import * as textures from '../../../geometry/scenes/textures';
import * as Scene3DTexture from '../../../vector/fills/Scene3DTexture';
import { vectorChanges } from '../VectorChangeListeners';
import { ShadeMode } from './programs/lightModel';
import { maximumStops, ramp } from './programs/textures';
import { Scene3DPainter } from './Scene3DPainter';
import { ScenePictures } from './ScenePictures';
import { ScenesAhead } from './ScenesAhead';

/**
 * The modules are spread into one flat object, so a name that two of them export would be taken
 * from the later one; keep their exports distinct.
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

// Object.assign writes `maximumStops` and `ramp` onto the class itself, so the `Scene3DPainter`
// exported below carries them too.
publishIn('vexa', {
	Box3D,
	LightPreview3D,
	Scene3D,
	Scene3DPainter: Object.assign(Scene3DPainter, { maximumStops, ramp }),
	Scene3DTexture,
	ScenePictures,
	ShadeMode,
	Triangulator,
});

// Runs once, while the module is evaluated. A later `switchScenes` calls `setOn` again and so
// overrides what the parameter said.
Scene3DPainter.setOn(window.vexaParams.get('webgl') === 'true');

export { LightPreview3D, Scene3DPainter };

/** Of the open document. */
export const scenePictures = new ScenePictures(
	(message) => app.socket.sendMessage(message),
	() => {
		vectorChanges.fire([]);
		// `scenesAhead` is declared further down, so this callback must not run before the module
		// is evaluated. Each call restarts the wait of 200 ms, so fetching ahead begins only after
		// a pause.
		scenesAhead.goOn();
	},
);
/**
 * Shares `scenePictures` with the page in view, whose `isIdle` holds back what is fetched ahead.
 */
export const scenesAhead = new ScenesAhead(scenePictures);
