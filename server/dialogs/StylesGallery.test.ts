/*
 * Checks that a style's picture is drawn again in a light ink when the page turns dark, and that
 * text with a character that can't be drawn gives no picture.
 */
import { expect, test } from 'vitest';
import { drawText } from '../layout/drawnText';
import { readStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import { StylesGallery } from './StylesGallery';

test('the names of the styles are light on a dark page, also on one that becomes dark', () => {
	const sent: string[] = [];
	const document = new TextDocument('test', readStored('one\n'), () => 1);
	const view = document.join({ send: (line) => sent.push(String(line)), sendBinary() {} }, 'Ada');
	const gallery = new StylesGallery(view);
	// Only this entry is asked for, so the change of theme sends one more picture and not the
	// whole gallery.
	gallery.onEvent({ windowId: '1', id: 'stylesview', cmd: 'render_entry', data: '1', type: 'iconview' });
	view.onDarkPage = true;
	gallery.onThemeChange();
	// The pictures hold their colour percent-encoded: this is 'path{fill:#' and then the digits.
	const inks = sent.flatMap((line) => /path%7Bfill%3A%23(\w+)/.exec(line)?.[1] ?? []);
	expect(inks).toEqual(['20262e', 'e4e7eb']);
	const look = { width: 80, height: 26, size: 14, onDarkPage: false };
	expect([drawText('Titel é', look), drawText('Titel \uffff', look)]).toEqual([
		expect.any(String),
		undefined,
	]);
});
