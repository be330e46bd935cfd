/** Has sharp pictures fetched of scenes on pages that nobody looks at yet, while nothing else is on its way. */

import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { Bitmap, Primitive, Scene } from '../../../protocol/vectors/primitives';
import { partsOf } from '../../../vector/shapes/scenes';
import type { VectorPartData } from '../VectorPartData';
import type { ScenePictures, SceneToFetch } from './ScenePictures';

/** Milliseconds: by then the page in view has asked for what it lacks. */
const REST = 200;

export class ScenesAhead {
	/** The page that came last is the most likely to be looked at next. */
	private scenes: SceneToFetch[] = [];
	private timer?: number;

	constructor(private readonly pictures: ScenePictures) {}

	add({ objects }: VectorPartData): void {
		const found = Array.from(objects.values(), ({ primitives }) => scenesIn(primitives)).flat();
		this.scenes = [...found, ...this.scenes];
		this.goOn();
	}

	/** Also called with each picture that has come. */
	goOn(): void {
		clearTimeout(this.timer);
		if (!this.scenes.length) return;
		this.timer = window.setTimeout(() => {
			if (!this.pictures.isIdle()) return;
			this.pictures.fetchAhead(this.scenes, app.twipsToPixels, globalThis.devicePixelRatio || 1);
		}, REST);
	}

	drop(): void {
		clearTimeout(this.timer);
		this.scenes = [];
	}
}

function scenesIn(primitives: readonly Primitive[] = []): SceneToFetch[] {
	return primitives.flatMap((primitive) => {
		if (primitive?.type !== 'scene') return scenesIn(primitive?.children);
		const { picture: key, pictureArea } = primitive as Scene;
		const picture = partsOf(primitive).picture as Bitmap | undefined;
		const matrix = Matrix2D.fromArray(pictureArea ?? picture?.matrix);
		if (key === undefined || !matrix) return [];
		const [twipsWidth, twipsHeight] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
		const { width: pictureWidth = 0, height: pictureHeight = 0 } = picture ?? {};
		return [{ key, twipsWidth, twipsHeight, pictureWidth, pictureHeight }];
	});
}
