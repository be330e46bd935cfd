/** What the engine looks for in sentences, who else looks, and who translates. The engine says what it has. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { checkbox, createFieldset, createSelectField, note, secretField, textField } from '../fields';
import { readOwnFile, writeOwnFile } from '../files/ownFiles';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import type { SettingsSection } from '../sections';
import { nameInLanguage } from './engineNames';

/**
 * Texts in `name` and `label` pass through nameInLanguage before they are shown; `on` is the first
 * state of the checkbox.
 */
interface Package {
	id: string;
	name: string;
	options: { id: string; label: string; on: boolean }[];
}

interface Checker {
	id: string;
	name: string;
	isSetUp?: boolean;
}

/**
 * `active` is the id of a provider. Both members may be absent, and the readers below put '' and
 * an empty list in their place.
 */
interface Translators {
	active?: string;
	providers?: { id: string; name: string; fields: string[] }[];
}

const FILE = 'checks.json';

/** What people change here, by the ids of options and fields. */
const chosen: Record<string, string> = {};

/** What the editor has sent along, from the engine. */
function told<Content>({ variables }: SharedSettingsPage, name: string, otherwise: Content): Content {
	// A missing variable becomes '', which isn't JSON and ends in the catch. The text 'null' does
	// parse, so `??` covers that case. The shape of what was parsed isn't tested.
	try {
		return JSON.parse(variables[name] ?? '') ?? otherwise;
	} catch {
		return otherwise;
	}
}

/**
 * These parse the variable on every call. An empty list makes the section in question not be
 * offered.
 */
const packagesOf = (page: SharedSettingsPage) => told<Package[]>(page, 'sentenceChecking', []);
const checkersOf = (page: SharedSettingsPage) => told<Checker[]>(page, 'remoteCheckers', []);
const translatorsOf = (page: SharedSettingsPage) =>
	told<Translators>(page, 'translationProviders', {}).providers ?? [];

/**
 * Gives a handler for one id. Checkboxes pass booleans and fields pass strings; both are kept as
 * strings, so a box that is switched off becomes 'false'.
 */
const choose = (id: string) => (value: string | boolean) => {
	chosen[id] = String(value);
};

export const sentenceSection: SettingsSection = {
	id: 'sentence-checking',
	title: _('Lightproof Sentence Checker'),
	isOffered: (page) => packagesOf(page).length > 0,
	make: (page) => (
		<div>
			{note(_('Choose what the sentence checker looks for as you type.'))}
			{packagesOf(page).map(({ id, name, options }) =>
				createFieldset(
					nameInLanguage(name),
					id,
					...options.map((option) => {
						// The id of the package comes first, so options of the same name in two
						// packages stay apart.
						const key = `${id}.${option.id}`;
						return checkbox(key, nameInLanguage(option.label), option.on, choose(key));
					}),
				),
			)}
		</div>
	),
	// `chosen` is shared by the three sections here, and the other two have no save. This one
	// writes their choices as well, so it must stay even if the sentence options go.
	async save(page) {
		if (!Object.keys(chosen).length) return;
		// The stored file is read first and the new choices are laid over it. Without that, every
		// save would drop earlier choices that weren't touched this time.
		await writeOwnFile(page.server, FILE, { ...(await readOwnFile(page, FILE)), ...chosen });
		page.saved.documentSettings = true;
	},
};

/**
 * Choices go into `chosen` under the id of the checker with '.enabled' behind it, and
 * sentenceSection writes them.
 */
export const remoteCheckersSection: SettingsSection = {
	id: 'remote-checkers',
	title: _('Remote Sentence Checkers'),
	isOffered: (page) => checkersOf(page).length > 0,
	make: (page) => (
		<div>
			{note(_('Checkers that run on a server. The text of the document is sent there to be checked.'))}
			{checkersOf(page).map(({ id, name, isSetUp }) =>
				createFieldset(
					name,
					id,
					note(isSetUp ? _('Set up on this server.') : _('Enabled on this server, but not set up.')),
					checkbox(`${id}.enabled`, _('Enabled'), Boolean(isSetUp), choose(`${id}.enabled`)),
				),
			)}
		</div>
	),
};

export const translationSection: SettingsSection = {
	id: 'translation',
	title: _('Translation'),
	isOffered: (page) => translatorsOf(page).length > 0,
	make(page) {
		const providers = translatorsOf(page);
		const { active = '' } = told<Translators>(page, 'translationProviders', {});
		// The empty value stands for no particular provider. It is also what `active` falls back
		// to, so this option is selected when none was named.
		const options = [
			{ value: '', label: _('The first one that is set up') },
			...providers.map(({ id, name }) => ({ value: id, label: name })),
		];
		return (
			<div>
				{note(
					_(
						'Machine translation of the document text with the Translate command. The text is sent to the provider to be translated.',
					),
				)}
				{createSelectField(
					'translation-container',
					_('Provider'),
					'translation-provider',
					options,
					active,
					choose('translation'),
				)}
				{providers.map(({ id, name, fields }) =>
					createFieldset(
						name,
						id,
						...fields.map((field) => {
							const key = `${id}.${field}`;
							const label = nameInLanguage(field);
							// Decides by the name of the field, in upper or lower case: 'apiKey'
							// becomes a password field, 'region' a plain one. Both start empty, as
							// the list holds just the names of fields and no values. Nothing is
							// stored for a field unless somebody types in it.
							return /secret|key/i.test(field)
								? secretField(key, label, false, choose(key))
								: textField(key, label, '', choose(key));
						}),
					),
				)}
			</div>
		);
	},
};
