/** What the engine calls its checks and their options, in English, as people read it here. */

import { _ } from '../../../core/translate';

const names: Record<string, string> = {
	// --- Packages
	English: _('English'),
	Hungarian: _('Hungarian'),
	'Portuguese (Brazil)': _('Portuguese (Brazil)'),
	Russian: _('Russian'),
	'Duden recommendation': _('Duden recommendation'),
	// --- What they look for
	'Archaic words': _('Archaic words'),
	'Checking level': _('Checking level'),
	'Colloquial and vulgar words': _('Colloquial and vulgar words'),
	'Complex sentences': _('Complex sentences'),
	'Correction profiles': _('Correction profiles'),
	Dictionaries: _('Dictionaries'),
	Explanations: _('Explanations'),
	'Filler words': _('Filler words'),
	'Foreign words with a German equivalent': _('Foreign words with a German equivalent'),
	'Gender-inclusive wording': _('Gender-inclusive wording'),
	'German spelling': _('German spelling'),
	'Offensive wording': _('Offensive wording'),
	'Press agencies': _('Press agencies'),
	'Regional words': _('Regional words'),
	'Single words': _('Single words'),
	Spelling: _('Spelling'),
	'Spelling and grammar': _('Spelling and grammar'),
	'Style checks (German only)': _('Style checks (German only)'),
	// --- How strictly, and in how many words
	Conservative: _('Conservative'),
	Progressive: _('Progressive'),
	Tolerant: _('Tolerant'),
	Short: _('Short'),
	Long: _('Long'),
	'Long, with an example': _('Long, with an example'),
	// --- What services need
	'Authentication key': _('Authentication key'),
	'Base URL': _('Base URL'),
	'Client ID': _('Client ID'),
	Secret: _('Secret'),
	'Server URL': _('Server URL'),
	Username: _('Username'),
};

/** Others stay as the engine says them. */
export const nameInLanguage = (name: string): string => (Object.hasOwn(names, name) ? names[name] : name);
