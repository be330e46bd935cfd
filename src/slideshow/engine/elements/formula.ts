/**
 * Small sums in the descriptions of effects, such as "x-width/2". They are read once, and worked out as often as needed.
 * What can't be read throws.
 */

/** Parts of the slide, for an object: its size, and where its middle is. */
export interface AnimationVariables {
	width: number;
	height: number;
	x: number;
	y: number;
	/** What the formula works on. */
	$?: number;
}

/**
 * A formula is a tree of closures over the text's parts, so working it out again needs no reading.
 */
export type Formula = (variables: AnimationVariables) => number;

/**
 * All are called with two numbers; those that need one ignore the second.
 */
const animFormulaFns: Readonly<Record<string, (first: number, second: number) => number>> = {
	abs: Math.abs,
	sqrt: Math.sqrt,
	exp: Math.exp,
	log: Math.log,
	sin: Math.sin,
	cos: Math.cos,
	tan: Math.tan,
	asin: Math.asin,
	acos: Math.acos,
	atan: Math.atan,
	floor: Math.floor,
	ceil: Math.ceil,
	min: (first, second) => Math.min(first, second),
	max: (first, second) => Math.max(first, second),
};

const constants: Readonly<Record<string, number>> = { pi: Math.PI, e: Math.E };
const variableNames: readonly string[] = ['width', 'height', 'x', 'y'] satisfies (keyof AnimationVariables)[];

export function parseFormula(text: string): Formula {
	const reader = new Reader(text);
	const formula = reader.sum();
	// The sum stops at the first character it has no use for. In "2 3" that is the 3, which would
	// otherwise be dropped without a word.
	if (!reader.isAtEnd) throw new Error(`Unexpected character in animation expression: ${reader.next}`);
	return formula;
}

class Reader {
	/**
	 * Stands on the next character that is no space, or at the end. The constructor and take() see
	 * to that, so no other method has to think of spaces.
	 */
	private at = 0;

	constructor(private readonly text: string) {
		this.passSpaces();
	}

	get next(): string {
		// At the end this is an empty text, which equals none of the signs asked for, so loops
		// stop without checking the length.
		return this.text.charAt(this.at);
	}

	get isAtEnd(): boolean {
		return this.at >= this.text.length;
	}

	/**
	 * The lowest rank: it joins products, which join signed terms, so "1+2*3" is 7. A bracket
	 * leads back here.
	 */
	sum(): Formula {
		let left = this.product();
		while (this.next === '+' || this.next === '-') {
			// The closure needs a constant of its own: left is reassigned, and a formula that used
			// it would call itself without end. Joining on the left makes "5-2-1" 2 and not 4.
			const [before, sign] = [left, this.take(1) === '+' ? 1 : -1];
			const right = this.product();
			left = (variables) => before(variables) + sign * right(variables);
		}
		return left;
	}

	/**
	 * Works as sum() does, one rank higher: "8/4/2" is 1. Dividing by zero throws nothing, but
	 * gives infinity or NaN.
	 */
	private product(): Formula {
		let left = this.signed();
		while (this.next === '*' || this.next === '/') {
			const [before, isTimes] = [left, this.take(1) === '*'];
			const right = this.signed();
			left = isTimes
				? (variables) => before(variables) * right(variables)
				: (variables) => before(variables) / right(variables);
		}
		return left;
	}

	private signed(): Formula {
		// One minus is taken, also behind another sign as in "2*-3". A second one in a row finds
		// no term and throws.
		if (this.next !== '-') return this.term();
		this.take(1);
		const term = this.term();
		return (variables) => -term(variables);
	}

	private term(): Formula {
		if (this.next === '(') {
			this.take(1);
			const inner = this.sum();
			this.expect(')');
			return inner;
		}
		// The pattern can match nothing at all, so there is always a match, and empty digits mean
		// that a name must follow. Exponents aren't read: "1e3" stops behind the 1 and throws.
		const [digits] = /^[\d.]*/.exec(this.text.slice(this.at))!;
		if (digits) {
			const value = Number.parseFloat(this.take(digits.length));
			return () => value;
		}
		// Names have small letters only. Anything else gives an empty name, which named() refuses.
		return this.named(this.take(/^(?:\$|[a-z]*)/.exec(this.text.slice(this.at))![0].length));
	}

	private named(name: string): Formula {
		// A function's name without a bracket goes on to the checks below and throws there as
		// unknown.
		if (Object.hasOwn(animFormulaFns, name) && this.next === '(') return this.call(animFormulaFns[name]);
		// A value that is missing or NaN counts as 0.
		if (name === '$') return ({ $ }) => $ || 0;
		if (Object.hasOwn(constants, name)) return () => constants[name];
		if (!variableNames.includes(name)) {
			throw new Error(`Unknown identifier in animation expression: ${name}`);
		}
		return (variables) => variables[name as keyof AnimationVariables]!;
	}

	private call(run: (first: number, second: number) => number): Formula {
		this.take(1);
		const first = this.sum();
		// A second argument that is left out is NaN, so min and max with just one give NaN.
		let second: Formula = () => Number.NaN;
		if (this.next === ',') {
			this.take(1);
			second = this.sum();
		}
		this.expect(')');
		return (variables) => run(first(variables), second(variables));
	}

	private expect(character: string): void {
		if (this.next !== character) {
			throw new Error(`Expected ${character} in animation expression at position ${this.at}`);
		}
		this.take(1);
	}

	/** With the spaces behind it. */
	private take(length: number): string {
		const taken = this.text.slice(this.at, this.at + length);
		this.at += length;
		this.passSpaces();
		return taken;
	}

	private passSpaces(): void {
		while (this.next === ' ') this.at++;
	}
}
