/** How the editor looks, for all documents and for each type of them. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { DocumentType } from '../../../protocol/session';
import { checkbox, createFieldset, createSelectField, note } from '../fields';
import type { SettingsSection } from '../sections';

/** By the names under which the editor keeps them, and whether they hold unless somebody says otherwise. */
type Toggle = [name: string, label: string, usual: boolean];

/**
 * Spread into the list of each document type below, so a toggle added here appears in all four.
 */
const common: Toggle[] = [
	['ShowSidebar', _('Show Sidebar'), true],
	['ShowStatusbar', _('Show status bar'), true],
];
const comments: Toggle = ['ShowAnnotations', _('Show Comments'), true];
/**
 * A function because the default differs: spreadsheets start without spell checking, the other
 * types with it.
 */
const spelling = (usual: boolean): Toggle => ['spellOnline', _('Automatic Spell Checking'), usual];

/**
 * The type is the first part of the key under which a toggle is kept, the name is the legend. The
 * toggles appear in the order given here.
 */
const types: [type: DocumentType, name: string, toggles: Toggle[]][] = [
	[
		'text',
		_('Text Document'),
		[
			['ShowRuler', _('Show Ruler'), false],
			...common,
			comments,
			['ShowFormattingMarks', _('Show Formatting Marks'), false],
			spelling(true),
		],
	],
	['spreadsheet', _('Spreadsheet'), [...common, spelling(false)]],
	[
		'presentation',
		_('Presentation'),
		[['ShowRuler', _('Show Ruler'), false], ...common, comments, spelling(true)],
	],
	['drawing', _('Drawing'), [['ShowRuler', _('Show Ruler'), false], ...common, comments, spelling(true)]],
];

export const interfaceSection: SettingsSection = {
	id: 'interface-settings',
	title: _('Interface Settings'),
	// Has no save of its own. Every control writes straight into the `browserSettings` of the
	// page, as strings, and reads its first state from there.
	make({ browserSettings, variables }) {
		const set = (name: string) => (isOn: boolean) => {
			browserSettings[name] = String(isOn);
		};
		// The default counts only for a name that has no value. Anything stored other than 'true'
		// is off, the empty string included.
		const isOn = (name: string, usual = false) => (browserSettings[name] ?? String(usual)) === 'true';
		const themes = [
			{ value: 'system', label: _('As per system') },
			{ value: 'false', label: _('Light') },
			{ value: 'true', label: _('Dark') },
		];
		const hasReader = variables.enableAccessibility === 'true';
		const reader = checkbox(
			'accessibilityState',
			_('In-document Screen Reader'),
			isOn('accessibilityState'),
			set('accessibilityState'),
		);
		// checkbox returns the element around the input, hence the search for it. The box still
		// shows the stored value when disabled, and the note in the fieldset says why it can't be
		// changed.
		reader.querySelector('input')!.disabled = !hasReader;
		return (
			<div>
				{note(_('Set default interface preferences.'))}
				{createSelectField(
					'darkThemecontainer',
					_('Dark Mode'),
					'darkTheme',
					themes,
					browserSettings.darkTheme || 'system',
					(value) => {
						// "As per system" is kept as an empty string. The `||` above turns that
						// back into 'system', where `??` would let '' through and select the first
						// option by chance.
						browserSettings.darkTheme = value === 'system' ? '' : value;
					},
				)}
				{checkbox('compactMode', _('Compact layout'), isOn('compactMode'), set('compactMode'))}
				{checkbox('smoothScroll', _('Smooth scrolling'), isOn('smoothScroll', true), set('smoothScroll'))}
				{createFieldset(
					_('Accessibility'),
					'accessibility',
					reader,
					...(hasReader ? [] : [note(_('(Warning: Server accessibility must be enabled to toggle)'))]),
				)}
				{types.map(([type, name, toggles]) =>
					createFieldset(
						name,
						type,
						...toggles.map(([toggle, label, usual]) => {
							// For example 'text.ShowRuler'. Without the type, the toggles that
							// several types share would overwrite each other. The key also serves
							// as the id of the checkbox, which has to be unique.
							const key = `${type}.${toggle}`;
							return checkbox(key, label, isOn(key, usual), set(key));
						}),
					),
				)}
			</div>
		);
	},
};
