/** The package brings no types; these are of what is used here. Columns and rows count from 1. */

declare module 'fast-formula-parser' {
	type Sheet = import('../Sheet').Sheet;

	interface CellReference {
		sheet: Sheet;
		row: number;
		col: number;
		/** As the formula names it. Functions make others. */
		operand?: import('./FormulaReader').Operand;
	}

	/** Of a formula. */
	type Place = CellReference;

	interface RangeReference {
		sheet: Sheet;
		from: { row: number; col: number };
		to: { row: number; col: number };
	}

	class FormulaError extends Error {
		static readonly DIV0: FormulaError;
		static readonly NA: FormulaError;
		static readonly NAME: FormulaError;
		static readonly NUM: FormulaError;
		static readonly REF: FormulaError;
		static readonly VALUE: FormulaError;
		static ERROR(message: string): FormulaError;
	}

	/** Errors are values too: formulas can test for them. */
	type Value =
		string | number | boolean | null | FormulaError | import('./values').Moment | import('./values').Time;

	class FormulaParser {
		static readonly FormulaError: typeof FormulaError;
		static readonly Types: { STRING: number };
		/** What its functions read their arguments with. */
		static readonly FormulaHelpers: {
			accept(param: unknown, type?: number | number[] | null, ...more: unknown[]): unknown;
			acceptNumber(value: Value | Value[][]): number;
			flattenDeep(values: unknown[]): unknown[];
		};
		constructor(config: {
			onCell(reference: CellReference): Value;
			onRange(reference: RangeReference): Value[][];
		});
		/** Of the formula that is being worked out. */
		position: Place;
		/** Their names. It tries them all. */
		supportedFunctions(): string[];
		readonly utils: {
			applyIntersect(values: unknown[]): unknown;
			toError(text: string): FormulaError;
		};
		callFunction(name: string, values: unknown[]): unknown;
	}

	export type { CellReference, Context, Place, RangeReference, Value };
	export default FormulaParser;
}

declare module 'fast-formula-parser/grammar/lexing.js' {
	const lexing: { lex(formula: string): { tokens: unknown[] } };
	export default lexing;
}

declare module 'fast-formula-parser/grammar/parsing.js' {
	/** Calls `utils` and `context` for each part that it finds, the innermost first. */
	class Parser {
		constructor(context: object, utils: object);
		input: unknown[];
		readonly errors: Error[];
		/** What these have made of the whole. */
		formulaWithBinaryOp(): unknown;
	}

	const parsing: { Parser: typeof Parser };
	export default parsing;
}

declare module 'fast-formula-parser/formulas/functions/date.js' {
	const functions: { YEARFRAC(start: number, end: number, basis: number): number };
	export default functions;
}

declare module 'fast-formula-parser/ssf/ssf.js' {
	/** Throws over patterns that make no sense. */
	const formats: { format(pattern: string, number: number): string };
	export default formats;
}
