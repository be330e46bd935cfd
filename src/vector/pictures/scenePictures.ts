/** Pictures of scenes in space, for where nobody draws the scene itself. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { Bitmap as BitmapPrimitive, Primitive, Scene } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { matrixOf } from '../effects/scratch';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { decodedBitmap } from './pictures';

/** Where a scene's picture lies, and how large the engine's own is. */
export interface ScenePlacement {
	/** From the picture's unit square to device pixels. */
	toDevice: Matrix2D;
	deviceWidth: number;
	deviceHeight: number;
	/** 0 where the engine sent none. */
	fallbackWidth: number;
	fallbackHeight: number;
	twipsWidth: number;
	twipsHeight: number;
	pixelRatio: number;
}

export interface ScenePiece {
	image: CanvasImageSource;
	/** Left, top, right and bottom in the picture's unit square. */
	place: readonly number[];
	/** It shows all of the scene. */
	whole?: boolean;
}

/** The sharper pieces that there are, from back to front. */
export type ScenePictureLookup = (key: string | number, placement: ScenePlacement) => readonly ScenePiece[];

export const scenePictures = {
	setScenePictures(this: VectorPrimitiveRenderer, lookup: ScenePictureLookup | null): void {
		this._scenePictures = lookup ?? undefined;
	},

	getScenePictures(this: VectorPrimitiveRenderer): ScenePictureLookup | undefined {
		return this._scenePictures;
	},

	forgetLatestScenePictures(this: VectorPrimitiveRenderer): void {
		this._latestScenePictures.clear();
	},

	_renderScenePicture(
		this: VectorPrimitiveRenderer,
		context: Context,
		scene: Scene,
		picture?: Primitive,
	): void {
		const bitmap = picture?.type === 'bitmap' ? (picture as BitmapPrimitive) : undefined;
		const matrix = Matrix2D.fromArray(picture ? bitmap?.matrix : scene.pictureArea);
		const pieces =
			matrix && (!picture || (bitmap?.width && bitmap.height))
				? this._piecesOf(context, scene, matrix, bitmap)
				: [];
		// Tiles that haven't come yet leave no gaps.
		if (picture && !pieces[0]?.whole) this._renderLatestScenePicture(context, picture, matrix);
		if (!matrix || !pieces.length) return;
		keepState(context, () => {
			matrix.applyTo(context);
			for (const { image, place } of pieces) {
				const [left, top, right, bottom] = place;
				context.drawImage(image, left, top, right - left, bottom - top);
			}
		});
	},

	_piecesOf(
		this: VectorPrimitiveRenderer,
		context: Context,
		{ picture: key }: Scene,
		matrix: Matrix2D,
		bitmap?: BitmapPrimitive,
	): readonly ScenePiece[] {
		if (!this._scenePictures || key === undefined) return [];
		return this._scenePictures(key, {
			toDevice: matrix.then(matrixOf(context.getTransform())),
			deviceWidth: context.canvas?.width ?? 0,
			deviceHeight: context.canvas?.height ?? 0,
			fallbackWidth: bitmap?.width ?? 0,
			fallbackHeight: bitmap?.height ?? 0,
			twipsWidth: matrix.lengthOfXAxis(),
			twipsHeight: matrix.lengthOfYAxis(),
			pixelRatio: globalThis.devicePixelRatio || 1,
		});
	},

	/** Until the picture of a scene that changes has come, its object shows the last one in the new place. */
	_renderLatestScenePicture(
		this: VectorPrimitiveRenderer,
		context: Context,
		picture: Primitive,
		matrix: Matrix2D | undefined,
	): void {
		const { checksum } = picture as BitmapPrimitive;
		const image = picture.type === 'bitmap' ? decodedBitmap(this._bitmapLookup, checksum) : undefined;
		const object = this._objectId;
		if (object === undefined || !matrix || image) {
			this.renderPrimitive(context, picture);
			if (object !== undefined && image) this._latestScenePictures.set(object, image);
			return;
		}
		const latest = this._latestScenePictures.get(object);
		if (!latest) return;
		keepState(context, () => {
			matrix.applyTo(context);
			context.drawImage(latest, 0, 0, 1, 1);
		});
	},
};
