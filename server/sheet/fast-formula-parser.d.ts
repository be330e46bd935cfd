/** The package brings no types; these are of what is used here. Columns and rows count from 1. */

declare module 'fast-formula-parser' {
	interface CellReference {
		sheet: string;
		row: number;
		col: number;
	}

	interface RangeReference {
		sheet: string;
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
		/** What has been thrown, where the parser has wrapped it. */
		details?: unknown;
	}

	/** Errors are values too: formulas can test for them. */
	type Value = string | number | boolean | null | FormulaError;

	/** An argument of a function. */
	interface Argument {
		value: Value | Value[][];
		omitted?: boolean;
	}

	class FormulaParser {
		static readonly FormulaError: typeof FormulaError;
		static readonly Types: { NUMBER: number; STRING: number };
		static readonly FormulaHelpers: {
			flattenDeep(values: unknown[]): unknown[];
			flattenParams(
				params: Argument[],
				type: number | null,
				allowUnion: boolean,
				visit: (value: Value) => void,
			): void;
			accept(param: Argument, type?: number): Value;
		};
		constructor(config: {
			functions: Record<string, (...args: Argument[]) => Value>;
			onCell(reference: CellReference): Value;
			onRange(reference: RangeReference): Value[][];
		});
		/** The formula has no "=". Throws where it makes no sense. */
		parse(formula: string, position: CellReference): Value;
	}

	export type { Argument, CellReference, RangeReference, Value };
	export default FormulaParser;
}
