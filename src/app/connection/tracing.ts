/**
 * Marks how long the client's own work takes, while the debug panel asks for it: the marks stand in the
 * timeline of the browser's developer tools.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

export interface TraceEvent {
	/** The work is done. */
	finish(): void;
}

export const tracing = {
	/** Nothing while nobody records. */
	createCompleteTraceEvent(this: Socket, name: string, detail?: object): TraceEvent | undefined {
		const { logTrace } = this._map._debug;
		if (!this.traceEventRecordingToggle && !logTrace) return undefined;
		const start = performance.now();
		return {
			finish: () => {
				const { duration } = performance.measure(name, { start, detail });
				if (logTrace) app.console.log(`${name}: ${duration.toFixed(2)} ms`, detail);
			},
		};
	},

	setTraceEventLogging(this: Socket, on: boolean): void {
		this.traceEventRecordingToggle = on;
	},
};
