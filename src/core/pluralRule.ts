/**
 * Which form of a counted text is for which count. Each translation table says it in the manner of gettext:
 * "nplurals=2; plural=n != 1;" has the first of two forms for 1, and the second for all others.
 */

/** The number of the form, from 0. */
export type PluralRule = (count: number) => number;

type Operator = (left: number, right: number) => number;

/** From the loosest to the tightest. Those on a line group from the left. */
const operators: Readonly<Record<string, Operator>>[] = [
	{ '||': (a, b) => a || b },
	{ '&&': (a, b) => a && b },
	{ '==': (a, b) => Number(a === b), '!=': (a, b) => Number(a < b || a > b) },
	{
		'<': (a, b) => Number(a < b),
		'<=': (a, b) => Number(a <= b),
		'>': (a, b) => Number(a > b),
		'>=': (a, b) => Number(a >= b),
	},
	{ '+': (a, b) => a + b, '-': (a, b) => a - b },
	{ '*': (a, b) => a * b, '/': (a, b) => a / b, '%': (a, b) => a % b },
];

/** The rule that a table has under "\0plural-forms"; nothing where there is none or it makes no sense. */
export function readPluralRule(entry = ''): PluralRule | undefined {
	const expression = /plural\s*=\s*([^;]+)/.exec(entry)?.[1];
	if (!expression) return;
	try {
		return new Parser(expression).read();
	} catch {
		return;
	}
}

export function englishForm(count: number): number {
	return count === 1 ? 0 : 1;
}

class Parser {
	private readonly _tokens: string[];
	private _at = 0;

	constructor(expression: string) {
		this._tokens = expression.match(/\d+|[<>=!]=|&&|\|\||\S/g) ?? [];
	}

	read(): PluralRule {
		const rule = this._choice();
		if (this._at < this._tokens.length) throw new SyntaxError(`Unexpected ${this._tokens[this._at]}`);
		return rule;
	}

	private _choice(): PluralRule {
		const condition = this._operation(0);
		if (!this._take('?')) return condition;
		const chosen = this._choice();
		this._expect(':');
		const other = this._choice();
		return (n) => (condition(n) ? chosen(n) : other(n));
	}

	private _operation(level: number): PluralRule {
		if (level === operators.length) return this._value();
		let result = this._operation(level + 1);
		while (Object.hasOwn(operators[level], this._tokens[this._at] ?? '')) {
			const operator = operators[level][this._tokens[this._at++]];
			const [left, right] = [result, this._operation(level + 1)];
			result = (n) => operator(left(n), right(n));
		}
		return result;
	}

	private _value(): PluralRule {
		if (this._take('!')) {
			const denied = this._value();
			return (n) => Number(!denied(n));
		}
		if (this._take('(')) {
			const inner = this._choice();
			this._expect(')');
			return inner;
		}
		if (this._take('n')) return (n) => n;
		const number = this._tokens[this._at++] ?? '';
		if (!/^\d+$/.test(number)) throw new SyntaxError(`A count or a number, and not "${number}"`);
		return () => Number(number);
	}

	private _take(token: string): boolean {
		const isNext = this._tokens[this._at] === token;
		if (isNext) this._at++;
		return isNext;
	}

	private _expect(token: string): void {
		if (!this._take(token)) throw new SyntaxError(`"${token}" is missing`);
	}
}
