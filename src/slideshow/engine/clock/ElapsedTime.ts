/** Seconds since it began, by the page's clock or by another one of these. */
export class ElapsedTime {
	private start: number;
	/** What it shows while it is held. */
	private held?: number;

	constructor(
		private readonly base?: ElapsedTime,
		private readonly now: () => number = () => performance.now() / 1000,
	) {
		this.start = this.current();
	}

	private current(): number {
		return this.base ? this.base.getElapsedTime() : this.now();
	}

	getElapsedTime(): number {
		return this.held ?? this.current() - this.start;
	}

	/** All that happens in one pass reads one time. */
	holdTimer(): void {
		this.held ??= this.current() - this.start;
	}

	releaseTimer(): void {
		this.held = undefined;
	}

	reset(): void {
		this.held = undefined;
		this.start = this.current();
	}

	getTimeBase(): ElapsedTime | undefined {
		return this.base;
	}
}
