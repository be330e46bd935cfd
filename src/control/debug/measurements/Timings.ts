/** The best, the worst and the average of times that are measured again and again, in milliseconds. */
export class Timings {
	private count = 0;
	private sum = 0;
	private best = Number.MAX_SAFE_INTEGER;
	private worst = 0;

	/** Takes the next one, and says how they are now. */
	add(time: number): string {
		this.count++;
		this.sum += time;
		this.best = Math.min(this.best, time);
		this.worst = Math.max(this.worst, time);
		const average = Math.round(this.sum / this.count);
		return `best: ${this.best} ms, worst: ${this.worst} ms, avg: ${average} ms, last: ${time} ms`;
	}
}
