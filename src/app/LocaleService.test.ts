/*
 * Checks the separator and minus sign of several interface languages, including a name with an
 * underscore, a sign behind an invisible mark and a name that `Intl` rejects.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import { LocaleService } from './LocaleService';

test.each([
	['en-US', '.', '-'],
	['de', ',', '-'],
	['pt_BR', ',', '-'],
	['sv', ',', '\u2212'],
	['ar-EG', '٫', '-'],
	['no language', '', ''],
])('numbers in "%s"', (language, separator, minus) => {
	createTestMap();
	app.UI.language.fromURL = language;
	const locale = new LocaleService();
	expect([locale.getDecimalSeparator(), locale.getMinusSign()]).toEqual([separator, minus]);
});
