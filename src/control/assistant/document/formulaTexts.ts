/** What the model is told of formulas and cells, in the language of the people who ask; formulas stand in English. */

import { _ } from '../../../core/translate';
import type { Dependency, FormulaChain } from '../../../protocol/formulaChain';

export function cellReferenceInstructions(): string {
	return [
		_('Read row numbers from the "Row" column — do not count or estimate row positions.'),
		_("To identify a cell's column, match the value to the column letter in the header row — do not guess."),
		_('Reference a cell by combining its column header with the row number (e.g., column B + row 2 = B2).'),
		_(
			'The table shows what each cell displays. The "Formulas:" list below it gives the formula of each cell that has one.',
		),
		_('When referencing specific cells, format each cell as a clickable link: [B2](cell://B2).'),
	].join(' ');
}

export function diagnosisPrompt({ cell, dependencies = [] }: FormulaChain): string {
	const { address, sheet, englishFormula, error } = cell;
	// The values are given as functions because a plain replacement string would treat "$&" and
	// the like in a sheet name as a pattern.
	const where = _('Cell {0} (Sheet: {1}) contains:')
		.replace('{0}', () => address)
		.replace('{1}', () => sheet);
	// Without dependencies the heading goes too. Otherwise an empty entry at the end sets the list
	// apart from the question.
	const read = dependencies.length ? [`${_('Referenced cells')}:`, ...linesOf(dependencies, 1), ''] : [];
	const question = _('Please diagnose why this formula produces the {0} error.').replace('{0}', () => error);
	const wishes = [
		question,
		_('Explain the root cause and suggest how to fix it.'),
		_('When referencing specific cells, format each cell address as a clickable link: [A1](cell://A1).'),
	];
	return [
		`${_('I have a formula error in my spreadsheet.')}\n`,
		where,
		`  ${_('Formula')}: ${englishFormula}`,
		`  ${_('Error')}: ${error}\n`,
		...read,
		wishes.join(' '),
	].join('\n');
}

/**
 * Walks depth first and indents by two spaces a level: a formula at level 1 gets two, and the
 * cells it reads follow directly below it with four.
 */
function linesOf(dependencies: readonly Dependency[], level: number): string[] {
	return dependencies.flatMap((entry) => [
		`${'  '.repeat(level)}- ${entry.address ?? entry.file ?? ''}${describe(entry)}`,
		...linesOf(entry.dependencies ?? [], level + 1),
	]);
}

function describe(entry: Dependency): string {
	const { type, value, error } = entry;
	switch (type) {
		case 'formula': {
			// An error takes the place of the value. Only undefined drops the arrow, so a result
			// of 0 or an empty text still shows.
			const result = error ? `${_('ERROR')}: ${error}` : value;
			return `: ${_('formula')} ${entry.englishFormula}${result === undefined ? '' : ` => ${result}`}`;
		}
		case 'value':
			return `: ${_('value')} ${value}`;
		case 'string':
			return `: ${_('text')} "${value}"`;
		case 'empty':
			return `: (${_('empty')})`;
		case 'range': {
			const errors = entry.errorCells ? ` (${_('errors in')}: ${entry.errorCells})` : '';
			return `: ${_('range')}${errors}${entry.scanLimited ? ` (${_('only partially scanned')})` : ''}`;
		}
		case 'circular':
			return `: (${_('circular reference')})`;
		// Takes the types not named above, such as 'external'. Nothing of the other file's
		// contents is written.
		default:
			return ` (${_('another file, its name only')})`;
	}
}

/** What would leave the page: a line for each sheet, and then what isn't a cell. Empty when it is nothing. */
export function listDependencyCells(dependencies: readonly Dependency[] = []): string {
	// A map of sets names each address once per sheet and keeps the order in which they were met.
	// A1 read by two formulas is listed where it came first.
	const sheets = new Map<string, Set<string>>();
	const others: string[] = [];
	const walk = (entries: readonly Dependency[]) => {
		for (const { type, address, sheet, file = '', dependencies: inner = [] } of entries) {
			if (type === 'range') others.push(`${address} (${_('only the cells with errors')})`);
			else if (type === 'external') {
				// The sheet's name is added if there is one, as it is part of what would be sent.
				others.push(`${file}${sheet ? ` ${sheet}` : ''} (${_('another file, its name only')})`);
			} else if (sheet && address) sheets.set(sheet, (sheets.get(sheet) ?? new Set()).add(address));
			// Goes on below every entry, whatever its type, so cells reached only through others
			// are listed as well.
			walk(inner);
		}
	};
	walk(dependencies);
	const cells = [...sheets].map(([sheet, addresses]) => `${sheet}: ${[...addresses].join(', ')}`);
	return [...cells, ...others].map((line) => `- ${line}`).join('\n');
}

/**
 * Holds the task alone, without any cells. The checks are numbered 1 to 3 here and not in the
 * translated texts, so one can be added or moved without touching the others.
 */
export function sanityCheckPrompt(): string {
	const checks = [
		_(
			"Benford's Law violations — check if leading digit distribution of numeric values deviates significantly from the expected distribution, which may suggest data manipulation.",
		),
		_('Statistical outliers — identify values that deviate significantly from their column or group.'),
		_(
			'General anomalies — suspicious patterns, unexpected duplicates, inconsistencies, or formatting issues.',
		),
	];
	return [
		`${_('Sanity check the following spreadsheet data.')}\n`,
		_('Please analyze this data for:'),
		...checks.map((check, i) => `${i + 1}. ${check}`),
		`\n${cellReferenceInstructions()}`,
	].join('\n');
}
