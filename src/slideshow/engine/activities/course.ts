/** Where something is that plays once or often, perhaps back and forth, and perhaps begins and ends slowly. */

export interface Course {
	/** Seconds of one way. */
	duration: number;
	/** Also parts of one. `Infinity` until somebody ends it. */
	repeatCount: number;
	/** Parts of the way on which it speeds up and slows down. */
	accelerate: number;
	decelerate: number;
	autoReverse: boolean;
}

export interface Moment {
	/** 0 to 1. */
	time: number;
	/** How often it has played before. */
	repeat: number;
}

export function lengthOf({ duration, repeatCount, autoReverse }: Course): number {
	return duration * repeatCount * (autoReverse ? 2 : 1);
}

export function momentAt(seconds: number, course: Course): Moment {
	const { duration, repeatCount, autoReverse } = course;
	const played = Math.min(seconds / (duration * (autoReverse ? 2 : 1)), repeatCount);
	let repeat = Math.floor(played);
	// The end of the last time is no beginning.
	if (repeat > 0 && played === repeatCount && repeat === played) repeat--;
	const part = played - repeat;
	return { time: accelerated(autoReverse ? 1 - Math.abs(1 - 2 * part) : part, course), repeat };
}

function accelerated(time: number, { accelerate, decelerate }: Course): number {
	const speed = 1 / (1 - accelerate / 2 - decelerate / 2);
	if (time < accelerate) return (speed * time * time) / (2 * accelerate);
	const even = speed * (time - accelerate / 2);
	const late = time - 1 + decelerate;
	return late > 0 ? even - (speed * late * late) / (2 * decelerate) : even;
}
