/** Whatever is pressed or ticked. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';

/**
 * Describes controls that are pressed or ticked, as data with no handlers of its own. Bold occurs
 * three times, as a tool, a menu entry and a check box; the menu names it without the ".vyx:" that
 * the other two have. Menus nest through items, and an entry of type json holds a whole widget, as
 * for the custom line width. Commands can carry an argument after a question mark, so the text and
 * the number of such an entry have to be changed together. The button that has just a picture gets
 * its label from aria.
 */
export const buttonSamples: WidgetJSON[] = [
	{
		type: 'toolbox',
		id: 'marks',
		aria: { label: 'Letters', role: 'toolbar' },
		children: [
			{ type: 'toolitem', id: 'Bold', command: '.vyx:Bold', text: 'Bold', activeTooltip: 'Not bold' },
			{ type: 'toolitem', id: 'Italic', command: '.vyx:Italic', text: 'Italic' },
			{ type: 'separator', id: 'marks-separator', orientation: 'vertical' },
			{ type: 'toolitem', id: 'Cut', command: '.vyx:Cut', text: 'Cut', enabled: false },
		],
	},
	{
		type: 'container',
		id: 'tools',
		children: [
			{ type: 'bigtoolitem', id: 'WordCount', command: '.vyx:WordCountDialog', text: 'Word Count' },
			{
				type: 'customtoolitem',
				id: 'zoomin',
				icon: 'lc_searchdialog.svg',
				text: 'Zoom in',
				inlineLabel: true,
			},
			{
				type: 'menubutton',
				id: 'edit-menu',
				icon: 'lc_edit.svg',
				text: 'Edit',
				inlineLabel: true,
				menu: [
					{ text: 'Bold', vyx: 'Bold', img: 'lc_bold.svg', checked: false, shortcut: 'Ctrl+B' },
					{ type: 'separator' },
					{
						text: 'More',
						items: [
							{ text: 'Underline', vyx: 'Underline' },
							{ text: 'Strike out', vyx: 'Strikeout' },
						],
					},
					{ text: 'Never', enabled: false },
				],
			},
		],
	},
	{
		type: 'container',
		id: 'boxes',
		children: [
			{ type: 'checkbox', id: 'ticked', text: 'Ticked', checked: true },
			{ type: 'checkbox', id: 'off', text: 'Disabled', enabled: false },
			{ type: 'checkbox', id: 'bold-box', text: 'Bold', command: '.vyx:Bold' },
		],
	},
	{
		type: 'container',
		id: 'chips',
		children: [
			{ type: 'chip', id: 'formal', text: 'Formal', icon: '✨', pressed: true },
			{
				type: 'chip',
				id: 'own-tone',
				text: 'My own',
				actions: [{ id: 'edit-tone', image: 'lc_edit.svg', tooltip: 'Edit', aria: { label: 'Edit My own' } }],
			},
		],
	},
	{
		type: 'container',
		id: 'pictures',
		children: [
			{ type: 'pushbutton', id: 'icon-button', image: 'lc_delete.svg', aria: { label: 'Delete' } },
			{ type: 'pushbutton', id: 'icon-and-text', icon: 'lc_copy.svg', text: 'Copy' },
		],
	},
	{ type: 'borderstyle', id: 'borders' },
	{
		type: 'menubutton',
		id: 'line-width-menu',
		icon: 'lc_linewidth.svg',
		text: 'Line width',
		inlineLabel: true,
		menu: [
			{ text: '0.5 pt', vyx: 'LineWidth?LineWidth:long=18' },
			{ text: '1 pt', vyx: 'LineWidth?LineWidth:long=35' },
			{ type: 'json', content: { type: 'linewidthcustom', id: 'line-width', allyRole: 'option' } },
		],
	},
];
