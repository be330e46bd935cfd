/** Timers and animation frames under a name, so that a log or the debugger can tell whose they are. */

type Kind = 'timeout' | 'interval' | 'frame';

interface Timer {
	name: string;
	kind: Kind;
	/** Stops it with the clock that it was started on. */
	stop(): void;
}

export class TimerRegistry {
	private _lastId = 0;
	private readonly _running = new Map<number, Timer>();

	/** The names of what is running now. */
	get names(): string[] {
		return [...this._running.values()].map((timer) => timer.name);
	}

	setTimeout(name: string, fn: () => void, delay = 0): number {
		const id = ++this._lastId;
		const handle = globalThis.setTimeout(() => {
			this._running.delete(id);
			fn();
		}, delay);
		this._running.set(id, { name, kind: 'timeout', stop: () => globalThis.clearTimeout(handle) });
		return id;
	}

	setInterval(name: string, fn: () => void, period: number): number {
		const id = ++this._lastId;
		const handle = globalThis.setInterval(fn, period);
		this._running.set(id, { name, kind: 'interval', stop: () => globalThis.clearInterval(handle) });
		return id;
	}

	requestAnimationFrame(name: string, fn: (time: number) => void, frames: Window = window): number {
		const id = ++this._lastId;
		const handle = frames.requestAnimationFrame((time) => {
			this._running.delete(id);
			fn(time);
		});
		this._running.set(id, { name, kind: 'frame', stop: () => frames.cancelAnimationFrame(handle) });
		return id;
	}

	clearTimeout(id: number | undefined): void {
		this._clear(id, 'timeout');
	}

	clearInterval(id: number | undefined): void {
		this._clear(id, 'interval');
	}

	cancelAnimationFrame(id: number | undefined): void {
		this._clear(id, 'frame');
	}

	/** An id that has run or was cleared, and one of another kind, does nothing. */
	private _clear(id: number | undefined, kind: Kind): void {
		const timer = id === undefined ? undefined : this._running.get(id);
		if (timer?.kind !== kind) return;
		timer.stop();
		this._running.delete(id as number);
	}
}
