/**
 * What moves pieces of slides in space while the time runs from 0 to 1. x runs to the right, y up and z to who looks; a slide at
 * rest goes from -1 to 1. Operations of a piece are in a list, of which the last one acts first.
 */

export type Vector = readonly [x: number, y: number, z: number];

/** Multiplies what has been done so far by what is done at that time. */
export type Operation = (matrix: DOMMatrix, time: number) => void;

/** How far it has come, from 0 to 1. */
type Progress = (time: number) => number;

/** Progress that grows from one time to the other, and stays complete. */
export function over(start: number, end: number): Progress {
	return (time) => Math.max(0, (Math.min(time, end) - start) / (end - start));
}

/** Progress that is made behind that time, all at once. */
export function after(start: number): Progress {
	return (time) => (time > start ? 1 : 0);
}

export const always: Progress = () => 1;

function operation(progress: Progress, act: (matrix: DOMMatrix, done: number) => void): Operation {
	return (matrix, time) => {
		const done = progress(time);
		if (done > 0) act(matrix, done);
	};
}

/** About an axis through a point. */
export function rotate(axis: Vector, origin: Vector, degrees: number, progress: Progress): Operation {
	const [x, y, z] = origin;
	return operation(progress, (matrix, done) =>
		matrix
			.translateSelf(x, y, z)
			.rotateAxisAngleSelf(...axis, degrees * done)
			.translateSelf(-x, -y, -z),
	);
}

/** By these factors in the end. */
export function scale(factors: Vector, origin: Vector, progress: Progress): Operation {
	const [x, y, z] = origin;
	return operation(progress, (matrix, done) => {
		const [across, down, deep] = factors.map((factor) => 1 + done * (factor - 1));
		matrix.translateSelf(x, y, z).scaleSelf(across, down, deep).translateSelf(-x, -y, -z);
	});
}

export function translate([x, y, z]: Vector, progress: Progress): Operation {
	return operation(progress, (matrix, done) => matrix.translateSelf(x * done, y * done, z * done));
}

/** Along an ellipse that lies flat, from one place on it to another, as parts of a turn from the right to who looks. */
export function along(
	width: number,
	depth: number,
	start: number,
	end: number,
	progress: Progress,
): Operation {
	const angle = (place: number) => 2 * Math.PI * place;
	return operation(progress, (matrix, done) => {
		const [from, to] = [angle(start), angle(start + done * (end - start))];
		const x = (width * (Math.cos(to) - Math.cos(from))) / 2;
		matrix.translateSelf(x, 0, (depth * (Math.sin(to) - Math.sin(from))) / 2);
	});
}

export function matrixAt(operations: readonly Operation[], time: number): DOMMatrix {
	const matrix = new DOMMatrix();
	for (const operate of operations) operate(matrix, time);
	return matrix;
}
