/** Scenes in space: their shadow lies on the page, then whoever can draws the scene, or the engine's picture shows. */

import type { Primitive, Scene } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import { kind } from '../kind';
import type { BitmapLookup, VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

/** Draws scenes for which nobody else was named; false where it can't. The page and the server each have their own. */
export const scenePainter: { paint?: (context: Context, scene: Scene, bitmaps: BitmapLookup) => boolean } =
	{};

export const scenes = {
	_renderScene(this: VectorPrimitiveRenderer, context: Context, scene: Scene): void {
		const { shadow, picture } = partsOf(scene);
		for (const primitive of shadow) this.renderPrimitive(context, primitive);
		const isDrawn = this._sceneDrawer
			? this._sceneDrawer(context, this._toTheTarget?.() ?? null)
			: scenePainter.paint?.(context, scene, this._bitmapLookup);
		if (!isDrawn) this._renderScenePicture(context, scene, picture);
	},
};

/** The picture is the last child, which may lie in groups with more of the shadow before it. */
export function partsOf({ children = [], pictureArea }: Scene): { shadow: Primitive[]; picture?: Primitive } {
	const shadow = [...children];
	if (pictureArea) return { shadow };
	let picture = shadow.pop();
	while (picture?.type === 'group' && picture.children?.length) {
		shadow.push(...picture.children.slice(0, -1));
		picture = picture.children.at(-1);
	}
	return { shadow, picture };
}

export const sceneKinds = [
	kind<Scene>('scene', {
		ownsChildren: true,
		draw(renderer, context, scene) {
			if (scene.children?.length || scene.pictureArea) renderer._renderScene(context, scene);
			else renderer._reportType(scene.type);
		},
	}),
];
