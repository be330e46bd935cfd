/** Noise that is the same in every show, for the graphics card: grey values that repeat. */

import type { RenderContextGl } from '../../context/RenderContextGl';

const SIZE = 256;

/** Each value of a byte once, in an order without sense. */
export const permutation256 = shuffled();

function shuffled(): Uint8Array {
	const values = Uint8Array.from({ length: SIZE }, (_, i) => i);
	let seed = 12345;
	for (let i = SIZE - 1; i > 0; i--) {
		seed = (seed * 1103515245 + 12345) % 2 ** 31;
		const other = Math.floor((seed / 2 ** 31) * (i + 1));
		[values[i], values[other]] = [values[other], values[i]];
	}
	return values;
}

export function createNoiseTexture({ gl }: RenderContextGl): WebGLTexture {
	if (!gl) throw new Error('Invalid extra texture object');
	const texels = new Uint8Array(SIZE * SIZE);
	for (let i = 0; i < texels.length; i++) {
		texels[i] = permutation256[(Math.floor(i / SIZE) + permutation256[i % SIZE]) % SIZE];
	}
	const texture = gl.createTexture();
	gl.bindTexture(gl.TEXTURE_2D, texture);
	gl.texImage2D(gl.TEXTURE_2D, 0, gl.R8, SIZE, SIZE, 0, gl.RED, gl.UNSIGNED_BYTE, texels);
	gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.NEAREST);
	gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.NEAREST);
	return texture;
}
