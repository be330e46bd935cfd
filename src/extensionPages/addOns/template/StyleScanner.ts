/** Reads a style sheet letter by letter, to know what a value would be that is printed next. */

import type { PrintKind } from './printValue';

type State = 'selector' | 'property' | 'value' | 'string' | 'url' | 'comment';

/**
 * Works like `ScriptScanner` for `Tracker`: letters go in through `feed`, and `kind` tells how the
 * next value must be written. Only the last few letters are remembered, enough to recognise what a
 * bracket or a star belongs to.
 */
export class StyleScanner {
	private state: State;
	/** The last four letters. */
	private recent = '';
	/**
	 * Where to go on once the comment ends, as one may stand in a selector, a property or a value.
	 */
	private afterComment: State = 'selector';
	private hasStar = false;
	private isEscaped = false;
	/** Of a string or an address; ")" once that of an address has closed. */
	private quote = '';
	private isAtUrlStart = false;

	constructor(isAttribute: boolean) {
		// A style attribute has declarations without a selector, so it begins with the name of a
		// property.
		this.state = isAttribute ? 'property' : 'selector';
	}

	get kind(): PrintKind {
		switch (this.state) {
			case 'selector':
			case 'property':
				return 'cssName';
			case 'url':
				// Only a value that begins the address can set its scheme, which is checked for
				// `url`. Further on, even slashes in a value are encoded.
				return this.isAtUrlStart ? 'url' : 'urlQuery';
			case 'comment':
				return 'drop';
			default:
				return 'cssValue';
		}
	}

	printed(): void {
		// What follows a value is no longer the beginning of the address, though the value's
		// letters were never fed.
		this.isAtUrlStart = false;
	}

	feed(letter: string): void {
		const before = this.recent;
		this.recent = (before + letter).slice(-4);
		if (this.state === 'comment') {
			if (letter === '/' && this.hasStar) this.state = this.afterComment;
			this.hasStar = letter === '*';
		} else if (this.state === 'string') this.feedString(letter);
		else if (this.state === 'url') this.feedUrl(letter);
		else this.feedRules(letter, before);
	}

	private feedString(letter: string): void {
		if (this.isEscaped) this.isEscaped = false;
		else if (letter === '\\') this.isEscaped = true;
		else if (letter === this.quote) this.state = 'value';
	}

	private feedUrl(letter: string): void {
		// A quote opens only when nothing but blanks came before it. In `url( "a" )` the first
		// quote opens, the second turns `quote` into ")", and the bracket then leads back to the
		// value.
		if (!this.quote && this.isAtUrlStart && /["']/.test(letter)) this.quote = letter;
		else if (/["']/.test(this.quote)) {
			if (letter === this.quote) this.quote = ')';
			else this.isAtUrlStart &&= /\s/.test(letter);
		} else if (letter === ')') this.state = 'value';
		else this.isAtUrlStart &&= /\s/.test(letter);
	}

	private feedRules(letter: string, before: string): void {
		const isInValue = this.state === 'value';
		// The slash before it was read as an ordinary letter and changed no state, so the state
		// kept here is the one to return to.
		if (letter === '*' && before.endsWith('/')) {
			this.afterComment = this.state;
			this.state = 'comment';
			this.hasStar = false;
		} else if (letter === '{' || letter === ';') this.state = 'property';
		else if (letter === '}') this.state = 'selector';
		else if (letter === ':' && this.state === 'property') this.state = 'value';
		else if (isInValue && /["']/.test(letter)) {
			this.state = 'string';
			this.quote = letter;
		} else if (isInValue && letter === '(' && /url$/i.test(before)) {
			this.state = 'url';
			this.quote = '';
			this.isAtUrlStart = true;
		}
	}
}
