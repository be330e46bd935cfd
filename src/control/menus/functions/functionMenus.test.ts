/*
 * Checks the function menus as they come out in different languages: the first names of a menu,
 * the number of functions in each, and the commands that the entries send. The menus take their
 * language while their module is evaluated, so each check goes through `menusIn`, which sets
 * `String.locale`, imports the module under an address of its own and returns the menus by name.
 */
import { expect, test } from 'vitest';

/**
 * Kept so that `menusIn` can put it back after each import.
 */
const { locale } = String;

/** As a page in that language has them. */
async function menusIn(language: string) {
	String.locale = language;
	// The query makes the module a different one for each language, so its lists are built anew. A
	// second call with the same language gets the lists that are there already.
	const { functionMenus } = await import(/* @vite-ignore */ `./functionMenus?${language}`);
	String.locale = locale;
	return new Map<string, { text: string; vyx: string }[]>(functionMenus);
}

// Case and region vary on purpose, because only the first two letters count. The Spanish row spans
// both groups of its menu: four lookup functions, then ESREF.
test.each([
	['en-DE', 'FinancialFunctionsMenu', 'ACCRINT ACCRINTM AMORDEGRC AMORLINC'],
	['DE-de', 'FinancialFunctionsMenu', 'AUFGELZINS AUFGELZINSF AMORDEGRK AMORLINEARK'],
	['fr-CA', 'LogicalFunctionsMenu', 'ET FAUX SI SIERREUR'],
	['es-MX', 'LookupAndRefFunctionsMenu', 'BUSCARH BUSCAR BUSCARV XLOOKUP ESREF'],
])('functions in the language %s', async (language, menu, first) => {
	const texts = (await menusIn(language)).get(menu)!.map(({ text }) => text);
	expect(texts.slice(0, first.split(' ').length).join(' ')).toBe(first);
});

test.each(['en', 'de', 'fr', 'es'])('every function is there once in the language %s', async (language) => {
	const menus = await menusIn(language);
	// In the order of the menus, from financial functions to the rest. The sum is 457, so the set
	// below has that size only if no name comes twice, even across menus.
	expect([...menus.values()].map(({ length }) => length)).toEqual([61, 11, 46, 35, 5, 228, 71]);
	const names = [...menus.values()].flat().map(({ text }) => text);
	expect(new Set(names).size).toBe(457);
	// `\w` knows just ASCII letters, hence the separate list of accented ones. A name with a space
	// or a sign that belongs to a command's syntax would be reported here.
	expect(names.filter((name) => !/^[\w.ÄÖÜÑ]+$/.test(name))).toEqual([]);
});

test('the engine learns the name and the group of a function', async () => {
	const menus = await menusIn('de');
	const commandOf = (menu: string, name: string) => menus.get(menu)!.find(({ text }) => text === name)?.vyx;
	const command = (name: string, category: number) =>
		`.vyx:InsertFunction?FunctionName:string=${name}&FunctionCategory:short=${category}`;
	// A menu may mix categories: SUMME and MITTELABW stand in the same one, yet are sent with 6
	// and 8.
	expect(commandOf('MathAndTrigFunctionsMenu', 'SUMME')).toBe(command('SUMME', 6));
	expect(commandOf('MathAndTrigFunctionsMenu', 'MITTELABW')).toBe(command('MITTELABW', 8));
	expect(commandOf('FinancialFunctionsMenu', 'Zielwert')).toBe(command('Zielwert', 3));
	expect(commandOf('LookupAndRefFunctionsMenu', 'ISTBEZUG')).toBe(command('ISTBEZUG', 4));
});
