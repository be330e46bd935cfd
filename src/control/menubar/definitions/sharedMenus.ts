/** The menus that all types of documents have, with small differences, and the submenus that they share. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { exportAsFormats } from '../../../app/exportFormats';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DocumentType } from '../../../protocol/session';
import { MenuDefinitions } from '../../menus/MenuDefinitions';
import {
	action,
	actionFor,
	type Item,
	type MenuEntry,
	menuDefinitionEntries,
	submenu,
	topMenu,
} from './MenuEntry';

/** In these a document can be saved under another name and still be worked on. */
const savedFormats: Record<DocumentType, readonly string[]> = {
	text: ['odm', 'odt', 'doc', 'docx', 'rtf'],
	spreadsheet: ['ods', 'xls', 'xlsx'],
	presentation: ['odp', 'ppt', 'pptx'],
	drawing: ['odg'],
};

interface FirstMenus {
	printing?: Item[];
	editing?: Item[];
	view: Item[];
	insert: Item[];
}

/** Documents of every type begin with these. Some have more ways to print and to edit. */
export function firstMenus(docType: DocumentType, items: FirstMenus): MenuEntry[] {
	const label = (command: string) => _VYX(`.vyx:${command}`, docType);
	return [
		fileMenu(docType, items.printing),
		topMenu('editmenu', label('EditMenu'), 'ME', [...editing, ...(items.editing ?? [])]),
		topMenu('view', label('ViewMenu'), 'MV', items.view),
		topMenu('insert', label('InsertMenu'), 'MN', items.insert),
	];
}

function fileMenu(docType: DocumentType, morePrinting: Item[] = []): MenuEntry {
	return topMenu('file', _VYX('.vyx:PickList', docType), 'MF', [
		actionFor('Save', 'save', docType),
		saveAs(docType),
		{ type: 'menu', id: 'exportas', name: _('Export as'), menu: exportAsMenu(docType) },
		...(docType === 'text' ? [action('createmasterdocument', _('Create Master Document...'))] : []),
		action('renamedocument', _('Rename Document')),
		action('shareas', _('Share...')),
		action('rev-history', _('See Revision History')),
		// Says when the document was saved.
		action('last-mod', ''),
		{
			type: 'menu',
			id: 'downloadas',
			name: window.ThisIsAnApp ? _('Export as') : _('Download as'),
			menu: downloadAsMenu(docType),
		},
		{ id: 'properties', vyx: '.vyx:SetDocumentProperties' },
		...(docType === 'drawing' ? [] : [{ id: 'securitylabel', vyx: '.vyx:SecurityLabel' }]),
		{ id: 'signature', vyx: '.vyx:Signature' },
		action('settings-dialog', _('Options'), { mobileapp: false }),
		'-',
		actionFor('Print', 'print', docType),
		...morePrinting,
		action('closedocument', _('Close Document')),
	]);
}

function saveAs(docType: DocumentType): MenuEntry {
	const name = _VYX('.vyx:SaveAs', docType);
	if (window.prefs.get('saveAsMode') !== 'group') return action('saveas', name);
	const labels = new Map(app.getExportFormats(docType).map(({ format, label }) => [format, label]));
	// Only master documents can be had as such; the menu leaves the entry out elsewhere.
	labels.set('odm', _('ODF master document (.odm)'));
	const formats = savedFormats[docType].map((format) => action(`saveas-${format}`, labels.get(format)!));
	return { type: 'menu', id: 'saveas', name, menu: formats };
}

/** A copy for readers, in the host's storage. */
export function exportAsMenu(docType: DocumentType): MenuEntry[] {
	return app
		.getExportFormats(docType)
		.filter(({ format }) => exportAsFormats.includes(format))
		.map(({ format, label }) => action(`exportas-${format}`, label));
}

/** A copy for the user. */
export function downloadAsMenu(docType: DocumentType): MenuEntry[] {
	return app.getExportFormats(docType).flatMap(({ format, label, downloadId }) => {
		const entry = action(downloadId, label);
		// The second one asks how the file shall be.
		return format === 'pdf' ? [entry, action('exportpdf', _('PDF Document (.pdf) as...'))] : [entry];
	});
}

