/** Texts with formats. Those that aren't only read are written in as the document is (`RichText.ts`). */

import type { EditEngineJSON, EditEngineModel } from '../../../src/protocol/dialogs/richTexts';

/**
 * Describes texts as paragraphs, some of them cut into runs with formats of their own. A helper
 * wraps each model as a widget with an id and a label. Two samples leave out readOnly, and the
 * others set it, one together with a placeholder and one with lockedBy.
 */
const text = (id: string, label: string, data: EditEngineModel): EditEngineJSON => ({
	type: 'customwidget',
	name: 'editengine',
	id,
	aria: { label },
	data,
});

/**
 * A run goes from start up to but not including end: 13 to 21 in the first paragraph is
 * "question", and 21 to 22 the full stop. Runs follow each other without a gap up to the length of
 * the text, and stretches without a format have one too. Changing a word therefore moves the
 * bounds of all runs after it. Paragraphs may also be empty or have no runs.
 */
export const textSamples: EditEngineJSON[] = [
	text('notes', 'Notes', {
		paragraphs: [
			{
				text: 'Begin with a question.',
				runs: [
					{ start: 0, end: 13 },
					{ start: 13, end: 21, bold: true },
					{ start: 21, end: 22 },
				],
			},
			{ text: '' },
			{ text: 'End with thanks.' },
		],
	}),
	text('more-notes', 'More notes', { paragraphs: [{ text: 'A second text' }] }),
	text('letters', 'All formats', {
		readOnly: true,
		paragraphs: [
			{ text: 'In the middle', align: 'center', family: 'serif', size: 16, color: '#1f6feb' },
			{
				text: 'bold italic struck line wave x2 y1 speling',
				runs: [
					{ start: 0, end: 5, bold: true },
					{ start: 5, end: 12, italic: true },
					{ start: 12, end: 18, strikeout: true },
					{ start: 18, end: 19 },
					{ start: 19, end: 23, underline: 'single' },
					{ start: 23, end: 24 },
					{ start: 24, end: 28, underline: 'wave' },
					{ start: 28, end: 30 },
					{ start: 30, end: 31, escapement: 'super', size: 8 },
					{ start: 31, end: 33 },
					{ start: 33, end: 34, escapement: 'sub', size: 8 },
					{ start: 34, end: 35 },
					{ start: 35, end: 42, spellError: true },
				],
			},
			{ text: 'First', depth: 1, bulletText: '•' },
			{ text: 'Below the first', depth: 2, bulletText: '–' },
		],
	}),
	text('to-fill', 'Text to fill in', {
		readOnly: true,
		placeholder: true,
		paragraphs: [{ text: 'Click to add notes', color: '#b3261e' }],
	}),
	text('taken', 'Text of somebody else', {
		readOnly: true,
		lockedBy: 1,
		paragraphs: [{ text: 'Somebody writes here' }],
	}),
];
