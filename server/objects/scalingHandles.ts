/** The handles that size an object, by the names of their kinds, and where they stand in the unit square. */

export const scalingHandles = new Map<string, readonly [x: number, y: number]>([
	['1', [0, 0]],
	['2', [0.5, 0]],
	['3', [1, 0]],
	['4', [0, 0.5]],
	['5', [1, 0.5]],
	['6', [0, 1]],
	['7', [0.5, 1]],
	['8', [1, 1]],
]);
