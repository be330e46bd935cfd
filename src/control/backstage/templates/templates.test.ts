/*
 * Checks how templates are named, stored, listed, pictured and filtered, with real elements and
 * `localStorage`. Files pass through `pickedFile` before they reach the dialog or the store. Where
 * a test needs a certain answer or expects a complaint, spies take the place of `fetch` and the
 * log. Storage, mocks and the page are shared, so `beforeEach` resets them; the list of the app
 * isn't among these, and its test loads it before looking.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../../core/app';
import { templateCard } from './templateCard';
import { addTemplateDialog } from './templateDialogs';
import {
	addUserTemplate,
	loadTemplates,
	pickedFile,
	readUserTemplates,
	removeUserTemplate,
	renameUserTemplate,
	templatesOfApp,
	withoutEnding,
} from './templateLibrary';
import { filterChips } from './templateSearch';

/**
 * The content matters too: the test of the store finds it again, as base64, in the template's
 * path.
 */
const file = (name: string) => pickedFile(new File(['text'], name));

beforeEach(() => {
	vi.restoreAllMocks();
	localStorage.clear();
	document.body.replaceChildren();
});

test('names of templates follow their files, until people write their own', async () => {
	// Only the last ending goes, and a dot at the very start begins no ending, or `.profile` would
	// have no name left.
	expect(['archive.tar.gz', '.profile', 'Plan'].map(withoutEnding)).toEqual([
		'archive.tar',
		'.profile',
		'Plan',
	]);
	// Becomes the `resolve` of the promise once `onAdd` is called, so the test decides when and
	// how the adding ends.
	let end = (_isAdded: boolean) => {};
	const onAdd = vi.fn(
		() =>
			new Promise<boolean>((resolve) => {
				end = resolve;
			}),
	);
	const { element, setFile } = addTemplateDialog({ onBrowse: vi.fn(), onAdd, onCancel: vi.fn() });
	document.body.append(element);
	const name = element.querySelector('input')!;
	const add = element.querySelector<HTMLButtonElement>('.button-primary')!;
	const error = element.querySelector('[role=alert]')!;
	const type = (text: string) => {
		name.value = text;
		name.dispatchEvent(new Event('input'));
	};
	expect(add.disabled).toBe(true);
	// The film is refused, so the third name is still that of the file before it.
	const names = ['Budget.ods', 'Plan.ods', 'film.mp4'].map((each) => {
		setFile(file(each));
		return name.value;
	});
	expect(names).toEqual(['Budget', 'Plan', 'Plan']);
	expect(error.textContent).toBe('This type of file cannot be added as a template.');
	// From here on the name is somebody's own, and the next file must leave it alone. That file
	// also clears the error, and its ending counts in capitals too.
	type('Mine');
	setFile(file('Letter.ODT'));
	expect([name.value, error.textContent, add.disabled]).toEqual(['Mine', '', false]);

	add.click();
	// Typing enables the button at other times, but not while a template is being added. `onAdd`
	// keeps the name from the click, "Mine".
	type('Mine too');
	expect(add.disabled).toBe(true);
	end(false);
	await expect.poll(() => add.disabled).toBe(false);
	expect(error.textContent).toBe('The template could not be added.');
	expect(onAdd).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ fileName: 'Letter.ODT' }), 'Mine');
});

test("people's templates keep their files, and a store that can't be read stays as it is", async () => {
	expect(await addUserTemplate(file('Plan.ods'), 'Plan')).toBe(true);
	const [plan] = readUserTemplates();
	expect(plan).toMatchObject({
		name: 'Plan',
		type: 'tavlo',
		path: expect.stringContaining('base64,dGV4dA=='),
	});
	expect(renameUserTemplate(plan, 'My PLAN')).toBe(true);
	expect(readUserTemplates()[0]).toMatchObject({ basename: 'My PLAN.ods', searchText: 'my plan' });
	// `plan` was read before the renaming and still has to find its entry.
	expect(removeUserTemplate(plan)).toBe(true);
	expect(readUserTemplates()).toEqual([]);

	vi.spyOn(app.console, 'error').mockReturnValue();
	// The first is no JSON at all, the second is JSON but no list.
	for (const stored of ['[{', '{}']) {
		localStorage.setItem('druv.userTemplates', stored);
		expect(await addUserTemplate(file('a.txt'), 'a')).toBe(false);
		expect(localStorage.getItem('druv.userTemplates')).toBe(stored);
	}
});

test('what is wrong in the list of the app costs no other template', async () => {
	const good = { id: 'a', name: 'A', type: 'pennar', path: 'templates/a', basename: 'a', searchText: 'a' };
	// The first three are dropped: no object, an id that is a number, an unknown type. One
	// built-in and one blank template remain.
	const listed = [null, { ...good, id: 1 }, { ...good, type: 'x' }, good, { ...good, isBlank: true }];
	vi.stubGlobal('makeHttpUrl', (path: string) => new URL(path, location.href).href);
	vi.spyOn(window, 'fetch').mockImplementation(async () => Response.json(listed));
	await loadTemplates();
	expect(templatesOfApp()!.builtIn).toHaveLength(1);
	expect(templatesOfApp()!.blank).toHaveLength(1);
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	// A failed request empties what the first one brought, and warns instead of throwing.
	vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('No line'));
	await loadTemplates();
	expect(templatesOfApp()).toEqual({ builtIn: [], blank: [] });
	expect(warn).toHaveBeenCalledOnce();
});

test('a picture that fails makes room for the next one, and its frame gets its shape', async () => {
	const wide = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='2' height='1'/>";
	const template = { id: 'a', name: 'A', type: 'pennar', path: '', basename: '', searchText: '' } as const;
	// The preview and the first fallback fail, the second loads, and the last must not be tried
	// after it.
	const card = templateCard(
		{ ...template, preview: 'data:,no', previewFallbacks: ['data:,neither', wide, 'data:,later'] },
		vi.fn(),
	);
	document.body.append(card);
	const picture = card.querySelector('img')!;
	expect(picture.className).toBe('is-page');
	await expect.poll(() => picture.className).toBe('is-landscape');
	expect(picture.src).toBe(wide);
});

test('the type that is chosen is marked before anybody hears of it', () => {
	const pressed = () => [...chips.querySelectorAll('[aria-pressed=true]')].map((chip) => chip.textContent);
	// Looks at the marks during the call itself; afterwards the order could no longer be told.
	const onChange = vi.fn(() => expect(pressed()).toEqual(['Spreadsheet']));
	const chips = filterChips('all', onChange);
	expect(pressed()).toEqual(['All']);
	chips.querySelectorAll('button')[2].click();
	expect(onChange).toHaveBeenCalledExactlyOnceWith('tavlo');
});
