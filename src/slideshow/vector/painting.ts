/** Paints the pictures of a slide's layers from its objects. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { DrawState } from '../../app/vector/slides/drawStates';
import { textEntryOf } from '../../app/vector/slides/pageEntries';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { type Context, canvases } from '../../vector/canvases';
import { collect } from '../../vector/text/paragraphs';
import type { Rectangle } from '../renderer/SlideQuadsGl';
import { cut } from './pixels';
import type { MediaFrame, PieceCut, TextureLayer, VectorSlideLayers } from './VectorSlideLayers';

/** In the document's colours, whatever the theme of the page. */
const authoredColors = true;

export const painting = {
	_paint(this: VectorSlideLayers, layer: TextureLayer, data: VectorPartData): void {
		// A cut layer is a piece of a paragraph, and painting one piece paints all pieces of that
		// cut.
		if (layer.cut) {
			this._paintPieces(layer.cut, data);
			return;
		}
		const { run, paragraph, pixels, colorOverride, textOverride } = layer;
		const { start, end, owner, master: masterRange } = run;
		const context = this._surface(pixels);
		if (!context) return;
		const paintRange = { start, end };
		if (owner === undefined) {
			// Only the lowest part of the background is filled. If a video of the master page lies
			// at position 2, the background comes in two parts, with the master ranges 0 to 3 and
			// 3 to the end. White in the second part would cover the video between them.
			if (start === 0 && !masterRange?.start) this._fillWhite(context, pixels);
			const { hiddenMasterObjects } = this;
			const options = { authoredColors, paintRange, masterRange, hiddenMasterObjects };
			RenderManager.renderInto(context, data, options);
		} else if (paragraph !== undefined) {
			const options = { authoredColors, colorOverride, textOverride };
			RenderManager.renderObjectParagraph(context, data, owner, paragraph, options);
		} else {
			// The object's own picture leaves out what other layers show, or those paragraphs
			// would be seen twice, and once without their effect.
			const paragraphs = this._paragraphsElsewhere(layer, data, owner);
			const states = new Map([[owner, { colorOverride, textOverride, paragraphs }]]);
			RenderManager.renderInto(context, data, { authoredColors, paintRange, states });
		}
		this._upload(layer, context.canvas);
	},

	/** Leaves out the paragraphs of an object that have layers of their own. */
	_paragraphsElsewhere(
		this: VectorSlideLayers,
		{ run, split }: TextureLayer,
		data: VectorPartData,
		owner: number,
	): Map<number, DrawState> {
		// Layers of one object share the same run object, so they are found by identity and not by
		// equal positions.
		const ofRun = this.layers.filter((other) => other.run === run);
		// A split text is drawn in pieces, so all its paragraphs are hidden here. Otherwise only
		// those with a layer are; `??` keeps paragraph 0 and drops layers that have none.
		const indexes = split
			? collect(textEntryOf(data, owner)?.primitives).keys()
			: ofRun.flatMap(({ paragraph }) => paragraph ?? []);
		return new Map([...indexes].map((index) => [index, { hidden: true }]));
	},

	_paintPieces(this: VectorSlideLayers, pieces: PieceCut, data: VectorPartData): void {
		const { owner, paragraph, area, layers, corners, painted } = pieces;
		// Set before anything can fail, while the old value was read above. The other layers of
		// this cut then find the work done, and a failed attempt isn't repeated.
		pieces.painted = true;
		const whole = painted || !area ? null : this._surface(area);
		if (!whole || !area) return;
		RenderManager.renderObjectParagraph(whole, data, owner, paragraph, { authoredColors });
		// The paragraph is rendered once, and each piece is clipped out of that picture.
		// `corners[at]` belongs to `layers[at]`, so both lists must keep the same order.
		for (const [at, layer] of layers.entries()) {
			const pixels = cut(layer.pixels, area);
			const context = pixels && this._surface(pixels);
			if (!context) continue;
			// The layer shrinks to the part that lies within the area, so that its place matches
			// the size of its texture.
			layer.pixels = layer.ownPixels = pixels;
			const [x, y] = pixels;
			// From here on the unit is a pixel of the slide, not a twip. With a piece at 120, 60
			// and an area at 100, 50, the whole picture is drawn at -20, -10 of the piece's
			// canvas.
			context.setTransform(1, 0, 0, 1, -x, -y);
			const [left, top, ...others] = corners[at];
			context.beginPath();
			context.moveTo(left, top);
			for (let i = 0; i < others.length; i += 2) context.lineTo(others[i], others[i + 1]);
			context.closePath();
			context.clip();
			context.drawImage(whole.canvas, area[0], area[1]);
			this._upload(layer, context.canvas);
		}
	},

	/** Empty, and as large as that part of the slide; its unit is a twip. Nothing where the browser has no room for it. */
	_surface(this: VectorSlideLayers, [x, y, width, height]: Rectangle): Context | null {
		// Colours are changed faster there than apart from the page.
		const context = canvases.make(width, height).getContext('2d');
		// Scales twips to pixels, then moves the rectangle's corner to the origin. With a scale of
		// 0.1 and an x of 100, a point at 1500 twips lands on pixel 50.
		context?.setTransform(this.scaleX, 0, 0, this.scaleY, -x, -y);
		return context;
	},

	// The size is in pixels, so the twip scale is taken off for the fill and restored for what is
	// drawn next.
	_fillWhite(context: Context, [, , width, height]: Rectangle): void {
		context.save();
		context.resetTransform();
		context.fillStyle = '#FFFFFF';
		context.fillRect(0, 0, width, height);
		context.restore();
	},

	_upload(this: VectorSlideLayers, layer: TextureLayer, surface: HTMLCanvasElement): void {
		const gl = this.context.getGl()!;
		const { width, height } = surface;
		const bytes = width * height * 4;
		// Counts only the difference. A layer that grows from 50,000 to 80,000 bytes adds 30,000,
		// and one painted again at the same size adds nothing.
		this._count(bytes - layer.bytes);
		layer.bytes = bytes;
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, layer.texture);
		premultiplied(gl, () => gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, surface));
	},

	/** Nothing when the browser refuses it. */
	_uploadFrame(this: VectorSlideLayers, id: number, { source }: MediaFrame): WebGLTexture | null {
		return premultiplied(this.context.getGl()!, () => this.quads.frameTexture(id, source));
	},
};

/** The graphics card lays pictures over each other by colours that are multiplied by their alpha. */
function premultiplied<Result>(gl: WebGL2RenderingContext, upload: () => Result): Result {
	// This setting belongs to the whole context, so it is reset even if the upload throws; other
	// uploads would otherwise be multiplied too.
	gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
	try {
		return upload();
	} finally {
		gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
	}
}
