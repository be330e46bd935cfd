/*
 * Checks which cloud services are on offer, how the field and the dialog for an account use them,
 * and what is kept of accounts in localStorage. A test stores a provider list, hands in provider
 * files of accounts or stubs a brand's list, then reads the result through the modules' functions
 * or the DOM. Stored text, window globals and the provider files in cloudKinds outlive a test, so
 * the hook before each test resets them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../../core/app';
import { addCloudDialog, isWebAddress } from './accountDialogs';
import { accountIcon, BackstageCloudKinds as kinds, replaceProviderFiles } from './cloudKinds';
import { kindDropdown } from './kindDropdown';
import { cached, cacheKey, refresh } from './providerList';
import { addAccount, changeAccount, getRegisteredCloudProviders, removeAccount } from './storedAccounts';

const LOGO = 'data:image/png;base64,AA==';
const OTHER_LOGO = 'data:image/png;base64,BB==';

const provider = (kind: string, more = {}) => ({ kind, label: kind.toUpperCase(), logo: LOGO, ...more });
const textOf = (providers: unknown[], more = {}) =>
	JSON.stringify({ kind: 'vexa-cloud-providers', providers, ...more });
const names = () => kinds.list().map(({ label }) => label);

beforeEach(() => {
	vi.restoreAllMocks();
	vi.unstubAllGlobals();
	vi.stubGlobal('packageHost', 'https://packages.example.org');
	localStorage.clear();
	document.body.replaceChildren();
	// cloudKinds keeps the files in a module variable, which would carry one test's services into
	// the next.
	replaceProviderFiles([], []);
});

test('a list that fails to come leaves the one that is there', async () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const answer = (text: string, status = 200) =>
		refresh(async () => new Response(text, { status }), localStorage);
	// Only the first provider is kept, since `other` is the client's own entry. The unknown field
	// and the bad logoDark are dropped, and the text 'true' is no boolean, so hasSyncClient
	// becomes false.
	const text = textOf([provider('a', { extra: 1, hasSyncClient: 'true', logoDark: 'x' }), provider('other')]);
	expect((await answer(text))?.providers).toEqual([provider('a', { hasSyncClient: false })]);
	// The same list again matches the stored text, so refresh gives undefined without a warning:
	// no news is not a failure.
	expect(await answer(text)).toBeUndefined();
	expect(warn).not.toHaveBeenCalled();

	const stored = localStorage.getItem(cacheKey);
	await answer('', 404);
	await answer('[');
	await answer(textOf([{}]));
	await refresh(() => Promise.reject(new TypeError()), localStorage);
	const address = 'https://packages.example.org/downloads/cloudproviders.json';
	expect(warn.mock.calls.flat()).toEqual(
		[
			`${address} answered with HTTP status 404`,
			'the file is not JSON',
			'the file holds no usable provider',
			`a network error stopped the download of ${address}`,
		].map((reason) => `Cloud provider list: ${reason}, so the stored list stays`),
	);
	expect(localStorage.getItem(cacheKey)).toBe(stored);
	localStorage.setItem(cacheKey, '{');
	expect(cached(localStorage)).toBeUndefined();
});

test('accounts add services and pictures, and a brand has only its own', async () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	localStorage.setItem(cacheKey, textOf([provider('a')]));
	const files = [
		{ account: 'gone', text: textOf([provider('x')]) },
		{ account: '2', text: textOf([provider('b', { label: 'Second' }), provider('a')]) },
		{ account: '1', text: textOf([provider('b')], { server: { logo: OTHER_LOGO } }) },
		{ account: '3', text: '{}' },
	];
	// The ids decide the order, not the reply: account 1 comes first, and its B wins over Second
	// of account 2. The a of account 2 equals the published one and is passed over in silence, the
	// file of `gone` belongs to no listed account and is not used, and account 4, which has no
	// file, causes no warning.
	replaceProviderFiles(files, ['1', '2', '3', '4']);
	expect(names()).toEqual(['A', 'B', 'Other']);
	expect(warn.mock.calls.flat()).toEqual([
		'Cloud provider file of account 3: the file is not a cloud provider list, so it is ignored',
		'Cloud provider file of account 2: the list already has the kind b, so that provider is ignored',
	]);
	expect(accountIcon('1', 'a', 'x').querySelector('img')!.src).toBe(OTHER_LOGO);
	expect([kinds.offeredKind('gone'), kinds.label('gone')]).toEqual(['other', 'Other']);

	// Without a label the kind serves as one. The brand's `other` and the 1 are skipped, and list
	// adds its own Other at the end.
	vi.stubGlobal('brandCloudProviders', [{ kind: 'own' }, { kind: 'other' }, 1]);
	expect([names(), kinds.defaultKind()]).toEqual([['own', 'Other'], 'own']);
	expect(kinds.icon('own', 'x').className).toBe(
		'x backstage-cloud-icon backstage-cloud-icon-own backstage-cloud-brand-icon',
	);
	// An empty array is still a brand's list, so nothing but Other is offered and refreshList
	// gives up before it fetches.
	vi.stubGlobal('brandCloudProviders', []);
	expect([names(), await kinds.refreshList()]).toEqual([['Other'], false]);
});

test('services that come while somebody chooses one do not take the choice away', async () => {
	localStorage.setItem(cacheKey, textOf([provider('a'), provider('b')]));
	let answer = (_text: Response) => {};
	vi.stubGlobal(
		'fetch',
		() =>
			new Promise<Response>((resolve) => {
				// Each dropdown sends its request while it is being built, so `answer` settles the
				// newest one, and the first must be saved before the next is made.
				answer = resolve;
			}),
	);
	const show = (kind: string | null) => {
		const dropdown = kindDropdown(kind, 'label');
		document.body.append(dropdown.element);
		return dropdown;
	};
	const edited = show('c');
	const answerFirst = answer;
	const added = show(null);
	expect([edited.getValue(), added.getValue()]).toEqual(['other', 'a']);
	const toggle = added.element.querySelector('button')!;
	toggle.click();
	// Focus alone is no choice, so the new list may move the value to c while the focus stays on
	// the rebuilt option b.
	added.element.querySelector<HTMLElement>('[data-value=b]')!.focus();
	const text = textOf([provider('c'), provider('b')]);
	answer(new Response(text));
	await expect.poll(() => added.getValue()).toBe('c');
	expect((document.activeElement as HTMLElement).dataset.value).toBe('b');
	// The first answer has the same text. With the list still stored, refresh would report no
	// change and the edited field would stay at other.
	localStorage.removeItem(cacheKey);
	// The service of the edited account is on offer again.
	answerFirst(new Response(text));
	await expect.poll(() => edited.getValue()).toBe('c');

	const onKey = vi.fn();
	document.body.addEventListener('keydown', onKey);
	const pressEscape = () =>
		document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
	// The open list keeps the first Escape to itself; the second finds it closed and goes on to
	// whatever lies around the field.
	pressEscape();
	expect([toggle.ariaExpanded, document.activeElement, onKey.mock.calls.length]).toEqual([
		'false',
		toggle,
		0,
	]);
	pressEscape();
	expect(onKey).toHaveBeenCalledOnce();
	document.body.removeEventListener('keydown', onKey);
});

test('an account needs the address of a web server, and a name', () => {
	vi.stubGlobal('brandCloudProviders', [{ kind: 'own' }]);
	const addresses = ['ftp://a.org', 'https://u:p@a.org', 'https://äpfel.de', 'https://', 'HTTP://a.org'];
	expect(addresses.map(isWebAddress)).toEqual([false, false, false, false, true]);

	const onSubmit = vi.fn();
	const dialog = addCloudDialog({ initialKind: null, isEdit: false, onSubmit, onCancel: vi.fn() });
	document.body.append(dialog);
	const [address, name] = dialog.querySelectorAll('input');
	const submit = (url: string, text: string) => {
		address.value = url;
		name.value = text;
		dialog.querySelector<HTMLElement>('.button-primary')!.click();
		return [document.activeElement, dialog.querySelector('[role=alert]')!.textContent];
	};
	expect(submit('', '')).toEqual([address, '']);
	const error = 'Enter a web address, such as https://cloud.example.org.';
	expect(submit('ftp://a.org', '')).toEqual([address, error]);
	// The address passes with its spaces, but a name of spaces alone counts as empty.
	expect(submit(' a.org:80 ', '  ')).toEqual([name, '']);
	expect(onSubmit).not.toHaveBeenCalled();
	submit('a.org:80', ' Work ');
	expect(onSubmit).toHaveBeenCalledExactlyOnceWith('own', 'Work', 'https://a.org:80');
});

test('a change of one account leaves all else that is stored', () => {
	const read = () => JSON.parse(localStorage.getItem('druv.cloudAccounts')!);
	const values = { name: 'A', url: 'https://a.org', kind: 'a' };
	// One account with a field that CloudAccount does not know, and two entries that isAccount
	// refuses. What a change does not concern must survive it.
	const stored = [{ id: '1', ...values, token: 't' }, { id: '2', kind: 'NOT VALID' }, null];
	localStorage.setItem('druv.cloudAccounts', JSON.stringify(stored));
	expect(getRegisteredCloudProviders()).toEqual([stored[0]]);
	expect(changeAccount('1', { ...values, name: 'B' })).toBe(true);
	expect(read()).toEqual([{ ...stored[0], name: 'B' }, ...stored.slice(1)]);
	expect([addAccount(values), removeAccount('1')]).toEqual([true, true]);
	expect(read()).toEqual([stored[1], null, { id: expect.any(String), ...values }]);

	const error = vi.spyOn(console, 'error').mockReturnValue();
	vi.spyOn(app.console, 'error').mockReturnValue();
	localStorage.setItem('druv.cloudAccounts', '[{');
	expect([getRegisteredCloudProviders(), addAccount(values)]).toEqual([[], false]);
	// The failed read must stop the write, or one new account would replace everything that is
	// stored.
	expect(localStorage.getItem('druv.cloudAccounts')).toBe('[{');
	expect(error).toHaveBeenCalledWith('Failed to read cloud providers:', expect.any(SyntaxError));
});
