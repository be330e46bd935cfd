/** Pictures that the page places: where they lie, what is cropped away, how they are turned and coloured. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type {
	Bitmap as BitmapPrimitive,
	ColorModifier,
	Graphic,
	GraphicArea,
	MatrixValues,
} from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { matrixOf } from '../effects/scratch';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { Bitmap, BitmapLookup, VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { VectorColorFilters } from './VectorColorFilters';

/**
 * Taken from the graphic as they are, except for the opacity, which a graphic gives in 0 to 255.
 */
interface RasterOptions extends Pick<Graphic, 'imageRect' | 'rotation' | 'mirror' | 'colorModifiers'> {
	/** 0 to 1; anything else is passed over. */
	alpha?: number;
}

/**
 * These functions expect the renderer as `this` and call each other through it.
 */
export const pictures = {
	_renderBitmap(this: VectorPrimitiveRenderer, context: Context, bitmap: BitmapPrimitive): void {
		this._drawRaster(context, bitmap.matrix, bitmap.checksum);
	},

	_renderBitmapAlpha(this: VectorPrimitiveRenderer, context: Context, bitmap: BitmapPrimitive): void {
		const { matrix, checksum, transparency } = bitmap;
		// A transparency of 0.8 gives an opacity of 0.2. Left undefined, it falls back to the
		// default of 1 in `_drawRaster`.
		const alpha = typeof transparency === 'number' ? 1 - transparency : undefined;
		this._drawRaster(context, matrix, checksum, { alpha });
	},

	_renderGraphic(this: VectorPrimitiveRenderer, context: Context, graphic: Graphic): void {
		// Such a picture consists of primitives, so matrix and checksum play no part in it.
		if (graphic.vector === true) {
			this._withColorsAsGiven(() => this._renderChildren(context, graphic));
			return;
		}
		// The opacity is taken out of the options because its scale differs: 51 has to become 0.2.
		const { matrix, checksum, alpha, ...options } = graphic;
		const opacity = typeof alpha === 'number' ? alpha / 255 : undefined;
		this._drawRaster(context, matrix, checksum, { ...options, alpha: opacity });
	},

	_drawRaster(
		this: VectorPrimitiveRenderer,
		context: Context,
		wireMatrix: MatrixValues | undefined,
		checksum: number | undefined,
		options: RasterOptions = {},
	): void {
		const matrix = Matrix2D.fromArray(wireMatrix);
		const image = decodedBitmap(this._bitmapLookup, checksum);
		// Nothing on the context has been touched yet, so a missing matrix or picture leaves no
		// trace.
		if (!matrix || !image) return;
		const { imageRect, rotation = 0, mirror = 0, colorModifiers, alpha = 1 } = options;
		keepState(context, () => {
			// Multiplying keeps the transparency of what surrounds the picture: 0.5 outside and
			// 0.2 here give 0.1.
			if (alpha >= 0 && alpha < 1) context.globalAlpha *= alpha;
			matrix.applyTo(context);
			// Two bits, so 3 mirrors both ways. Each keeps the unit square in place: x becomes 1 -
			// x, or y becomes 1 - y.
			if (mirror & 1) context.transform(-1, 0, 0, 1, 1, 0);
			if (mirror & 2) context.transform(1, 0, 0, -1, 0, 1);
			if (rotation) {
				// Turns about the middle of the unit square, by tenths of a degree. Being set
				// after the mirroring, it acts on the picture first.
				context.translate(0.5, 0.5);
				context.rotate((rotation / 10) * (Math.PI / 180));
				context.translate(-0.5, -0.5);
			}
			// Has to follow the transforms, because a changed copy is sized by what the context
			// has now. A filter set in there ends with `keepState`.
			const source = colorModifiers?.length
				? this._colorChangedImage(context, image, colorModifiers, imageRect)
				: image;
			const { x, y, width, height } = imageRect ?? { x: 0, y: 0, width: 1, height: 1 };
			// A crop is a picture larger than the unit square, so what sticks out is cut off here.
			if (imageRect) VectorScratchCanvases.clipToRange(context, new Range2D(0, 0, 1, 1));
			context.drawImage(source, x, y, width, height);
		});
	},

	/** What to draw in the picture's place. It may set the canvas's filter, which changes the colours on the way. */
	_colorChangedImage(
		this: VectorPrimitiveRenderer,
		context: Context,
		image: Bitmap,
		modifiers: readonly ColorModifier[],
		imageRect: Graphic['imageRect'],
	): Bitmap | HTMLCanvasElement {
		// The filter works while the picture is drawn, so no copy is needed; where there are no
		// filters, a changed copy is made instead.
		if (VectorColorFilters.canChangeColors(context)) {
			const filter = this._colorFilters.filterFor(modifiers);
			if (filter) context.filter = this._composeFilter(context, filter);
			return image;
		}
		// The size in device pixels, of the whole picture and not just the part seen: 100 pixels
		// with a crop width of 2 ask for 200.
		const toDevice = matrixOf(context.getTransform());
		const { width = 1, height = 1 } = imageRect ?? {};
		return this._modifiedImages.get(
			image,
			modifiers,
			toDevice.lengthOfXAxis() * width,
			toDevice.lengthOfYAxis() * height,
		);
	},

	/** The next drawing makes anew what it needs of them. */
	releaseColorChangedImages(this: VectorPrimitiveRenderer): void {
		this._modifiedImages.release();
		this._colorFilters.release();
	},
};

/** Only one that can be drawn: of a damaged picture, too, the page says that it is complete. */
export function decodedBitmap(lookup: BitmapLookup, checksum: number | undefined): Bitmap | undefined {
	// A checksum of 0 is looked up like others; just a missing one is not.
	const image = checksum === undefined ? undefined : lookup(checksum);
	return image?.complete && image.naturalWidth > 0 ? image : undefined;
}

/**
 * Ties each type name to its drawing: single pictures go to the functions above, filled areas to
 * the renderer's fill graphics.
 */
export const pictureKinds = [
	kind<BitmapPrimitive>('bitmap', {
		isObjectDrawing: true,
		draw: (renderer, context, bitmap) => renderer._renderBitmap(context, bitmap),
	}),
	kind<BitmapPrimitive>('bitmapAlpha', {
		isObjectDrawing: true,
		draw: (renderer, context, bitmap) => renderer._renderBitmapAlpha(context, bitmap),
	}),
	kind<Graphic>('graphic', {
		isObjectDrawing: true,
		ownsChildren: true,
		draw: (renderer, context, graphic) => renderer._renderGraphic(context, graphic),
	}),
	kind<GraphicArea>('fillGraphic', {
		isObjectDrawing: true,
		draw: (renderer, context, fill) => renderer._fillGraphics.renderFillGraphic(context, fill),
	}),
	kind<GraphicArea>('polyPolygonGraphic', {
		isObjectDrawing: true,
		draw: (renderer, context, area) => renderer._fillGraphics.renderPolyPolygonGraphic(context, area),
	}),
];
