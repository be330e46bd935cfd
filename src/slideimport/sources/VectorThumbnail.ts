/** Draws the small picture of a slide from its objects, which come with their own pictures and fonts. */

import { type Decompress, loadZstandard } from '../../app/tiles/zstandard';
import { app } from '../../core/app';
import type { VectorSlide } from '../../protocol/slides/thumbnails';
import { keepState } from '../../vector/canvases';
import { engineFamily } from '../../vector/text/fonts';
import { VectorPrimitiveRenderer } from '../../vector/VectorPrimitiveRenderer';

/**
 * The promise is kept, not its result, so that calls which overlap wait for one and the same load.
 */
let zstandard: Promise<Decompress> | undefined;

export const VectorThumbnail = {
	async decode(bytes: Uint8Array): Promise<VectorSlide | undefined> {
		try {
			zstandard ??= loadZstandard();
			const slide = JSON.parse(new TextDecoder().decode((await zstandard)(bytes))) as VectorSlide | null;
			// `draw` divides by both sizes and walks through `objects`, so a slide without them
			// must not reach it. JSON that is just `null` ends here too and gives undefined.
			const isWhole = slide && slide.width > 0 && slide.height > 0 && Array.isArray(slide.objects);
			return isWhole ? slide : undefined;
		} catch {
			return undefined;
		}
	},

	async draw(slide: VectorSlide, width: number, height: number): Promise<HTMLCanvasElement | undefined> {
		const canvas = document.createElement('canvas');
		// The size comes before any drawing, because setting it later would empty the canvas and
		// reset its scale.
		Object.assign(canvas, { width, height });
		const context = canvas.getContext('2d');
		if (!context) return undefined;
		const { pictures = [], fonts = [], objects } = slide;
		const images = new Map<number, HTMLImageElement>();
		const loadedFonts = new Set<string>();
		// What is damaged is missing in the picture, and nothing else.
		await Promise.allSettled([
			...pictures.map(async ({ checksum, address }) => images.set(checksum, await loadPicture(address))),
			...fonts.map(async (font) => {
				await loadFont(font);
				loadedFonts.add(font.fontId);
			}),
		]);
		// The loop below draws without waiting, so pictures and fonts must have settled by now. A
		// picture that failed is looked up as undefined, a font that failed as false.
		const renderer = new VectorPrimitiveRenderer(
			(checksum) => images.get(checksum),
			(fontId) => loadedFonts.has(fontId),
		);
		renderer.setSlideBounds(slide.width, slide.height);
		renderer.setUpPageColors(objects.find((object) => object?.kind === 'page'));
		// From here on primitives are drawn in the units of the slide: one 1000 units wide on a
		// canvas of 200 pixels is scaled by 0.2.
		context.scale(width / slide.width, height / slide.height);
		renderer.notePage(context);
		for (const object of objects) {
			// An error costs the rest of this object's primitives, and the next object is still
			// drawn.
			try {
				renderer.noteObject(object.id);
				for (const each of object.primitives ?? [])
					keepState(context, () => renderer.renderPrimitive(context, each));
			} catch (error) {
				app.console.debug('slide import: an object of a thumbnail cannot be drawn', error);
			}
		}
		renderer.releaseColorChangedImages();
		return canvas;
	},
};

/** Nothing is fetched for a picture from elsewhere. */
async function loadPicture(address: string): Promise<HTMLImageElement> {
	// The check stands before `src` is set, as setting it starts the loading. The error only
	// leaves this picture out, since `draw` waits with `allSettled`.
	if (!address.startsWith('data:image/')) throw new Error('Not a picture');
	const image = new Image();
	image.src = address;
	await image.decode();
	return image;
}

/** The page may have it already: other slides use the same. */
async function loadFont({ fontId, address }: { fontId: string; address: string }): Promise<void> {
	const family = engineFamily(fontId);
	// Browsers may give the family name in quotes, so they are taken off before comparing.
	// Returning early counts as loaded for `draw`.
	if ([...document.fonts].some((font) => font.family.replaceAll('"', '') === family)) return;
	if (!address.startsWith('data:')) throw new Error('Not a font');
	const font = new FontFace(family, await (await fetch(address)).arrayBuffer());
	// Added only once it has loaded: a font that fails never gets into the set, where the check
	// above would take it for present.
	document.fonts.add(await font.load());
}
