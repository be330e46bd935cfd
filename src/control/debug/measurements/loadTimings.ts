/** How long the server took for each stage of opening the document. */

import { app } from '../../../core/app';
import type { DebugManager } from '../DebugManager';

/** Microseconds of the server's clock, by the stage. */
export function dumpServerLoadTimings(debug: DebugManager): void {
	const timings = debug._map._serverLoadTimings;
	if (!timings || !debug.overlayMessages) return;
	const stages = Object.entries(timings).sort(([, a], [, b]) => a - b);
	const first = stages[0]?.[1] ?? 0;
	app.console.group('Server load timings (steady_clock us)');
	stages.forEach(([stage, time], at) => {
		const step = ((time - (stages[at - 1]?.[1] ?? first)) / 1000).toFixed(3);
		app.console.log(`${stage.padEnd(24)} ${String(time).padStart(16)} us (+${step} ms)`);
	});
	app.console.groupEnd();
	const shown = stages.map(([stage, time]) => `${stage}=${((time - first) / 1000).toFixed(1)}ms`);
	debug.setOverlayMessage('serverLoadTimings', `Server load: ${shown.join(' ')}`);
}
