/** What has been typed to find an entry of a list or a menu. A pause begins anew. */
export class TypeAhead {
	/** In ms. */
	static readonly TYPE_AHEAD_RESET_TIMEOUT = 1000;

	text = '';
	private _lastKey = 0;

	add(character: string): void {
		const now = performance.now();
		if (now - this._lastKey >= TypeAhead.TYPE_AHEAD_RESET_TIMEOUT) this.text = '';
		this._lastKey = now;
		this.text += character.toLowerCase();
	}
}
