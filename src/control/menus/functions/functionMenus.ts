/** The menus from which people put a function into a cell. They come with the bar of spreadsheets. */

import { app } from '../../../core/app';
import { missingFunctionsCommand } from '../../../protocol/cells';
import * as names from '../../../protocol/functionNames';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { MenuDefinitions } from '../MenuDefinitions';
import type { Menu } from '../menuEntries';

/** As the engine numbers them. */
const functionCategories = {
	DATABASE: 1,
	DATEnTIME: 2,
	FINANCIAL: 3,
	INFORMATION: 4,
	LOGICAL: 5,
	MATHEMATICAL: 6,
	ARRAY: 7,
	STATISTICAL: 8,
	SPREADSHEET: 9,
	TEXT: 10,
} as const;

/**
 * A list of functions and the category they are sent with, by its key, so that a misspelt category
 * fails to compile.
 */
type Group = [records: names.FunctionName[], category: keyof typeof functionCategories];

/**
 * One menu may join several groups, which keep this order. The category belongs to the group and
 * not to the menu: the last one sends four different numbers.
 */
const menus: [name: string, ...groups: Group[]][] = [
	['FinancialFunctionsMenu', [names.financialFunctions, 'FINANCIAL']],
	['LogicalFunctionsMenu', [names.logicalFunctions, 'LOGICAL']],
	['TextFunctionsMenu', [names.textFunctions, 'TEXT']],
	['DateAndTimeFunctionsMenu', [names.dateAndTimeFunctions, 'DATEnTIME']],
	['LookupAndRefFunctionsMenu', [names.lookupFunctions, 'SPREADSHEET'], [names.refFunctions, 'INFORMATION']],
	[
		'MathAndTrigFunctionsMenu',
		[names.mathAndTrigFunctions, 'MATHEMATICAL'],
		[names.statisticalFunctions, 'STATISTICAL'],
	],
	[
		'MoreFunctionsMenu',
		[names.databaseFunctions, 'DATABASE'],
		[names.informationFunctions, 'INFORMATION'],
		[names.arrayFunctions, 'ARRAY'],
		[names.spreadsheetFunctions, 'SPREADSHEET'],
	],
];

/**
 * Built once, when the module is loaded. The language of the names is settled at that moment; a
 * later change of `String.locale` leaves them as they are.
 */
export const functionMenus: Menu[] = menus.map(([name, ...groups]) => [
	name,
	groups.flatMap(([records, category]) => getFunctionsMenuArray(records, functionCategories[category])),
]);

/**
 * Until this has run, `MenuDefinitions` lacks these menus. Running it again sets the same names to
 * the same lists.
 */
export function addFunctionMenus(): void {
	for (const menu of functionMenus) MenuDefinitions.set(...menu);
}

/**
 * The localized name is both the label and the argument of the command, so SUMME in the
 * mathematical group gives `FunctionName:string=SUMME&FunctionCategory:short=6`.
 */
export function getFunctionsMenuArray(records: names.FunctionName[], category: number): DropdownEntry[] {
	return records.map((record) => {
		const text = getLocalizedFuncName(record);
		return {
			text,
			vyx: `.vyx:InsertFunction?FunctionName:string=${text}&FunctionCategory:short=${category}`,
			// A getter, because the engine's list of missing functions may arrive after the menus
			// are built. The comparison uses the English name, whatever the label says.
			get hidden() {
				return isMissing(record.en);
			},
		};
	});
}

function isMissing(name: string): boolean {
	// Without a map, or before the state has come as a string, nothing counts as missing.
	// Splitting compares whole names, so a missing SUMIF doesn't hide SUM.
	const missing = app.map?.stateChangeHandler.getItemValue(missingFunctionsCommand);
	return typeof missing === 'string' && missing.split(' ').includes(name);
}

export function getLocalizedFuncName(record: names.FunctionName): string {
	// "de-DE" and "DE-de" both become "de". Without a locale the key is empty, and the English
	// name is taken, as for a language in which the record has no name.
	const language = (String.locale ?? '').slice(0, 2).toLowerCase();
	return record[language] || record.en;
}
