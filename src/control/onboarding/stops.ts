/** Where the tour leads. What isn't on the page, or is hidden now, is passed over. */

import { _ } from '../../core/translate';

/**
 * Plain data: the tour finds the element anew by its selector whenever it needs it, and the first
 * match counts.
 */
export interface Stop {
	/** Of the place on the page. */
	selector: string;
	/**
	 * Heading of the card, which also names the dialog to screen readers.
	 */
	title: string;
	text: string;
}

/**
 * The order here is the order of the tour. Entries may exclude each other by layout, as the two
 * about all commands do for different menus, and passed-over ones aren't counted: with five of the
 * nine on the page, the first says "1 of 5". The texts are translated once, when the module loads,
 * so the translations must be there before.
 */
export const stops: Stop[] = [
	{
		selector: '#notebookbar-tabs',
		title: _('Everything has its tab'),
		text: _('Commands stand in tabs by what they are for. More tabs come with what you select.'),
	},
	{
		selector: '#main-menu',
		title: _('All commands'),
		text: _('The menus have every command, with the keys that run it.'),
	},
	{
		selector: '#toolbar-hamburger',
		title: _('All commands'),
		text: _('The menu has every command, and the search in the document.'),
	},
	{
		selector: '#mobile-edit-button',
		title: _('Write'),
		text: _('Documents open for reading. Tap here to change the text.'),
	},
	{
		selector: '.phone-formats',
		title: _('Formats'),
		text: _('The usual formats are here. The last button above has all others.'),
	},
	{
		selector: '#viewMode',
		title: _('Read, write or suggest'),
		text: _('Switch here between viewing, editing and reviewing. A review marks each change.'),
	},
	{
		selector: '#sidebar-dock-wrapper',
		title: _('What is selected'),
		text: _('The sidebar shows the properties of the text or the object that you select.'),
	},
	{
		selector: '#navigator-floating-icon',
		title: _('Find your way'),
		text: _('The navigator lists the headings and searches the document.'),
	},
	{
		selector: '#toolbar-down .ui-statusbar',
		title: _('At a glance'),
		text: _('Below the document are the page, the number of words, the language and the zoom.'),
	},
];
