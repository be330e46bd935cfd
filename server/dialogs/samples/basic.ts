/** Texts, plain controls and buttons. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';

/**
 * Describes texts, input controls and buttons as plain data. Edits, radio buttons and push buttons
 * come both usable and with enabled: false, and one button has visible: false. The first label and
 * its field name each other by id, in labelFor and labelledBy, so those ids have to change
 * together; the other fields bring their label in aria. The radio buttons share a container with
 * the role of a group, and one of them is checked.
 */
export const basicSamples: WidgetJSON[] = [
	{ type: 'fixedtext', id: 'name-label', text: '~Name:', labelFor: 'name' },
	{ type: 'edit', id: 'name', text: 'Anna', labelledBy: 'name-label' },
	{ type: 'edit', id: 'password', password: true, placeholder: 'Password', aria: { label: 'Password' } },
	{ type: 'edit', id: 'name-off', text: 'disabled', enabled: false, aria: { label: 'Disabled' } },
	{ type: 'listbox', id: 'unit', entries: ['cm', 'inch'], selectedEntries: ['1'], aria: { label: 'Unit' } },
	{
		type: 'container',
		id: 'sides',
		allyRole: 'radiogroup',
		aria: { label: 'Side' },
		children: [
			{ type: 'radiobutton', id: 'left-side', text: 'Left', checked: true },
			{ type: 'radiobutton', id: 'right-side', text: 'Right' },
			{ type: 'radiobutton', id: 'no-side', text: 'None', enabled: false },
		],
	},
	{ type: 'linkbutton', id: 'more', text: 'More about this' },
	{ type: 'progressbar', id: 'half', value: 50, maxValue: 100 },
	{ type: 'progressbar', id: 'some', infinite: true },
	{ type: 'spinnerimg', id: 'busy' },
	{
		type: 'container',
		id: 'buttons',
		children: [
			{ type: 'pushbutton', id: 'press', text: '~Press' },
			{ type: 'pushbutton', id: 'press-off', text: 'Disabled', enabled: false },
			{ type: 'pushbutton', id: 'toggle', text: 'Toggle', isToggle: true, checked: true },
			{ type: 'pushbutton', id: 'hidden', text: 'Hidden', visible: false },
		],
	},
];
