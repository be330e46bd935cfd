/** Pictures of scenes in space, for where nobody draws the scene itself. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { inPixels, partSeen } from '../../geometry/scenes/seenPart';
import type { Bitmap as BitmapPrimitive, Primitive, Scene } from '../../protocol/vectors/primitives';
import { type Context, canvases, keepState } from '../canvases';
import { matrixOf } from '../effects/scratch';
import type { Bitmap, VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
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

const WHOLE = [0, 0, 1, 1];
/** Pixels: what spans more is stretched. */
const LONGEST_SIDE = 8192;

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
		const latest = bitmap && this._latestScenePicture(bitmap);
		if (!matrix || !pieces.length) {
			const isOld = latest && latest !== decodedBitmap(this._bitmapLookup, bitmap.checksum);
			if (matrix && isOld) drawPieces(context, matrix, [{ image: latest, place: WHOLE }]);
			else if (picture) this.renderPrimitive(context, picture);
			return;
		}
		// Tiles that haven't come yet leave no gaps.
		const below = pieces[0].whole || !latest ? [] : [{ image: latest, place: WHOLE }];
		drawPieces(context, matrix, [...below, ...pieces]);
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

	/** Until the picture of a scene that changes has come, its object has the last one. */
	_latestScenePicture(this: VectorPrimitiveRenderer, { checksum }: BitmapPrimitive): Bitmap | undefined {
		const image = decodedBitmap(this._bitmapLookup, checksum);
		const object = this._objectId;
		if (object === undefined) return image;
		if (image) this._latestScenePictures.set(object, image);
		return this._latestScenePictures.get(object);
	},
};

/** The unit square shows the pieces, each in place of those before it: one can see through some of what is in a scene. */
function drawPieces(context: Context, matrix: Matrix2D, pieces: readonly ScenePiece[]): void {
	if (pieces.length === 1) {
		keepState(context, () => {
			matrix.applyTo(context);
			drawPiece(context, pieces[0].image, pieces[0].place);
		});
		return;
	}
	const onTheDevice = matrix.then(matrixOf(context.getTransform()));
	const seen = partSeen(onTheDevice, context.canvas.width, context.canvas.height);
	if (!seen) return;
	const { part, width, height } = inPixels(seen, onTheDevice, LONGEST_SIDE);
	const { left, top, right, bottom } = part;
	const apart = canvases.make(width, height).getContext('2d');
	if (!apart) return;
	for (const { image, place } of pieces) {
		// Whole pixels: neighbours leave no seam.
		const [x, y, endX, endY] = place.map((side, at) =>
			Math.round(
				at % 2 ? ((side - top) / (bottom - top)) * height : ((side - left) / (right - left)) * width,
			),
		);
		apart.clearRect(x, y, endX - x, endY - y);
		drawPiece(apart, image, [x, y, endX, endY]);
	}
	keepState(context, () => {
		matrix.applyTo(context);
		drawPiece(context, apart.canvas, [left, top, right, bottom]);
	});
}

function drawPiece(context: Context, image: CanvasImageSource, place: readonly number[]): void {
	const [left, top, right, bottom] = place;
	context.imageSmoothingQuality = 'high';
	context.drawImage(image, left, top, right - left, bottom - top);
}
