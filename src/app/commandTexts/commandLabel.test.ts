/*
 * Checks how a label is chosen by document type and context, with the fallbacks to the global
 * label and the bare name, against a small table that replaces the real one.
 */
import { expect, test, vi } from 'vitest';
import { _VYX, removeAccessKey } from './commandLabel';

vi.mock('./commandLabels', () => ({
	commandLabels: new Map([
		[
			'DeleteColumns',
			{
				global: { menu: 'Delete ~Columns', context: 'Delete Selected Columns' },
				presentation: { menu: 'Delete Column' },
			},
		],
		['OnlyText', { text: { menu: 'T~ext' } }],
	]),
}));

test.each([
	[['.vyx:DeleteColumns', 'text', true], 'Delete Selected Columns'],
	[['.vyx:DeleteColumns', 'drawing', true], 'Delete Column'],
	[['.vyx:DeleteColumns', undefined, 1], 'Delete Columns'],
	[['.vyx:OnlyText', 'text'], 'Text'],
	[['.vyx:OnlyText', 'spreadsheet'], 'OnlyText'],
	[['.vyx:Cancel'], 'Cancel'],
])('%j reads "%s"', (request, label) => {
	// The cast lets a row pass 1 as the last argument: only `true` asks for the context label.
	expect(_VYX(...(request as Parameters<typeof _VYX>))).toBe(label);
});

test('an access key may stand in parentheses behind the text', () => {
	expect(['保存(~S)', 'Find  (F3)', 'a~b~c'].map(removeAccessKey)).toEqual(['保存', 'Find  (F3)', 'ab~c']);
});
