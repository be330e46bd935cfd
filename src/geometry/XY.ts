/** A place, or a way from one place to another. Points that can do more are in `Point.ts`. */
export interface XY {
	readonly x: number;
	readonly y: number;
}
