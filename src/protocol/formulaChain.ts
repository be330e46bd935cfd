/** What the server has to say on a formula that fails, when the client asks for the values of this command. */

export const formulaChainCommand = '.vyx:FormulaDepChain';

/** Of a cell whose formula gives an error: what it reads, and what that reads in turn. */
export interface FormulaChain {
	hasError: boolean;
	reason?: string;
	cell: { address: string; sheet: string; formula: string; englishFormula: string; error: string };
	dependencies?: Dependency[];
}

export interface Dependency {
	type: 'formula' | 'value' | 'string' | 'empty' | 'range' | 'circular' | 'external';
	address?: string;
	sheet?: string;
	englishFormula?: string;
	error?: string;
	value?: string | number;
	/** In a range that is read as a whole. */
	errorCells?: string;
	scanLimited?: boolean;
	file?: string;
	dependencies?: Dependency[];
}
