/** The frame of a group that stands turned: upright sides would slant what is in it as soon as one of them is moved. */

import { Matrix2D } from '../Matrix2D';
import { Range2D } from '../Range2D';

const UNIT = new Range2D(0, 0, 1, 1);

/** Radians, but for rounding. */
const SAME = 0.001;

/** Around all these squares, turned as they are. Nothing where they stand upright, or some aslant to the others. */
export function frameTurnedWith(squares: readonly Matrix2D[]): Matrix2D | undefined {
	const turns = squares.map(turnOf);
	const turn = mostFrequent(turns);
	if (!turn || turns.some((each) => Math.abs(Math.sin(2 * (each - turn))) > 2 * SAME)) return undefined;
	const boxes = squares.map((square) => UNIT.transform(square.rotateAround(0, 0, -turn)));
	return Matrix2D.fromRange(boxes.reduce((whole, box) => whole.union(box))).rotateAround(0, 0, turn);
}

/** What is mirrored from left to right isn't upside down. */
function turnOf({ a, b, c, d }: Matrix2D): number {
	const isMirrored = a * d - b * c < 0 && a < 0;
	return isMirrored ? Math.atan2(-b, -a) : Math.atan2(b, a);
}

/** A few that lie on their sides don't turn the others. */
function mostFrequent(turns: readonly number[]): number | undefined {
	const counts = new Map<number, number>();
	const rounded = (turn: number) => Math.round(turn / SAME);
	for (const turn of turns) counts.set(rounded(turn), (counts.get(rounded(turn)) ?? 0) + 1);
	const most = Math.max(...counts.values());
	return turns.find((turn) => counts.get(rounded(turn)) === most);
}
