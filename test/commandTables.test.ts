/**
 * What bars and menus name has to be in the tables: the label of a command, the row of an icon. A row whose drawing
 * the package lacks breaks the build.
 */

import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { icons } from '../icons/table';
import { commandLabels } from '../src/app/commandTexts/commandLabels';

const controls = join(import.meta.dirname, '../src/control');
const code = readdirSync(controls, { recursive: true, encoding: 'utf8' })
	.filter((file) => /(?<!\.test)\.tsx?$/.test(file))
	.map((file) => readFileSync(join(controls, file), 'utf8'))
	.join('\n');
const found = (pattern: RegExp) => [...new Set(Array.from(code.matchAll(pattern), ([, name]) => name))];

test('every icon that the code names has a row', () => {
	const named = found(/'(lc_[\w-]+\.svg)'/g);
	expect(named).not.toEqual([]);
	expect(named.filter((icon) => !(icon in icons))).toEqual([]);
});

test('every command whose label the code asks for has one', () => {
	const named = found(/_VYX\('\.vyx:([\w.]+)'/g);
	expect(named).not.toEqual([]);
	expect(named.filter((command) => !commandLabels.has(command))).toEqual([]);
});
