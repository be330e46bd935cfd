/** The query parameters of the page's address. */

export class PageParameters {
	private readonly _values: URLSearchParams;
	private readonly _wopiSrc: string;

	constructor(query: string) {
		this._values = new URLSearchParams(query);
		this._wopiSrc = /[?&]WOPISrc=([^&#]*)/.exec(query)?.[1] ?? '';
	}

	/** The empty text for an absent parameter. `WOPISrc` comes as it stands in the address, still escaped. */
	get(name: string): string {
		return name === 'WOPISrc' ? this._wopiSrc : (this._values.get(name) ?? '');
	}
}
