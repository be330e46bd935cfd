/**
 * Marks how long the client's own work takes, while the debug panel asks for it: the marks stand in the
 * timeline of the browser's developer tools.
 */

import type { Socket } from './Socket';

export interface TraceEvent {
	/** The work is done. */
	finish(): void;
}

export const tracing = {
	/** Nothing while nobody records. */
	createCompleteTraceEvent(this: Socket, name: string, detail?: object): TraceEvent | undefined {
		if (!this.traceEventRecordingToggle) return undefined;
		const start = performance.now();
		return { finish: () => void performance.measure(name, { start, detail }) };
	},

	setTraceEventLogging(this: Socket, on: boolean): void {
		this.traceEventRecordingToggle = on;
	},
};
