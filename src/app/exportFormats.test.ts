/*
 * Checks which formats a type of document offers, by which ids they are downloaded, and when the
 * entries of the menus show. The functions under test sit on `app` and read globals of the window,
 * so the stubs, the extra formats and the host's properties are set anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../core/app';
import type { DocumentType } from '../protocol/session';
import { initDocumentState } from './state/documentState';

const formats = (type: string) => app.getExportFormats(type as DocumentType).map(({ format }) => format);

beforeEach(() => {
	vi.unstubAllGlobals();
	window.extraExportFormats = [];
	initDocumentState();
	Object.assign(app, { map: { wopi: {} } });
});

test('each type of document has its formats', () => {
	const text = ['odt', 'doc', 'docx', 'rtf', 'epub', 'html', 'md'];
	expect(formats('text')).toEqual(['pdf', ...text]);
	app.file.masterDocument = true;
	expect(formats('text')).toEqual(['pdf', 'odm', ...text]);
	// `gif` lacks the prefix and is left out. That svg comes before png shows that the order is
	// the menus' own, not that of this list.
	window.extraExportFormats = ['slidra_png', 'slidra_svg', 'gif'];
	expect(formats('presentation')).toEqual(['pdf', 'odp', 'ppt', 'pptx', 'odg', 'html', 'svg', 'png']);
	expect(formats('else')).toEqual([]);
});

test('the engine exports PDF and EPUB, but not in native apps', () => {
	const ids = () => app.getExportFormats('text').map(({ downloadId }) => downloadId);
	expect(ids()).toEqual(expect.arrayContaining(['exportdirectpdf', 'exportepub', 'downloadas-docx']));
	// This takes effect at the next call, as the ids are built anew each time.
	vi.stubGlobal('ThisIsAnApp', true);
	expect(ids()).toEqual(expect.arrayContaining(['downloadas-pdf', 'downloadas-epub', 'downloadas-docx']));
});

test.each([
	['downloadas', true],
	['exportas', true],
	['exportpdf', true],
	['exportas-xlsx', true],
	['exportepub', false],
	['downloadas-odt', false],
])('a spreadsheet shows "%s": %s; a host that forbids exports hides it', (id, shown) => {
	app.initExportFormats('spreadsheet');
	expect(app.isExportEntryVisible(id)).toBe(shown);
	app.map.wopi.HideExportOption = true;
	// Entries store whether they are visible, so the host's property changes nothing before this
	// call.
	app.updateExportFormatsVisibility();
	expect([app.isExportEntryVisible(id), app.isExportEntryVisible('print')]).toEqual([false, true]);
});
