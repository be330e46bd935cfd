/*
 * Runs the whole settings page against a small server made of a `Map`. The page reaches the
 * outside through `fetch` and the parent's `postMessage`, and both are replaced: requests go to
 * `answer`, which reads and changes `stored`, and messages to the editor collect in `told`. A test
 * fills `stored`, starts a page with `init`, works its fields, and calls `save` to act as the
 * editor's Save button. Listeners that a page puts on `window` outlive its test, so the order of
 * the tests matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SharedSettingsPage } from './SharedSettingsPage';

/**
 * A single check that is on by default. The page joins both ids to "en.filler", which a test below
 * clicks and then finds in the saved file.
 */
const checks = '[{"id":"en","name":"English","options":[{"id":"filler","label":"Filler words","on":true}]}]';

/** By their group and name. */
let stored: Map<string, string>;
/**
 * While false, each request rejects, as it does when there is no connection.
 */
let isServerThere: boolean;
let told: { MessageId: string; aiJustConfigured?: boolean }[];

// The markup has to exist before a page is made, because `SharedSettingsPage` looks up both
// elements as it is constructed.
beforeEach(() => {
	stored = new Map();
	isServerThere = true;
	told = [];
	document.body.innerHTML = '<main id="allConfigSection"></main><input type="hidden" id="initial-variables">';
	const { dataset } = document.getElementById('initial-variables')!;
	Object.assign(dataset, {
		serviceRoot: '',
		wopiSettingBaseUrl: '/wopi/settings/',
		sentenceChecking: checks,
	});
	vi.spyOn(window.parent, 'postMessage').mockImplementation((message) => {
		told.push(JSON.parse(message));
	});
	vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
		if (!isServerThere) throw new Error('The line is down');
		// The last part of the address names the operation, with its query:
		// "/browser/dist/upload-settings" gives "upload-settings".
		return answer(String(address).split('/').at(-1)!, (options?.body ?? new FormData()) as FormData);
	});
});

afterEach(() => {
	vi.restoreAllMocks();
});

/**
 * An operation without a branch of its own gets an empty answer with status 200. An upload lands
 * under its group and name, such as "wordbook/units.dic". The browser settings come without a
 * file, so they leave no trace in `stored`.
 */
async function answer(operation: string, form: FormData): Promise<Response> {
	const uri = String(form.get('uri'));
	if (operation === 'fetch-settings-config') {
		const files = (group: string) =>
			[...stored.keys()].filter((uri) => uri.startsWith(group)).map((uri) => ({ uri, stamp: '1' }));
		return Response.json({ wordbook: files('wordbook'), xcu: files('xcu') });
	}
	if (operation === 'kept-versions') return Response.json(Number(stored.get('kept') ?? 5_000_000));
	if (operation === 'kept-versions?most=2000000') {
		stored.set('kept', '2000000');
		return Response.json(2_000_000);
	}
	// What is not stored reads as an empty object, so a page can start from nothing.
	if (operation === 'fetch-settings-file') return new Response(stored.get(uri) ?? '{}');
	if (operation === 'delete-settings-config') stored.delete(uri);
	const file = form.get('file');
	if (file instanceof File) stored.set(`${form.get('group')}/${file.name}`, await file.text());
	return new Response();
}

async function save(): Promise<void> {
	const data = JSON.stringify({ MessageId: 'settings-save-all' });
	const { origin } = location;
	// The page ignores messages unless they come from its parent and its own origin.
	window.dispatchEvent(new MessageEvent('message', { source: window.parent, origin, data }));
	// All that it sends has been answered, on a busy machine too.
	let before: number;
	// Ends after 100 ms without a new request. A save that waits for an answer to a question sends
	// none, so this returns then as well.
	do {
		before = vi.mocked(window.fetch).mock.calls.length;
		await new Promise((resolve) => setTimeout(resolve, 100));
	} while (vi.mocked(window.fetch).mock.calls.length > before);
}

const find = <Type extends HTMLElement>(selector: string) => document.querySelector<Type>(selector)!;

// Ahead of the others, whose pages go on listening.
test('a page that could not load anything deletes nothing', async () => {
	isServerThere = false;
	await new SharedSettingsPage().init();
	expect(find('[role=alert]').textContent).toContain('Something went wrong');
	isServerThere = true;
	await save();
	// `init` failed, so the save is dropped before any section runs. A loaded page left over from
	// an earlier test would add its own message here.
	expect(told).toEqual([{ MessageId: 'settings-show' }]);
});

