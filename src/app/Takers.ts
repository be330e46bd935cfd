/**
 * Features that may answer an input, such as a key or a press. They are asked in a fixed order, whenever each of them
 * was loaded, until one has an answer.
 */
export class Takers<Name extends string, Taker extends object> {
	private readonly takers = new Map<Name, Taker>();

	constructor(private readonly order: readonly Name[]) {}

	/** Until the signal ends. The same feature of the next document takes its place. */
	add(name: Name, taker: Taker, signal?: AbortSignal): void {
		this.takers.set(name, taker);
		signal?.addEventListener('abort', () => {
			if (this.takers.get(name) === taker) this.takers.delete(name);
		});
	}

	first<Answer>(ask: (taker: Taker) => Answer | undefined): Answer | undefined {
		for (const name of this.order) {
			const taker = this.takers.get(name);
			const answer = taker && ask(taker);
			if (answer) return answer;
		}
		return undefined;
	}
}
