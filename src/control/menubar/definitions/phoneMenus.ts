/**
 * The menus on phones, where each level takes the whole screen: one for the document, and one for what can be put into
 * it. What formats the text or the selected object stands in the toolbar and in the panel of properties.
 */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { DocumentType } from '../../../protocol/session';
import { action, actionFor, entries, type Item, type MenuEntry, submenu } from './MenuEntry';
import { downloadAsMenu, exportAsMenu, languageMenu, links, pictures } from './sharedMenus';
import { margins, paperSizes } from './spreadsheetMenus';

/**
 * Describes as data what phones offer in place of the menu bar. `phoneMenus` puts the items of the
 * document's type, from `documentItems`, between the file and edit submenus and the language,
 * display and help entries that all types share. `insertMenus` gives one submenu for each type
 * instead of a list. `createMenuOptions` calls both while a menubar is made, so labels looked up
 * inside these functions date from that moment, and those in `documentItems` from the loading of
 * the module.
 */
export function phoneMenus(docType: DocumentType): MenuEntry[] {
	// `entries` turns strings into new command entries but hands objects on as they are. The
	// objects in `documentItems` are therefore the same ones in each result, and a change to one
	// of them stays. The id `editmenu` also stands in `allowedReadonlyMenus`, so the two have to
	// be renamed together.
	return entries(
		action('recsearch', _('Search')),
		fileMenu(docType),
		submenu(
			'EditMenu',
			['Undo', 'Redo', 'Cut', 'Copy', 'Paste', 'SelectAll', action('repair', _('Repair'))],
			{ id: 'editmenu' },
		),
		...documentItems[docType],
		languageMenu(),
		'SpellOnline',
		action('toggledarktheme', _('Dark Mode')),
		action('invertbackground', _('Invert Background')),
		action('togglea11ystate', _('Screen Reading')),
		action('keyboard-shortcuts', _('Keyboard Shortcuts')),
		action('online-help', _('Help')),
		action('onboardingtour', _('Show Tour')),
		action('feedback', _('Send Feedback')),
		action('about', _('About')),
	);
}

/**
 * `submenu` spreads its last argument over the entry, which gives this one the id `file`. It has
 * no name, so its label comes from the command `PickList`. The document's type decides the labels
 * of the actions and the formats on offer.
 */
function fileMenu(docType: DocumentType): MenuEntry {
	// `actionFor('Save', 'save', docType)` gives an action with the id `save`, whose label and
	// `vyxid` both come from the command. `properties` has an id but no type, so choosing it sends
	// its command.
	return submenu(
		'PickList',
		[
			actionFor('Save', 'save', docType),
			actionFor('SaveAs', 'saveas', docType),
			action('shareas', _('Share...')),
			action('rev-history', _('See Revision History')),
			{ type: 'menu', id: 'exportas', name: _('Export as'), menu: exportAsMenu(docType) },
			{ type: 'menu', id: 'downloadas', name: _('Download as'), menu: downloadAsMenu(docType) },
			actionFor('Print', 'print', docType),
			{ id: 'properties', vyx: '.vyx:SetDocumentProperties' },
			action('closedocument', _('Close Document')),
		],
		{ id: 'file' },
	);
}

/** What is done with a document of that type as a whole, or with its parts. */
const documentItems: Record<DocumentType, Item[]> = {
	text: [
		submenu(
			'ChangesMenu',
			[
				'TrackChanges',
				'ShowTrackedChanges',
				action('acceptalltrackedchanges', _VYX('.vyx:AcceptAllTrackedChanges', 'text')),
				action('rejectalltrackedchanges', _VYX('.vyx:RejectAllTrackedChanges', 'text')),
				'PreviousTrackedChange',
				'NextTrackedChange',
			],
			{ id: 'changesmenu' },
		),
		'PageDialog',
		{ id: 'watermark', vyx: '.vyx:Watermark' },
		'WordCountDialog',
		'ControlCodes',
		actionFor('ShowResolvedAnnotations', 'showresolved', 'text'),
	],
	spreadsheet: [
		submenu('DataMenu', ['DataSort', 'DataFilterAutoFilter', 'TextToColumns', 'Validation', 'Calculate']),
		{
			type: 'menu',
			name: _('Sheet'),
			menu: entries(
				'InsertRowsBefore',
				'InsertRowsAfter',
				'InsertColumnsBefore',
				'InsertColumnsAfter',
				'DeleteRows',
				'DeleteColumns',
				'FreezePanes',
			),
		},
		{ type: 'menu', name: _('Paper Size'), menu: paperSizes() },
		{ type: 'menu', name: _('Margins'), menu: margins() },
	],
	presentation: [
		{
			type: 'menu',
			id: 'slideshow',
			name: _('Slide Show'),
			menu: entries(
				action('fullscreen-presentation', _('Full Screen Presentation')),
				action('presentation-currentslide', _('Present Current Slide')),
			),
		},
		{
			type: 'menu',
			name: _('Slide'),
			menu: entries(
				action('insertpage', _VYX('.vyx:InsertSlide', 'presentation')),
				action('duplicatepage', _VYX('.vyx:DuplicateSlide', 'presentation')),
				action('deletepage', _VYX('.vyx:DeleteSlide', 'presentation')),
				'SlideSetup',
			),
		},
	],
	drawing: [
		{
			type: 'menu',
			name: _('Page'),
			menu: entries(
				action('insertpage', _VYX('.vyx:InsertPage', 'drawing')),
				action('duplicatepage', _VYX('.vyx:DuplicatePage', 'drawing')),
				action('deletepage', _VYX('.vyx:DeletePage', 'drawing')),
				'PageSetup',
			),
		},
	],
};

export function insertMenus(): Record<DocumentType, MenuEntry> {
	// Puts the items of one type between the pictures and comment that come first and the links
	// and symbols that come last. For drawings that makes pictures, comment, table, chart, shapes,
	// text box, links, symbol.
	const menu = (docType: DocumentType, ...items: Item[]): MenuEntry => ({
		type: 'menu',
		id: 'insert',
		name: _VYX('.vyx:InsertMenu', docType),
		menu: entries(
			...pictures(docType),
			actionFor('InsertAnnotation', 'insertcomment', docType),
			...items,
			...links(),
			'InsertSymbol',
		),
	});
	// One object that stands in all four menus: hiding or disabling it in one would do so in the
	// others.
	const shapes = action('insertshape', _('Shapes'));
	const textBox = action('inserttextbox', _VYX('.vyx:Text'));
	// The return type wants a key for each document type, so a new type doesn't compile until it
	// has an insert menu here.
	return {
		text: menu(
			'text',
			'InsertTable',
			shapes,
			// The document's page styles fill the two.
			submenu('InsertPageHeader', []),
			submenu('InsertPageFooter', []),
			submenu('InsertFieldCtrl', [
				'InsertPageNumberField',
				'InsertPageCountField',
				'InsertDateField',
				'InsertTimeField',
			]),
			'InsertFootnote',
			'InsertEndnote',
			'InsertPagebreak',
		),
		spreadsheet: menu(
			'spreadsheet',
			'InsertObjectChart',
			'FunctionDialog',
			shapes,
			textBox,
			'InsertCurrentDate',
		),
		presentation: menu('presentation', 'InsertTable', 'InsertObjectChart', shapes, textBox),
		drawing: menu('drawing', 'InsertTable', 'InsertObjectChart', shapes, textBox),
	};
}
