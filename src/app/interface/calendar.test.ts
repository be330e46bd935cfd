/*
 * "C" is no valid language tag: `supportedLocalesOf` throws on it, and the calendar falls back to
 * "en".
 */
import { expect, test } from 'vitest';
import { app } from '../../core/app';
import { createCalendar } from './calendar';

test('a page whose language is none has its calendar in English', async () => {
	app.UI = { language: { fromURL: 'C' } } as typeof app.UI;
	const calendar = await createCalendar('2024-02-29', () => {});
	expect(calendar.getAttribute('locale')).toBe('en');
});
