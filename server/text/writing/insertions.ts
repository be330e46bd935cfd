/** What menus write at the caret: characters that no key has, and what the document knows of itself. */

import { readPlain } from '../copying/html';
import { weekdays } from '../fields/fields';
import type { TextView } from '../TextView';
import { type } from './editing';

type Insertion = [name: string, run: (view: TextView) => void];

const writes = (name: string, textFor: (view: TextView) => string): Insertion => [
	`.vyx:Insert${name}`,
	(view) => type(view, readPlain(textFor(view))),
];

/** In any text. */
export const insertions: Insertion[] = [
	writes('NonBreakingSpace', () => '\u00a0'),
	writes('HardHyphen', () => '\u2011'),
	writes('SoftHyphen', () => '\u00ad'),
	writes('ZWSP', () => '\u200b'),
	writes('WJ', () => '\u2060'),
	writes('LRM', () => '\u200e'),
	writes('RLM', () => '\u200f'),
	writes('DateField', () => new Date().toLocaleDateString('en-US')),
	writes('TimeField', () => new Date().toLocaleTimeString('en-US', { timeStyle: 'short' })),
	writes('TitleField', ({ document }) => document.name.replace(/\.\w+$/, '')),
	writes('AuthorField', ({ userName }) => userName),
];

/** Fields that can be filled in: each is a text in brackets (fields.ts). */
export const fieldInsertions: Insertion[] = [
	writes('DropdownContentControl', () => `[${weekdays[0]}]`),
	writes('PictureContentControl', () => '[picture]'),
	writes('DateContentControl', () => `[${new Date().toISOString().slice(0, 10)}]`),
];
