/*
 * Follows an icon from a command to its file name, and from there to the address it is loaded
 * from, which depends on theme, language, server and shell. The addresses are read from globals at
 * each call, so the tests steer them by setting globals, which are put back before each test. The
 * drawings that loadIconFile keeps are not: they stay for the tests that follow, which is why that
 * test uses a name of its own, "lc_x.svg".
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setPageGlobals } from '../../initialization/pageGlobals';
import { iconAddresses, noPicture } from './iconAddresses';
import { iconNames } from './iconNames';

beforeEach(() => {
	setPageGlobals();
	// With host and service root empty, getURL returns plain relative paths, which keeps the
	// expected addresses short. A remote page would be asked before that, so it is unset.
	Object.assign(window, { host: '', serviceRoot: '', druvRemotePage: undefined });
	String.locale = undefined;
});

function darkTheme(dark: boolean): void {
	window.prefs._localStorageCache.darkTheme = String(dark);
}

/**
 * The command in lower case, with its special characters as hex codes that have lost their percent
 * signs: "?" is 3f, ":" 3a, "=" 3d and "&" 26.
 */
const badStyle = 'styleapply3fstyle3astring3dbad26familyname3astring3dcellstyles';

// Names that are escaped already must not be escaped twice: the "%3f" row ends at the same icon as
// its command. In "50%off" the sign begins no valid escape, so it is taken literally and becomes
// 25. A lone surrogate, at which encodeURIComponent throws, comes out as efbfbd, the UTF-8 bytes
// of the replacement character.
test.each([
	['.vyx:Bold', 'bold'],
	['.vyx:AlignLeft', 'leftpara'],
	['.vyx:Open', 'formularesfapopen'],
	['.vyx:SpellOnline', 'autospellcheck-on'],
	['.vyx:StyleApply?Style:string=Default&FamilyName:string=CellStyles', 'fontcolor'],
	['.vyx:StyleApply?Style:string=Bad&FamilyName:string=CellStyles', badStyle],
	['.vyx:AssignLayout?WhatLayout:long=20', 'layout00'],
	['.vyx:InsertPage?WhatLayout:long=29', 'layout02'],
	['.vyx:SearchDialog?InitialFocusReplace:bool=true', 'searchreplace'],
	['lc_insertfooter.svg', 'insertpagefooter'],
	['sc_bold.svg', 'bold'],
	['lc_styleapply%3fstyle%3astring%3dbad&familyname%3astring%3dcellstyles.svg', badStyle],
	['zoteroArtwork', 'zoteroartwork'],
	['lc_50%off.svg', '5025off'],
	['\ud800', 'efbfbd'],
])('%s is shown by the icon %s', (command, icon) => {
	expect(iconNames.getIconNameOfCommand(command)).toBe(`lc_${icon}.svg`);
});

test('a clean name is taken as it stands, unless it holds escapes', () => {
	// Without the second argument the same name gives "lc_zoteroartwork.svg", as in the table
	// above.
	expect(iconNames.getIconNameOfCommand('zoteroArtwork', true)).toBe('lc_zoteroThesis.svg');
	const escaped = 'lc_styleapply%3fstyle%3astring%3dbad&familyname%3astring%3dcellstyles.svg';
	expect(iconNames.getIconNameOfIcon(escaped)).toBe(`lc_${badStyle}.svg`);
	expect(iconNames.getIconNameOfIcon('user.svg')).toBe('user.svg');
});

// An empty string, not undefined, says that there is none; callers such as
// getIconNameOfEngineImage go on to the next name with "||".
test.each(['', '65535', 'sr20006', 'sc20177', 'sc_20177', 'submenu1', 'overflow-button-home'])(
	'"%s" has no icon',
	(name) => expect(iconNames.getIconNameOfCommand(name)).toBe(''),
);

test.each([
	['.vyx:Bold', 'text', true],
	['.vyx:InsertPageHeader', 'text', false],
	['Insert', 'text', false],
	['.vyx:InsertPage?WhatLayout:long=20', 'presentation', false],
	['.vyx:LanguageStatus?Language:string=Current_German', 'spreadsheet', true],
	['.vyx:LanguageStatus?Language:string=Current_German', 'text', false],
	['.vyx:LanguageStatus?Language:string=Current_LANGUAGE_NONE', 'text', true],
])('menus show an icon for %s in a %s: %s', (command, docType, shown) => {
	expect(iconNames.existsIconForCommand(command, docType)).toBe(shown);
});

