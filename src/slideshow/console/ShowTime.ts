/** How long a talk has taken. */

export class ShowTime {
	/** Milliseconds before the last pause. */
	private before = 0;
	/** Nothing while it is held. */
	private since?: number = performance.now();

	get isPaused(): boolean {
		return this.since === undefined;
	}

	toggle(): void {
		this.before = this.milliseconds;
		this.since = this.isPaused ? performance.now() : undefined;
	}

	restart(): void {
		this.before = 0;
		if (!this.isPaused) this.since = performance.now();
	}

	private get milliseconds(): number {
		return this.before + (this.since === undefined ? 0 : performance.now() - this.since);
	}

	/** "0:04:59" */
	toString(): string {
		const seconds = Math.floor(this.milliseconds / 1000);
		const two = (count: number) => String(count % 60).padStart(2, '0');
		return `${Math.floor(seconds / 3600)}:${two(Math.floor(seconds / 60))}:${two(seconds)}`;
	}
}
