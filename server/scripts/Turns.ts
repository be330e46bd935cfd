/** Scripts of one extension that run at the same time. Each takes a thread, and may use all of it. */
export const MOST_RUNS = 4;

/** Pages may call as many scripts as they like: most of them wait for the end of another one. */
export class Turns {
	private runs = 0;
	private readonly queue: (() => void)[] = [];

	constructor(private readonly most = MOST_RUNS) {}

	async take<Result>(run: () => Promise<Result>): Promise<Result> {
		if (this.runs < this.most) this.runs++;
		else await new Promise<void>((resolve) => this.queue.push(resolve));
		try {
			return await run();
		} finally {
			const next = this.queue.shift();
			if (next) next();
			else this.runs--;
		}
	}
}
