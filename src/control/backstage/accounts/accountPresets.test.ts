/*
 * Follows an account's presets from the app's bridge, stubbed here, through readAccountPresets()
 * to the label of a service and the sections of the template gallery.
 */
import { expect, test, vi } from 'vitest';
import { accountTemplateSections } from '../templates/gallery';
import { accountTemplates, readAccountPresets } from './accountPresets';
import { label } from './cloudKinds';

test('templates of an account stand below its name', async () => {
	const template = { id: 't', name: 'Offer', type: 'pennar', path: '/presets/offer.ott' };
	const services = {
		kind: 'vexa-cloud-providers',
		providers: [{ kind: 'b', label: 'B', logo: 'data:image/png;base64,AA==' }],
	};
	// Mixes good entries with ones that must vanish: a template without fields, an account that
	// isn't registered and a bare number.
	const answers: Record<string, unknown> = {
		template: [{ account: '1', templates: [template, {}] }, { account: 'gone', templates: [template] }, 1],
		cloudproviders: [{ account: '1', text: JSON.stringify(services) }],
	};
	vi.stubGlobal('bridge', {
		readAccountPresets: (group: string, answer: (text: string) => void) =>
			answer(JSON.stringify(answers[group])),
	});
	// "$&" has a special meaning in replacement texts, so the heading shows whether the name is
	// inserted literally.
	const account = { id: '1', name: 'Work $&', url: 'https://a.org', kind: 'b' };
	// Has to be stored before the presets are read, as reading them asks for the registered
	// accounts.
	localStorage.setItem('druv.cloudAccounts', JSON.stringify([account]));
	expect(await readAccountPresets()).toBe(true);
	expect(label('b')).toBe('B');
	expect(accountTemplateSections(accountTemplates(), [account])).toEqual([
		{
			heading: 'From Work $&',
			templates: [
				{ ...template, id: 'account-template-1-t', basename: 'Offer', searchText: 'offer pennar work $&' },
			],
		},
	]);
});