test('less room for earlier versions has some deleted, once somebody agrees', async () => {
	document.getElementById('initial-variables')!.dataset.desktopApp = 'true';
	await new SharedSettingsPage().init();
	expect(find('#version-history').textContent).toContain('5 MB in use for all documents.');
	const field = find<HTMLInputElement>('#versions-megabytesOfAll');
	field.value = '2';
	field.dispatchEvent(new Event('input'));
	await save();
	// 5,000,000 in use less the 2,000,000 now allowed leaves 3,000,000 to delete.
	expect(find('dialog').textContent).toContain('At least 3 MB of kept versions will be deleted.');
	// The first button is Cancel. After it, nothing may have been deleted or stored.
	find('dialog button').click();
	await expect.poll(() => find('dialog')).toBeNull();
	expect([...stored.keys()]).toEqual([]);
	await save();
	find('dialog .danger').click();
	await expect.poll(() => told.at(-1)).toMatchObject({ MessageId: 'settings-save-complete' });
	// A `Map` lists its keys in the order they were added, so this also shows that the versions
	// were deleted before the setting was written.
	expect([...stored.keys()]).toEqual(['kept', 'xcu/versions.json']);
});

test('words may look like anything, and a book that takes the place of another is deleted as that', async () => {
	stored.set('wordbook/units.dic', '2026\nkm/h\n');
	// Cut off in the middle, so it can't be parsed. The page has to open all the same, with the
	// box below checked.
	stored.set('xcu/documentsettings.json', '{"Grid-');
	await new SharedSettingsPage().init();
	expect(told).toEqual([{ MessageId: 'settings-show' }]);
	// The two words stand in elements of their own, and `textContent` joins them without a space.
	expect(find('.words').textContent).toBe('2026km/h');
	expect(find<HTMLInputElement>('#Print-Content-Images').checked).toBe(true);

	const chooser = find<HTMLInputElement>('#wordbook-input');
	const files = new DataTransfer();
	// Has the name of the stored book, so it replaces that one instead of standing beside it.
	files.items.add(new File(['mph\n'], 'units.dic'));
	chooser.files = files.files;
	chooser.dispatchEvent(new Event('change'));
	await expect.poll(() => find('.words').textContent).toBe('mph');
	find('#wordbook-kind-0-delete').click();
	await save();
	expect([...stored.keys()]).toEqual(['xcu/documentsettings.json']);
});

test('what was chosen before stays chosen, and an assistant of long ago is no new one', async () => {
	stored
		.set('xcu/checks.json', '{"en.complex":"false"}')
		.set('view', '{"aiProviderURL":"https://ai.example"}');
	document.getElementById('initial-variables')!.dataset.disableAiSettings = 'true';
	await new SharedSettingsPage().init();
	find('[id="en.filler"]').click();
	await save();
	// "en.complex" is not among the checks offered here, yet its stored choice has to survive the
	// save. The click turned "en.filler" off.
	expect(JSON.parse(stored.get('xcu/checks.json')!)).toEqual({ 'en.complex': 'false', 'en.filler': 'false' });
	// The stored view already names a provider, so saving does not count as setting one up.
	expect(told.at(-1)).toMatchObject({ MessageId: 'settings-save-complete', aiJustConfigured: false });
});

test('a word that is still in its field is saved too', async () => {
	stored.set('wordbook/mine.dic', 'one\n');
	await new SharedSettingsPage().init();
	const field = find<HTMLInputElement>('#wordbook details input[type=text]');
	field.value = 'two';
	// The word was never added by a button or key, so the save itself has to pick it up. It goes
	// ahead of the words already there.
	await save();
	expect(stored.get('wordbook/mine.dic')).toBe('two\none\n');
});

test('the models are those of the provider that was asked last', async () => {
	await new SharedSettingsPage().init();
	const answers: ((names: string) => void)[] = [];
	// From here on requests stay open until the test answers them, which lets it choose the order.
	vi.mocked(window.fetch).mockImplementation(
		() => new Promise((resolve) => answers.push((name) => resolve(Response.json({ models: [name] })))),
	);
	const type = (id: string, text: string) => {
		const field = find<HTMLInputElement>(`#${id}`);
		field.value = text;
		for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
	};
	type('aiProviderAPIKey', 'key');
	type('aiProviderURL', 'https://one.example');
	type('aiProviderURL', 'https://two.example');
	// The second provider answers first, and the first one after it. The late answer must not
	// replace the newer list.
	answers[1]('two');
	const model = () => find<HTMLInputElement>('#aiProviderModel').value;
	await expect.poll(model).toBe('two');
	answers[0]('one');
	// The late answer should change nothing, so there is no change to poll for. This gives it time
	// to do harm before the check.
	await new Promise((resolve) => setTimeout(resolve, 50));
	expect(document.getElementById('aiProviderModel-choices')!.textContent).toBe('two');
});
