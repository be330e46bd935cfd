/** Tells the program of faces what lies on them: a colour, a gradient, a hatch or a picture. */

import type { SolidPrimitive } from '../../../protocol/vectors/scenes';
import { type GradientLook, gradientOf, hatchOf, pictureOf } from '../../../vector/fills/Scene3DTexture';
import type { BitmapLookup } from '../../../vector/VectorPrimitiveRenderer';
import { maximumStops } from './programs/textures';
import type { SceneGpu } from './SceneGpu';

/**
 * The fragment shader compares `fillKind` with these numbers literally, so both have to change
 * together.
 */
const FillKind = { color: 0, gradient: 1, hatch: 2, picture: 3 } as const;

/** A hairline has no primitive here. False while a picture is still to come: the face has its colour until then. */
export function useFill(gpu: SceneGpu, primitive?: SolidPrimitive, pictures?: BitmapLookup): boolean {
	// The uniforms go to the program in use, so `faces.use()` must come first; `paintFaces` sees
	// to that through `useLit`.
	const { gl, faces } = gpu;
	const at = (name: string) => faces.uniform(name);
	const { fill = {}, textureSize: size = [1, 1], surface = {} } = primitive ?? {};
	const { gradient, hatch, fillGraphic, alphaGradient, transparence = 0 } = fill;
	let kind: number = FillKind.color;
	let isComplete = true;

	// A gradient goes before a hatch and a hatch before a picture. Where `gradientOf` gives
	// nothing, the next kind is tried.
	const look = gradient && gradientOf(gradient, size);
	if (look) {
		kind = FillKind.gradient;
		useGradient(gpu, 'gradient', look);
	} else if (hatch) {
		kind = FillKind.hatch;
		const { rows, color, fillBackground } = hatchOf(hatch, size);
		// Three numbers make a row. Two rows are six numbers, filled up with three zeros to the
		// nine that are sent; more than three rows would make `Array` throw.
		gl.uniform1i(at('hatchSets'), rows.length / 3);
		gl.uniform3fv(at('hatchRows'), [...rows, ...Array(9 - rows.length).fill(0)]);
		gl.uniform3fv(at('hatchColor'), color);
		gl.uniform1i(at('hatchBackground'), Number(fillBackground));
	} else if (fillGraphic) {
		const { checksum, range, tiled, offsetX, offsetY } = pictureOf(fillGraphic, size);
		const texture = gpu.pictureTexture(checksum, pictures);
		isComplete = texture !== undefined;
		if (texture) {
			kind = FillKind.picture;
			gl.activeTexture(gl.TEXTURE0);
			gl.bindTexture(gl.TEXTURE_2D, texture);
			// The filter is kept with the texture and not with the face, so it is set at each use.
			const filter = surface.textureFilter ? gl.LINEAR : gl.NEAREST;
			gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, filter);
			gl.uniform1i(at('picture'), 0);
			gl.uniform4fv(at('pictureRange'), range);
			gl.uniform1i(at('pictureTiled'), Number(tiled));
			gl.uniform2f(at('pictureOffset'), offsetX, offsetY);
		}
	}
	// Set for every face, since uniforms keep what the face before has left in them.
	gl.uniform1i(at('fillKind'), kind);
	gl.uniform1i(at('modulate'), Number(surface.textureMode === 1));
	gl.uniform1i(at('luminance'), Number(kind !== FillKind.color && surface.textureKind === 0));

	const alpha = alphaGradient && gradientOf(alphaGradient, size);
	if (alpha) useGradient(gpu, 'alpha', alpha);
	gl.uniform1i(at('hasAlphaGradient'), Number(alpha !== undefined));
	// A transparence of 0.25 leaves an opacity of 0.75, which the shader multiplies with that of
	// the picture, hatch or alpha gradient.
	gl.uniform1f(at('fillOpacity'), 1 - transparence);
	return isComplete;
}

function useGradient({ gl, faces }: SceneGpu, name: string, look: GradientLook): void {
	const { style, aspect, steps, back, offsets, colors } = look;
	// The prefix picks one of the shader's two ramps: 'gradient' and 'Style' give `gradientStyle`.
	const at = (field: string) => faces.uniform(name + field);
	const { a, b, c, d, e, f } = back;
	// Stops beyond the maximum are left out from the end, with three colour numbers for each
	// offset that stays.
	const count = Math.min(offsets.length, maximumStops);
	gl.uniform1i(at('Style'), style);
	gl.uniform1f(at('Aspect'), aspect);
	gl.uniform1i(at('Steps'), steps);
	// Column by column: the last one holds the shift by e and f.
	gl.uniformMatrix3fv(at('Back'), false, [a, b, 0, c, d, 0, e, f, 1]);
	gl.uniform1i(at('StopCount'), count);
	gl.uniform1fv(at('Offsets'), offsets.slice(0, count));
	gl.uniform3fv(at('Colors'), colors.slice(0, 3 * count));
}
