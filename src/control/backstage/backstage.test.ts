/*
 * Builds parts of the backstage as elements, clicks or focuses what is in them, and reads the
 * callbacks and the DOM. Only the last test runs a whole BackstageShell, on a test map and with an
 * answer to fetch that it holds back. The hook before each test restores spies and empties the
 * body but leaves localStorage, so the tests that fill it clear it at their end.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { BackstageView } from './BackstageView';
import { exportGrid, handleExportFallback } from './exportView';
import { homeTemplatesSection } from './homeTemplates';
import { infoPropertiesColumn } from './infoView';
import { keepPlace } from './keepPlace';
import { openTile } from './openView';
import { recentDocuments } from './recentDocuments';
import { modalShell } from './shared';
import { BackstageShell, header, sidebar } from './shell';
import type { Template } from './templates/templateCard';
import { addUserTemplate, pickedFile } from './templates/templateLibrary';

const texts = (elements: Iterable<Element>) => [...elements].map(({ textContent }) => textContent);

beforeEach(() => {
	vi.restoreAllMocks();
	document.body.replaceChildren();
});

test('the start screen has no way back, and a tab that is no use has no item', () => {
	vi.stubGlobal('mode', { isOVDesktop: () => true });
	vi.stubGlobal('brandWebsiteURL', 'https://www.example.org/start');
	const onTabClick = vi.fn();
	// A tab without `visible` counts as visible; here only false leaves one out.
	const tabs = [
		{ id: 'home', label: 'Home' },
		{ id: 'info', label: 'Info', visible: false },
		{ id: 'line', label: '', type: 'separator' as const },
		{ id: 'save', label: 'Save', visible: true },
	];
	const saveTabRef = vi.fn();
	const props = { tabs, onTabClick, saveTabRef, onBackClick: vi.fn() };
	const inDocument = sidebar({ ...props, isStarterMode: false });
	expect([...inDocument.querySelectorAll('.backstage-sidebar-item')].map(({ id }) => id)).toEqual([
		'backstage-home',
		'backstage-line',
		'backstage-save',
	]);
	// The separator is clicked too, yet only two calls follow.
	for (const item of inDocument.querySelectorAll<HTMLElement>('.backstage-sidebar-item')) item.click();
	expect(onTabClick.mock.calls).toEqual([[tabs[0]], [tabs[3]]]);
	expect(saveTabRef.mock.calls[0][0].id).toBe('backstage-save');
	expect(inDocument.querySelector('.backstage-sidebar-back')).not.toBeNull();
	expect(inDocument.querySelector('a')!.textContent).toBe('example.org (opens in new tab)');
	expect(sidebar({ ...props, isStarterMode: true }).querySelector('.backstage-sidebar-back')).toBeNull();

	const buttonsIn = (isStarterMode: boolean, closeButtonEnabled: boolean) =>
		header({ isStarterMode, closeButtonEnabled, onClose: vi.fn() }).querySelectorAll('button').length;
	expect([buttonsIn(false, true), buttonsIn(false, false), buttonsIn(true, true)]).toEqual([1, 0, 0]);
});

test('exports that no action of the client does are downloads', () => {
	const downloadAs = vi.fn();
	const map = { downloadAs, options: { doc: '' } } as unknown as DocumentView;
	const error = vi.spyOn(app.console, 'error').mockReturnValue();
	for (const [file, action] of [
		['My.letter.odt', 'downloadas-epub'],
		['.profile', 'exportdirectpdf'],
		['My.letter.odt', 'exportpdf'],
	]) {
		map.wopi = { BaseFileName: file } as DocumentView['wopi'];
		handleExportFallback(map, action);
	}
	// Only the last extension goes, and a name whose only dot is at its start stays whole.
	expect(downloadAs.mock.calls).toEqual([
		['My.letter.epub', 'epub'],
		['.profile.pdf', 'pdf'],
	]);
	// exportpdf names no format for a plain download, so the fallback logs it and downloads
	// nothing.
	expect(error).toHaveBeenCalledExactlyOnceWith('something want wrong with this action: exportpdf');

	const onExport = vi.fn();
	const actions = ['downloadas-epub', 'exportpdf', 'exportdirectpdf', 'other'];
	const grid = exportGrid(
		actions.map((action) => ({ action, command: 'as given', text: action })),
		onExport,
	);
	// An action with none of the known prefixes gets an empty badge but still works as a button.
	expect(texts(grid.querySelectorAll('.format-icon'))).toEqual(['EPUB', 'PDF', 'PDF', '']);
	grid.querySelectorAll('button')[3].click();
	expect(onExport).toHaveBeenCalledExactlyOnceWith('other', 'as given');
});

test('what is not known about a document is left out, and a tile that only shows takes no click', () => {
	const properties = [
		{ label: 'Name', value: 'Letter' },
		{ label: 'Author', value: '' },
	];
	const column = infoPropertiesColumn(properties, vi.fn());
	// The empty author takes its label with it, so no dt is left without a dd.
	expect(texts(column.querySelectorAll('dt, dd, button'))).toEqual(['Name', 'Letter', 'More Property Info']);

	const onClick = vi.fn();
	const tile = openTile({ label: 'Acme', subtitle: 'Ada', onClick });
	const preview = openTile({ label: 'Acme', inert: true, onClick });
	for (const each of [tile, preview]) each.click();
	expect(onClick).toHaveBeenCalledOnce();
	// The inert tile is also out of reach of the Tab key and hidden from screen readers, since it
	// does nothing.
	expect([tile.textContent, preview.ariaHidden, preview.tabIndex]).toEqual(['Acme Ada', 'true', -1]);
});

test('favourites have a star that does not open them, blank templates have none', () => {
	const template = (id: string): Template => ({
		...{ id, name: id, type: 'pennar', path: id, preview: 'data:,' },
		...{ basename: id, searchText: id },
	});
	const [onTemplateClick, onToggle] = [vi.fn(), vi.fn()];
	const favorite = template('letter');
	const section = homeTemplatesSection({
		favoriteTemplates: [favorite],
		blankTemplates: [template('blank')],
		onTemplateClick,
		favoriteState: () => ({ isFavorite: true, onToggle }),
		onMoreTemplatesClick: vi.fn(),
	});
	const stars = section.querySelectorAll<HTMLElement>('.backstage-template-favorite');
	expect(stars).toHaveLength(1);
	// A click on the star must toggle only; one on the name must open only.
	stars[0].click();
	expect(onTemplateClick).not.toHaveBeenCalled();
	section.querySelector<HTMLElement>('#letter .template-name')!.click();
	expect(onTemplateClick).toHaveBeenCalledExactlyOnceWith(favorite);
	expect(onToggle).toHaveBeenCalledOnce();
});

test('recent documents that nobody can read are left out', () => {
	const error = vi.spyOn(app.console, 'error').mockReturnValue();
	const good = { uri: 'a', name: 'A', type: 'text', usedAt: 1 };
	const read = (stored: string) => {
		localStorage.setItem('druv.recentDocuments', stored);
		return recentDocuments();
	};
	// Bad entries are dropped one by one and the good one stays. `constructor` is a name that
	// plain objects inherit, so a bare lookup in a table of types would take it for a known type.
	expect(read(JSON.stringify([null, good, { uri: 1 }, 'b', { ...good, type: 'constructor' }]))).toEqual([
		good,
	]);
	expect([read('{}'), read('[')]).toEqual([[], []]);
	expect(error).toHaveBeenCalledTimes(2);
	localStorage.clear();
});

test('who types in a view goes on when it is built anew', () => {
	const area = document.createElement('main');
	const build = () => {
		// The wanted field is the second input, so a search by tag alone would find the wrong one.
		area.innerHTML =
			'<input class="a" value="x"><input class="b" value="letter"><button class="a">A</button>';
	};
	document.body.append(area);
	build();
	const field = area.querySelector<HTMLInputElement>('.b')!;
	field.focus();
	field.setSelectionRange(2, 3);
	keepPlace(area, build);
	const again = area.querySelector<HTMLInputElement>('.b')!;
	// Makes sure that the old element was replaced, or the rest would prove nothing.
	expect(again).not.toBe(field);
	expect([document.activeElement, again.selectionStart, again.selectionEnd]).toEqual([again, 2, 3]);
});

test('a selection that ends beside a dialog does not close it', () => {
	const onDismiss = vi.fn();
	const overlay = modalShell({ titleId: 't', title: 'T', onDismiss });
	const [press, click] = ['mousedown', 'click'].map((type) => () => new MouseEvent(type, { bubbles: true }));
	// When the mouse button goes down in the dialog and up beside it, the browser sends the click
	// to their common ancestor, the overlay. The click alone therefore does not tell where the
	// press began.
	overlay.firstElementChild!.dispatchEvent(press());
	overlay.dispatchEvent(click());
	expect(onDismiss).not.toHaveBeenCalled();
	overlay.dispatchEvent(press());
	overlay.dispatchEvent(click());
	expect(onDismiss).toHaveBeenCalledOnce();
});

test('templates that come once the backstage has closed leave the next opening a new view', async () => {
	const { map } = createTestMap();
	document.body.insertAdjacentHTML('beforeend', '<div id="document-container"></div>');
	const controller = { isStarterMode: false, isOpen: () => true, hide() {} };
	const shell = new BackstageShell(map, controller as unknown as BackstageView);
	// Lets the test hold the template index back until the view is closed.
	const index = Promise.withResolvers<Response>();
	vi.spyOn(window, 'fetch').mockReturnValue(index.promise);
	shell.open('new');
	shell.close();
	map.fire('backstagehide', {});
	index.resolve(Response.json([]));
	// A timer's turn comes after the promise steps that are already waiting, which gives the late
	// answer time to be handled before the second opening.
	await new Promise((done) => setTimeout(done));
	// In another window.
	await addUserTemplate(pickedFile(new File([''], 'plan.txt')), 'Our plan');
	shell.open('new');
	// The template was added after the first view was built, so it shows only if open does not
	// bring that view back.
	expect(shell.container.textContent).toContain('Our plan');
	localStorage.clear();
});
