/*
 * Tests the two functions that judge an uploaded file from its text, without building any page.
 * checkProviderFile must name the first thing wrong with a list, or give undefined. parseSettings
 * must take over known booleans and give undefined when it finds none.
 */
import { expect, it } from 'vitest';
import { parseSettings } from './documentSettings';
import { checkProviderFile } from './sections';

const logo = 'data:image/png;base64,AAAA';
const list = { kind: 'vexa-cloud-providers', providers: [{ kind: 'acme', label: 'Acme', logo }] };

// The long text has 524,289 characters of one byte each, one more than 512 × 1024.
it.each([
	['a list of services', JSON.stringify(list), undefined],
	['what is larger than accounts get', 'x'.repeat(524_289), 'The file is larger than 512 KB.'],
	['another kind of text', 'acme', 'The file is not a JSON file. Please choose a .json file.'],
	['nothing', '', 'The file is not a JSON file. Please choose a .json file.'],
	['another kind of list', '{"kind":"words"}', 'The file is not a cloud provider list.'],
])('says of %s what is wrong with it', async (_, text, failure) => {
	expect(await checkProviderFile(new File([text], 'providers.json'))).toBe(failure);
});

it('takes document settings from a file, but only those that it knows', () => {
	// Brochure is off by default, so true shows that the file was read. LeftPages is no boolean
	// and stays at its default, true.
	const file = { 'Print-Page': { Brochure: true, LeftPages: 'no', Other: true }, Other: {} };
	const read = parseSettings(JSON.stringify(file));
	expect(read).toMatchObject({ 'Print-Page': { Brochure: true, LeftPages: true } });
	expect(JSON.stringify(read)).not.toContain('Other');
	for (const text of ['', 'null', '{}', '<xml/>']) expect(parseSettings(text)).toBeUndefined();
});
