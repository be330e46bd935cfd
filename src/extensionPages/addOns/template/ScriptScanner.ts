/** Reads a script letter by letter, to know what a value would be that is printed next. */

import type { PrintKind } from './printValue';

type State = 'code' | 'single' | 'double' | 'template' | 'slash' | 'regex' | 'class' | 'line' | 'block';

const closing: Partial<Record<State, string>> = { single: "'", double: '"', template: '`' };
const opening: Record<string, State> = { "'": 'single', '"': 'double', '`': 'template', '/': 'slash' };

/** Behind these a slash begins a regular expression, and doesn't divide. */
const operators = '(,=:[!&?{};+-*%<>~^|';
const keywords = /^(return|typeof|case|in|of|delete|void|throw|new|else|do)$/;

/**
 * `Tracker` feeds it the page's own letters, asks for `kind` where a value is printed and then
 * calls `printed`, as the value itself is never fed. A slash waits in a state of its own until the
 * next letter, or a value, shows what it begins.
 */
export class ScriptScanner {
	private state: State = 'code';
	/** The last letter of code that isn't blank, and the word that it ends. */
	private previous = '';
	private word = '';
	private isWordOpen = false;
	private beginsRegex = false;
	private isEscaped = false;
	private hasStar = false;

	get kind(): PrintKind {
		switch (this.state) {
			case 'single':
			case 'double':
				return 'jsString';
			case 'regex':
			case 'class':
				return 'jsRegex';
			case 'slash':
				return this.beginsRegex ? 'jsRegex' : 'jsBare';
			case 'line':
			case 'block':
				return 'drop';
			default:
				return 'jsBare';
		}
	}

	/** A value stands there now. */
	printed(): void {
		// A value right behind a slash rules out a comment, so the slash is settled here as an
		// expression or a division.
		if (this.state === 'slash') this.state = this.beginsRegex ? 'regex' : 'code';
		this.endValue();
	}

	private endValue(): void {
		// A value or a literal ends an operand, as a closing bracket does, so a slash behind it
		// divides.
		this.previous = ')';
		this.word = '';
	}

	feed(letter: string): void {
		switch (this.state) {
			case 'code':
				this.feedCode(letter);
				break;
			case 'slash':
				if (letter === '/') this.state = 'line';
				else if (letter === '*') {
					this.state = 'block';
					this.hasStar = false;
				} else {
					this.state = this.beginsRegex ? 'regex' : 'code';
					if (!this.beginsRegex) this.previous = '/';
					// The letter belongs to the state just chosen and is read again there: a "["
					// right behind the slash must open a class.
					this.feed(letter);
				}
				break;
			case 'line':
				if (letter === '\n') this.state = 'code';
				break;
			case 'block':
				// The star that opened the comment doesn't count, as `hasStar` was reset then. A
				// slash right behind it closes nothing.
				if (letter === '/' && this.hasStar) this.state = 'code';
				this.hasStar = letter === '*';
				break;
			default:
				this.feedLiteral(letter);
		}
	}

	private feedCode(letter: string): void {
		if (/\s/.test(letter)) {
			// The word is kept, only closed: in `return /x/` the keyword must still be known
			// behind the blank.
			this.isWordOpen = false;
			return;
		}
		if (Object.hasOwn(opening, letter)) {
			// In `return /'/` the word is a keyword, so an expression begins and its quote opens
			// no string. In `b / c` neither the letter nor the word fits, so it divides. At the
			// very start there is nothing to divide.
			this.beginsRegex = !this.previous || operators.includes(this.previous) || keywords.test(this.word);
			this.state = opening[letter];
			return;
		}
		// `a.return` is no keyword.
		if (!/[\w$]/.test(letter)) this.word = letter === '.' ? '.' : '';
		else this.word = this.isWordOpen || this.word === '.' ? this.word + letter : letter;
		this.isWordOpen = true;
		this.previous = letter;
	}

	private feedLiteral(letter: string): void {
		// An escaped letter is passed over, so it can't close the literal. Inside a class a slash
		// doesn't end the expression; only "]" leads back to where it can.
		if (this.isEscaped) this.isEscaped = false;
		else if (letter === '\\') this.isEscaped = true;
		else if (this.state === 'class') {
			if (letter === ']') this.state = 'regex';
		} else if (this.state === 'regex' && letter === '[') this.state = 'class';
		else if (letter === (closing[this.state] ?? '/')) {
			this.state = 'code';
			this.endValue();
		}
	}
}
