/** The package brings no types; these are of what is used here. Columns and rows count from 1. */

declare module 'fast-formula-parser' {
	type Sheet = import('./Sheet').Sheet;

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
	type Value = string | number | boolean | null | FormulaError;

	/** An argument of a function. */
	interface Argument {
		value: Value | Value[][];
		omitted?: boolean;
	}

	/** What functions of cells are given first. */
	interface Context {
		utils: { extractRefValue(cells: unknown): { val: Value | Value[][] } };
	}

	class FormulaParser {
		static readonly FormulaError: typeof FormulaError;
		static readonly Types: { ARRAY: number; NUMBER: number; STRING: number };
		static readonly FormulaHelpers: {
			flattenDeep(values: unknown[]): unknown[];
			flattenParams(
				params: Argument[],
				type: number | null,
				allowUnion: boolean,
				visit: (value: Value) => void,
			): void;
			accept(param: Argument, type?: number | number[] | null, ...more: unknown[]): Value;
			checkFunctionResult(result: unknown): unknown;
			/** The second has the size of the first. */
			retrieveRanges(context: Context, cells: unknown, others: unknown): [Value[][], Value[][]];
		};
		constructor(config: {
			functions: Record<string, (...args: Argument[]) => Value>;
			functionsNeedContext: Record<string, (context: Context, ...args: never[]) => unknown>;
			onCell(reference: CellReference): Value;
			onRange(reference: RangeReference): Value[][];
		});
		/** Of the formula that is being worked out. */
		position: Place;
		/** Their names. It tries them all. */
		supportedFunctions(): string[];
		/** Functions that get cells by their places. */
		readonly funsNeedContextAndNoDataRetrieve: string[];
		readonly utils: Context['utils'] & {
			applyPrefix(prefixes: string[], value: unknown): unknown;
			applyPostfix(value: unknown, postfix: string): unknown;
			applyInfix(a: unknown, infix: string, b: unknown): unknown;
			applyIntersect(values: unknown[]): unknown;
			applyUnion(values: unknown[]): unknown;
			applyRange(values: unknown[]): unknown;
			toNumber(text: string): number;
			toString(text: string): string;
			toBoolean(text: string): boolean;
			toError(text: string): FormulaError;
		};
		callFunction(name: string, values: unknown[]): unknown;
		/** What a formula comes to that gives cells, or several values. */
		checkFormulaResult(result: unknown): Value;
	}

	export type { Argument, CellReference, Context, Place, RangeReference, Value };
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

declare module 'fast-formula-parser/formulas/functions/text.js' {
	const texts: {
		TEXT(
			number: import('fast-formula-parser').Argument,
			format: import('fast-formula-parser').Argument,
		): string;
	};
	export default texts;
}
