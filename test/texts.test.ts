import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { findTexts, root } from '../scripts/texts/findTexts';
import { codesOfTables } from '../scripts/texts/tables';

/** British English has all texts. Without it nobody has begun to keep them together. */
test.runIf(codesOfTables().includes('en-GB'))(
	'all texts of the client are in the list for translators',
	() => {
		const list = JSON.parse(readFileSync(join(root, 'l10n/en-GB.json'), 'utf8'));
		const { texts, faults } = findTexts();
		const missing = texts.filter(({ key }) => !Object.hasOwn(list, key)).map(({ key }) => key);
		expect([...faults, ...missing], 'Run "npm run texts" and commit what it writes').toEqual([]);
	},
);
