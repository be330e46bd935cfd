/** What has been typed to find an entry of a list or a menu. A pause begins anew. */
export class TypeAhead {
	/** In ms. */
	static readonly TYPE_AHEAD_RESET_TIMEOUT = 1000;

	text = '';
	private _lastKey = 0;

	/** The next character still belongs to what was typed. */
	get isUnderWay(): boolean {
		return this.text !== '' && performance.now() - this._lastKey < TypeAhead.TYPE_AHEAD_RESET_TIMEOUT;
	}

	add(character: string): void {
		if (!this.isUnderWay) this.text = '';
		this._lastKey = performance.now();
		this.text += character.toLowerCase();
	}
}
