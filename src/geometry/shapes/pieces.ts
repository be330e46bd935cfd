/**
 * Pieces of outlines that aren't straight, as data of SVG paths in a square of 100 by 100. Angles are in degrees, from the
 * right on clockwise.
 */

/** An arc of an ellipse. It begins with its first point, which wants an "M" or an "L" before it. */
export function arc(
	centerX: number,
	centerY: number,
	radiusX: number,
	radiusY: number,
	from: number,
	to: number,
): string {
	const count = Math.ceil(Math.abs(to - from) / 90);
	const step = ((to - from) / count / 180) * Math.PI;
	/** How far the control points lie from the ends of a piece, as a part of the radius. */
	const reach = (4 / 3) * Math.tan(step / 4);
	const place = (angle: number, ahead: number) => {
		const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
		return write(centerX + radiusX * (cos - ahead * sin), centerY + radiusY * (sin + ahead * cos));
	};
	const first = (from / 180) * Math.PI;
	let path = place(first, 0);
	for (let i = 0; i < count; i++) {
		const [start, end] = [first + i * step, first + (i + 1) * step];
		path += `C${place(start, reach)} ${place(end, -reach)} ${place(end, 0)}`;
	}
	return path;
}

export function ellipse(centerX = 50, centerY = 50, radiusX = 50, radiusY = radiusX): string {
	return `M${arc(centerX, centerY, radiusX, radiusY, -90, 270)}Z`;
}

/** A rectangle from the top left corner on, whose corners are round. */
export function rounded(right = 100, bottom = 100, radius = 17): string {
	const [far, low] = [right - radius, bottom - radius];
	const corner = (x: number, y: number, from: number) => arc(x, y, radius, radius, from, from + 90);
	return `M${corner(radius, radius, 180)}L${corner(far, radius, 270)}L${corner(far, low, 0)}L${corner(radius, low, 90)}Z`;
}

/** It fills the square. `inner` is how far the corners between its points lie from the middle, as a part of the points'. */
export function star(points: number, inner: number): string {
	const corners = Array.from({ length: 2 * points }, (_, i) => {
		const angle = (i / points - 0.5) * Math.PI;
		const radius = i % 2 ? inner : 1;
		return [radius * Math.cos(angle), radius * Math.sin(angle)];
	});
	const along = (axis: 0 | 1) => {
		const values = corners.map((corner) => corner[axis]);
		const [low, high] = [Math.min(...values), Math.max(...values)];
		return values.map((value) => (100 * (value - low)) / (high - low));
	};
	const [xs, ys] = [along(0), along(1)];
	return `M${xs.map((x, i) => write(x, ys[i])).join('L')}Z`;
}

function write(x: number, y: number): string {
	return `${+x.toFixed(3)} ${+y.toFixed(3)}`;
}
