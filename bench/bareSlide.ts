/** The browser's canvas without the client, as large as a slide. */

/** In twips. */
export const [WIDTH, HEIGHT] = [15840, 8910];

/** `scale` is in pixels a twip. */
export function bareSlide(scale: number): CanvasRenderingContext2D {
	const canvas = document.createElement('canvas');
	Object.assign(canvas, { width: WIDTH * scale, height: HEIGHT * scale });
	const context = canvas.getContext('2d')!;
	context.scale(scale, scale);
	return context;
}

/** Drawing is only noted down until somebody wants to see it. */
export function finish(context: CanvasRenderingContext2D): void {
	context.getImageData(0, 0, 1, 1);
}
