/**
 * How long a widget is there: until an update replaces it, the widget around it goes, or its window does. Most
 * widgets listen to nothing outside themselves, so the signal is made when it is first asked for.
 */

export class WidgetLifetime {
	private _controller?: AbortController;

	constructor(private readonly _around?: WidgetLifetime) {}

	get signal(): AbortSignal {
		if (!this._controller) {
			this._controller = new AbortController();
			const { signal } = this._controller;
			const around = this._around?.signal;
			if (around?.aborted) this.end();
			else around?.addEventListener('abort', () => this.end(), { signal });
		}
		return this._controller.signal;
	}

	end(): void {
		this._controller ??= new AbortController();
		this._controller.abort();
	}
}
