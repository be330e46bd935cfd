/** The kinds of files that come along to every document. */

import { _ } from '../../../core/translate';
import { maxRemoteLength, parseProviderFile } from '../../../protocol/cloudProviders';
import type { SettingsSection } from '../sections';
import { fileSection } from './fileSection';

/**
 * Derives the three element ids from `id`: 'theme' gives 'theme-list', 'theme-input' and
 * 'theme-button'. The texts come as a tuple, so their order matters: title, description, button.
 */
const config = (
	id: string,
	fileAccept: string,
	[sectionTitle, sectionDesc, buttonText]: [title: string, description: string, button: string],
) => ({
	...{ id, fileAccept, sectionTitle, sectionDesc, buttonText },
	...{ listId: `${id}-list`, inputId: `${id}-input`, buttonId: `${id}-button` },
});

/**
 * The first argument is the group under which files are looked up and uploaded; the id in config
 * names elements of the page. They are the same word here but serve apart.
 */
export const autotextSection = fileSection(
	'autotext',
	config('autotext', '.bau', [
		_('Autotext'),
		_(
			'Upload reusable text snippets (.bau). To insert the text in your document, type the shortcut for an AutoText entry and press F3.',
		),
		_('Upload Autotext'),
	]),
);

/**
 * Every call of fileSection keeps its own lists of added and removed files, so saving one section
 * leaves the others' pending files alone. These three give no check, so the ending of the name is
 * all that is tested in the browser.
 */
export const fileSections: SettingsSection[] = [
	fileSection(
		'theme',
		config('theme', '.theme', [
			_('Document themes'),
			_(
				'Upload custom document themes (.theme). These define color palettes available under Format > Theme.',
			),
			_('Upload Theme'),
		]),
	),
	fileSection(
		'securitypolicy',
		config('securitypolicy', '.xml', [
			_('Security policies'),
			_(
				'Upload SPIF security policies (.xml). These define the classifications and categories available when applying a security label to a document.',
			),
			_('Upload Security Policy'),
		]),
	),
	fileSection(
		'extension',
		config('extension', '.zip', [
			_('Extensions'),
			_(
				'Upload a packaged extension as a .zip; its contents (manifest.json, ...) are unpacked on the server.',
			),
			_('Upload Extension'),
		]),
	),
];

/** Only those who care for all users of a host: accounts get one such file from their server. */
export const cloudProvidersSection: SettingsSection = {
	...fileSection(
		'cloudproviders',
		config('cloudproviders', '.json', [
			_('Cloud providers'),
			_(
				'Upload a file (.json) with the labels and logos of more cloud providers. The desktop app adds these providers to the ones that it already offers.',
			),
			_('Upload Cloud Providers'),
		]),
		checkProviderFile,
	),
	// Both have to hold: an address for the settings that isn't empty, and a page opened for an
	// admin.
	isOffered: ({ variables }) => variables.wopiSettingBaseUrl !== '' && variables.iframeType === 'admin',
};

/**
 * Gives the message for the first test that fails, or undefined for a good file. The order
 * matters, as each test relies on the one before.
 */
export async function checkProviderFile(file: File): Promise<string | undefined> {
	// The size is known without reading, so a file that is too large never gets loaded into
	// memory.
	if (file.size > maxRemoteLength) return _('The file is larger than 512 KB.');
	const text = await file.text();
	try {
		// The result is dropped, because parseProviderFile takes the text itself. Parsing here
		// serves to tell text that isn't JSON from JSON that isn't a provider list, so '' and
		// {"kind":"words"} get different messages.
		JSON.parse(text);
	} catch {
		return _('The file is not a JSON file. Please choose a .json file.');
	}
	return parseProviderFile(text) ? undefined : _('The file is not a cloud provider list.');
}
