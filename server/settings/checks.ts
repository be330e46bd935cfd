/** What the engine looks for in sentences, and who checks and translates for it. Here all of it is a sample. */

import type { UserSettings } from './UserSettings';

export type Checks = Record<string, string | undefined>;

export function checksOf(user: string, { files }: UserSettings): Checks {
	const file = files.list(user).xcu?.find(({ uri }) => decodeURIComponent(uri) === 'xcu/checks.json');
	try {
		return JSON.parse(files.read(user, file?.uri ?? '')?.toString() ?? '{}');
	} catch {
		return {};
	}
}

const options = [
	{ id: 'filler', label: 'Filler words' },
	{ id: 'complex', label: 'Complex sentences' },
];

export const sentencePackages = (checks: Checks) => [
	{
		id: 'en',
		name: 'English',
		options: options.map((option) => ({ ...option, on: checks[`en.${option.id}`] !== 'false' })),
	},
];

export const remoteCheckers = (checks: Checks) => [
	{ id: 'sample', name: 'Sample', isSetUp: checks['sample.enabled'] !== 'false' },
];

export const translators = ({ translation = 'sample' }: Checks) => ({
	active: translation,
	providers: [{ id: 'sample', name: 'Sample', fields: ['Base URL', 'Secret'] }],
});
