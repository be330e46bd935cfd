/** Tells its owner each time the window's pixel ratio changes: by the browser's own zoom, or on another screen. */
export class DPIChangeListener {
	private _query?: MediaQueryList;

	constructor(private readonly _onChange: () => void) {}

	start(): void {
		this.stop();
		// A query knows one ratio only, so each change needs the next one.
		this._query = window.matchMedia?.(`(resolution: ${window.devicePixelRatio}dppx)`);
		this._query?.addEventListener('change', this._onQueryChange, { once: true });
	}

	stop(): void {
		this._query?.removeEventListener('change', this._onQueryChange);
		this._query = undefined;
	}

	private readonly _onQueryChange = (): void => {
		this._onChange();
		this.start();
	};
}
