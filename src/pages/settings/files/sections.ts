/** The kinds of files that come along to every document. */

import { _ } from '../../../core/translate';
import type { SettingsSection } from '../sections';
import { fileSection } from './fileSection';

const config = (
	id: string,
	fileAccept: string,
	[sectionTitle, sectionDesc, buttonText]: [title: string, description: string, button: string],
) => ({
	...{ id, fileAccept, sectionTitle, sectionDesc, buttonText },
	...{ listId: `${id}-list`, inputId: `${id}-input`, buttonId: `${id}-button` },
});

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
