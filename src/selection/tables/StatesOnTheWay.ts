/** Milliseconds: a state waits so long for its report, and the newest stays for a while once that has come. */
const PATIENCE = 10_000;
const AFTER_REPORT = 200;
const MOST = 16;

/**
 * States that the server was asked for, the oldest first. It reports each of them on its way to the newest: what shows
 * must not go back meanwhile.
 */
export class StatesOnTheWay<State> {
	private asked: { readonly state: State; until: number }[] = [];

	constructor(private readonly areSame: (one: State, other: State) => boolean) {}

	note(state: State): void {
		this.asked = [...this.waiting(), { state, until: performance.now() + PATIENCE }].slice(-MOST);
	}

	/** Whether a newer one was asked for. One that nobody has asked for comes from elsewhere, and holds. */
	outdated(reported: State): boolean {
		const waiting = this.waiting();
		const at = waiting.findIndex(({ state }) => this.areSame(state, reported));
		this.asked = at < 0 ? [] : waiting.slice(at);
		const [newest, ...newer] = this.asked;
		if (newest && !newer.length) newest.until = Math.min(newest.until, performance.now() + AFTER_REPORT);
		return newer.length > 0;
	}

	noteWhileWaiting(state: State): void {
		if (this.waiting().length) this.note(state);
	}

	private waiting(): typeof this.asked {
		const now = performance.now();
		return this.asked.filter(({ until }) => until > now);
	}
}