// Danish borrows the German folder for bold, but its list has no underline, so that icon stays
// with the plain ones. The slideshow icon is common to both themes. The last one exists for the
// dark theme only, and the light theme gets the transparent pixel.
test.each([
	['lc_bold.svg', 'images/lc_bold.svg', 'images/dark/lc_bold.svg', 'en-US'],
	['lc_bold.svg', 'images/de/lc_bold.svg', 'images/dark/de/lc_bold.svg', 'da'],
	['lc_underline.svg', 'images/lc_underline.svg', 'images/dark/lc_underline.svg', 'da_DK'],
	['slideshow-exit.svg', 'images/slideshow-exit.svg', 'images/slideshow-exit.svg', undefined],
	['lc_invertbackground.svg', noPicture, 'images/dark/lc_invertbackground.svg', undefined],
])('%s is %s, or %s in the dark theme, for the language %s', (name, light, dark, locale) => {
	String.locale = locale;
	darkTheme(false);
	expect(iconAddresses.getImageURL(name)).toBe(light);
	darkTheme(true);
	expect(iconAddresses.getImageURL(name)).toBe(dark);
});

test('served files lie below the version path, or beside the page when there is no server', () => {
	Object.assign(window, { host: 'wss://docs.example', serviceRoot: '/office', versionPath: 'v1' });
	expect(iconAddresses.getURL('cursors')).toBe('https://docs.example/office/browser/v1/cursors');
	expect(iconAddresses.getURL('/welcome/welcome.html')).toBe(
		'https://docs.example/office/browser/v1/welcome/welcome.html',
	);
	expect(iconAddresses.getURL('')).toBe('');
	// The version path is still set, but without a server it plays no part.
	Object.assign(window, { host: '', serviceRoot: '' });
	expect(iconAddresses.getURL('/welcome/welcome.html')).toBe('welcome/welcome.html');
});

test('icons that came in one file need no request, in either theme', async () => {
	const file = {
		strokes: { 'images/': 'black', 'images/dark/': 'white' },
		icons: { 'lc_x.svg': '<svg fill="currentColor"/>' },
	};
	const fetching = vi.spyOn(window, 'fetch');
	vi.spyOn(console, 'warn').mockReturnValue();
	// A failed load must neither throw nor leave anything behind: the icon gets its ordinary
	// address, and the next call fetches again because no icons are held yet.
	fetching.mockRejectedValueOnce(new TypeError('Failed to fetch'));
	await iconAddresses.loadIcons();
	expect(iconAddresses.getImageURL('lc_x.svg')).toBe('images/lc_x.svg');
	fetching.mockResolvedValueOnce(Response.json(file));
	await iconAddresses.loadIcons();
	// Cuts the data address after its first comma. Commas in the drawing are escaped, so that one
	// ends the prefix.
	const shown = () => decodeURIComponent(iconAddresses.getImageURL('lc_x.svg').replace(/^.*?,/, ''));
	expect(shown()).toBe('<svg fill="black"/>');
	// "images/dark/lc_x.svg" begins with both folders. The last match wins, so the file has to
	// list the dark folder after the light one.
	darkTheme(true);
	expect(shown()).toBe('<svg fill="white"/>');
	expect(iconAddresses.getImageURL('lc_y.svg')).toBe('images/dark/lc_y.svg');
	vi.restoreAllMocks();
});

// A picture that the shell hands over wins over the base. The base ends in a slash; without it,
// URL resolution would drop "files" from the address.
test('a shell gives the files of a remote page itself', () => {
	window.druvRemotePage = { images: { 'images/a.svg': 'data:a' }, base: 'https://app.example/files/' };
	expect(iconAddresses.getURL('/images/a.svg')).toBe('data:a');
	expect(iconAddresses.getURL('/images/b.svg')).toBe('https://app.example/files/images/b.svg');
});
