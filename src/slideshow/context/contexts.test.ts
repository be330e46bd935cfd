/*
 * Checks both kinds of context on real canvases of the browser, without imitating the graphics
 * card. What was set is read back from the context itself, and failures are provoked by a broken
 * shader, a missing picture, a cleared context and a canvas that is already taken. Logged errors
 * are caught by a spy, which also counts them.
 */
import { expect, test, vi } from 'vitest';
import { console } from '../../core/console';
import { RenderContext2d } from './RenderContext2d';
import { RenderContextGl } from './RenderContextGl';

function picture(): OffscreenCanvas {
	const canvas = new OffscreenCanvas(4, 4);
	canvas.getContext('2d')!.fillRect(0, 0, 4, 4);
	return canvas;
}

test.each([
	[[], 'LINEAR', 'LINEAR', false],
	[[false, true], 'NEAREST', 'NEAREST', false],
	[[true, true], 'LINEAR_MIPMAP_LINEAR', 'NEAREST', true],
] as const)('textures are filtered as asked (%j)', (flags, smaller, larger, isMipMapped) => {
	const context = new RenderContextGl(new OffscreenCanvas(8, 8));
	const gl = context.getGl()!;
	const texture = context.loadTexture(picture(), ...flags)!;
	// This asks about the texture that is bound, which is the new one because `loadTexture` leaves
	// it bound.
	expect(gl.getTexParameter(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER)).toBe(gl[smaller]);
	expect(gl.getTexParameter(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER)).toBe(gl[larger]);
	expect(context.isMipMapped(texture)).toBe(isMipMapped);
});

test('a broken program says what is wrong with it, and a cleared context does nothing more', () => {
	const error = vi.spyOn(console, 'error').mockReturnValue();
	const context = new RenderContextGl(new OffscreenCanvas(8, 8));
	expect(() => context.createVertexShader('void main() { nonsense }')).toThrow(
		/^Could not compile shader: .*nonsense/s,
	);
	expect(context.loadTexture(null)).toBeNull();
	expect(error).toHaveBeenCalledExactlyOnceWith('RenderContextGl.loadTexture: Invalid image provided');
	context.clear();
	expect([context.isDisposed(), context.getGl()]).toEqual([true, undefined]);
	// Zero is no type of shader, so a live context would throw here. Null shows that the check for
	// a cleared context comes first.
	expect([context.loadTexture(null), context.createEmptySlide(), context.createShader(0, '')]).toEqual([
		null,
		null,
		null,
	]);
	expect(error).toHaveBeenCalledOnce();
	error.mockRestore();
});

test('a plain canvas answers by its kind, also in another window', () => {
	// A canvas from the frame belongs to that window's classes, so `instanceof` with the classes
	// of this window would fail.
	const frame = document.body.appendChild(document.createElement('iframe'));
	const elsewhere = new RenderContext2d(frame.contentDocument!.createElement('canvas'));
	const apart = new RenderContext2d(new OffscreenCanvas(8, 8));
	expect([elsewhere.get2dGl(), elsewhere.get2dOffscreen()]).toEqual([elsewhere.getGl(), null]);
	expect([apart.get2dGl(), apart.get2dOffscreen()]).toEqual([null, apart.getGl()]);
	frame.remove();

	const error = vi.spyOn(console, 'error').mockReturnValue();
	const taken = new OffscreenCanvas(8, 8);
	// The canvas now has a WebGL2 context, so asking it for a plain one gives null.
	new RenderContextGl(taken);
	expect(() => new RenderContext2d(taken)).toThrow('Canvas rendering not supported');
	error.mockRestore();
});
