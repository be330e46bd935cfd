/** The one place that makes canvases for drawing apart. The server has another kind, and puts its own way here. */

export type Context = CanvasRenderingContext2D;

export const canvases = {
	make(width: number, height: number): HTMLCanvasElement {
		const canvas = document.createElement('canvas');
		canvas.width = width;
		canvas.height = height;
		return canvas;
	},
};

/** Who remembers what they have set on a canvas knows it only until a state is put back. */
export const states = { restored: 0 };

/** Whatever `draw` changes in the context's state is put back, also when it throws. */
export function keepState(context: Context, draw: () => void): void {
	context.save();
	try {
		draw();
	} finally {
		context.restore();
		states.restored++;
	}
}

const paths = new WeakMap<object, { data: string; path: Path2D }>();

/**
 * The path of some path data. Reading the data takes longer than drawing it, so the path is kept for as long as the
 * primitive that holds the data.
 */
export function pathOf(primitive: object, data: string): Path2D {
	const known = paths.get(primitive);
	if (known?.data === data) return known.path;
	const path = new Path2D(data);
	paths.set(primitive, { data, path });
	return path;
}