/** What every Edit menu begins with. */
const editing: readonly Item[] = [
	'Undo',
	'Redo',
	action('repair', _('Repair')),
	'-',
	'Cut',
	'Copy',
	'Paste',
	'PasteSpecial',
	'SelectAll',
	'-',
	{ id: 'searchreplace', vyx: '.vyx:SearchDialog' },
	action('find', _('Find'), { shortcut: 'home-search' }),
];

/** How large the document is shown. Tablets zoom by fingers and have no use for a full screen. */
export function zooming(docType: DocumentType): Item[] {
	if (window.mode.isTablet()) return [action('zoomreset', _('Reset Zoom'))];
	return [
		actionFor('FullScreen', 'fullscreen', docType),
		'-',
		actionFor('ZoomPlus', 'zoomin', docType),
		actionFor('ZoomMinus', 'zoomout', docType),
		action('fitwidthzoom', _('Fit to Screen')),
	];
}

export const darkness: readonly Item[] = [
	action('toggledarktheme', _('Dark Mode')),
	action('invertbackground', _('Invert Background')),
];

/** Pictures, also from the host. */
export function pictures(docType: DocumentType): Item[] {
	return [
		action('insertgraphic', _('Local Image...')),
		actionFor('InsertGraphic', 'insertgraphicremote', docType),
	];
}

export function links(): Item[] {
	return [
		actionFor('HyperlinkDialog', 'inserthyperlink'),
		action('remotelink', _('Smart Picker')),
		action('remoteaicontent', _('AI Assistant')),
	];
}

/** A menu of the ribbon, for a place in these. */
export function ribbonMenu(name: string, idPrefix = ''): MenuEntry[] {
	return menuDefinitionEntries(MenuDefinitions.get(name) ?? [], idPrefix);
}

export const characterFormats = submenu('FormatTextMenu', ribbonMenu('FormatMenu'));
export const formattingMarks = submenu('FormattingMarkMenu', ribbonMenu('FormattingMarkMenu'));

export const alignments = [
	'CommonAlignLeft',
	'CommonAlignHorizontalCenter',
	'CommonAlignRight',
	'CommonAlignJustified',
	'-',
	'CommonAlignTop',
	'CommonAlignVerticalCenter',
	'CommonAlignBottom',
];

/** The languages that the engine knows go into the three, ahead of "None". */
export function languageMenu(): MenuEntry {
	const none = (id: string, scope: string): MenuEntry => ({
		id,
		name: _('None (Do not check spelling)'),
		vyx: `.vyx:LanguageStatus?Language:string=${scope}_LANGUAGE_NONE`,
	});
	return submenu(
		'LanguageMenu',
		[
			submenu('SetLanguageSelectionMenu', [none('noneselection', 'Current')]),
			submenu('SetLanguageParagraphMenu', [none('noneparagraph', 'Paragraph')]),
			submenu('SetLanguageAllTextMenu', [none('nonelanguage', 'Default')]),
		],
		{ name: _VYX('.vyx:LanguageMenu') },
	);
}

/** Among the tools of each type. Readers have them, too. */
export function toolsForAll(): Item[] {
	return [
		...(window.enableAccessibility ? [action('togglea11ystate', _('Screen Reading'))] : []),
		action('aichat', _('AI Assistant')),
	];
}

/** Form controls as objects to be changed, not to be filled in. */
export const formDesign: readonly Item[] = ['-', action('switchcontroldesignmode', _('Design Mode'))];

/** What follows the tools everywhere: the extensions fill their menu when there are any. */
export function lastMenus(): MenuEntry[] {
	return [
		{
			type: 'menu',
			id: 'extensions-menu',
			name: _('Extensions'),
			accessibility: { combination: 'MX' },
			menu: [],
		},
		helpMenu(),
	];
}

function helpMenu(): MenuEntry {
	return topMenu('help', _('Help'), 'MH', [
		actionFor('OnlineHelp', 'online-help'),
		actionFor('KeyboardShortcuts', 'keyboard-shortcuts'),
		action('onboardingtour', _('Show Tour')),
		'-',
		actionFor('ForumHelp', 'forum'),
		actionFor('ReportIssue', 'report-an-issue'),
		actionFor('LatestUpdates', 'latestupdates'),
		action('feedback', _('Send Feedback')),
		'-',
		action('serveraudit', _('Server Audit')),
		action('about', _('About')),
	]);
}
