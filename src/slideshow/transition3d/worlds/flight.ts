/** The flight of the paper dart: it turns, waits at the lower left, and leaves to the upper right. */

interface Pose {
	time: number;
	/** Where its middle shows, as parts of the canvas from its top left. */
	screenX: number;
	screenY: number;
	depth: number;
	/** Degrees. */
	yaw: number;
	pitch: number;
	roll: number;
	/** On its way to the next pose it begins and ends softly. */
	isSmooth?: boolean;
}

const poses: Pose[] = [
	{ time: 0, screenX: 0.5, screenY: 0.667, depth: 0, yaw: 0, pitch: 0, roll: 0, isSmooth: true },
	{ time: 0.12, screenX: 0.5, screenY: 0.667, depth: 0, yaw: 0, pitch: 0, roll: 0, isSmooth: true },
	{ time: 0.24, screenX: 0.38, screenY: 0.74, depth: 0, yaw: -30, pitch: -15, roll: 0, isSmooth: true },
	{ time: 0.34, screenX: 0.22, screenY: 0.84, depth: 0.3, yaw: -58, pitch: -40, roll: 0 },
	{ time: 0.8, screenX: 0.22, screenY: 0.82, depth: -0.1, yaw: -60, pitch: -40, roll: 0 },
	{ time: 0.84, screenX: 0.32, screenY: 0.64, depth: -0.6, yaw: -48, pitch: -40, roll: -25 },
	{ time: 0.88, screenX: 0.45, screenY: 0.48, depth: -1.5, yaw: -35, pitch: -45, roll: -45 },
	{ time: 0.91, screenX: 0.56, screenY: 0.36, depth: -2.5, yaw: -30, pitch: -45, roll: -39 },
	{ time: 0.935, screenX: 0.84, screenY: -0.15, depth: -4, yaw: -30, pitch: -45, roll: -39 },
	{ time: 1, screenX: 0.95, screenY: -0.6, depth: -5, yaw: -30, pitch: -45, roll: -39 },
];

export function flight(time: number): Pose {
	const next = poses.findIndex((pose) => pose.time >= time);
	if (next <= 0) return next < 0 ? poses.at(-1)! : poses[0];
	const [from, to] = [poses[next - 1], poses[next]];
	const linear = (time - from.time) / (to.time - from.time);
	const done = from.isSmooth ? linear * linear * (3 - 2 * linear) : linear;
	const between = (name: 'screenX' | 'screenY' | 'depth' | 'yaw' | 'pitch' | 'roll') =>
		from[name] + done * (to[name] - from[name]);
	return {
		time,
		screenX: between('screenX'),
		screenY: between('screenY'),
		depth: between('depth'),
		yaw: between('yaw'),
		pitch: between('pitch'),
		roll: between('roll'),
	};
}
