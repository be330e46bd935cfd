/** The logging front: the client's code writes its log lines here, never to the browser's console. */

export interface LoggingFront {
	log(...values: unknown[]): void;
	debug(...values: unknown[]): void;
	warn(...values: unknown[]): void;
	error(...values: unknown[]): void;
	/** Logs the message as an error when the condition is false; it never interrupts its caller. */
	assert(condition: unknown, ...message: unknown[]): void;
	group(label?: string): void;
	groupEnd(): void;
}

export const console: LoggingFront = {
	log: (...values) => globalThis.console.log(...values),
	debug: (...values) => globalThis.console.debug(...values),
	warn: (...values) => globalThis.console.warn(...values),
	error: (...values) => globalThis.console.error(...values),
	assert(condition, ...message) {
		if (!condition) globalThis.console.error(...message);
	},
	group: (label) => globalThis.console.group(label),
	groupEnd: () => globalThis.console.groupEnd(),
};
