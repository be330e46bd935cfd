/**
 * How long something is there, from its adding to its removal: a layer on the map, a section on the canvas.
 * `signal` goes with everything that it listens to, and ends with it.
 */

const ended = AbortSignal.abort();

export class Lifetime {
	private _controller?: AbortController;

	/** Before the first beginning it has ended already, so nothing listens too early. */
	get signal(): AbortSignal {
		return this._controller?.signal ?? ended;
	}

	begin(): void {
		this.end();
		this._controller = new AbortController();
	}

	end(): void {
		this._controller?.abort();
	}
}
