/** All that a menubar is made of. Labels and settings are those of the moment in which it is made. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { changeCommands, readingCommands } from '../../../map/view/viewModeCommands';
import type { DocumentType } from '../../../protocol/session';
import { drawingMenus } from './drawingMenus';
import type { MenuEntry } from './MenuEntry';
import { insertMenus, phoneMenus } from './phoneMenus';
import { presentationMenus } from './presentationMenus';
import { spreadsheetMenus } from './spreadsheetMenus';
import { textMenus } from './textMenus';

type PhoneMenus = { [Type in DocumentType as `mobile${Type}`]: MenuEntry[] };

export interface MenuOptions extends Record<DocumentType, MenuEntry[]>, PhoneMenus {
	/** Before the document's type is known. */
	initial: MenuEntry[];
	mobileInsertMenu: Record<DocumentType, MenuEntry>;
	/** What a view keeps that doesn't edit: submenus, actions by their ids, and commands. */
	allowedReadonlyMenus: ReadonlySet<string>;
	allowedViewModeActions: ReadonlySet<string>;
	allowedViewModeCommands: ReadonlySet<string>;
	/** What a view keeps that doesn't edit, but may decide about changes. */
	allowedRedlineManagementMenus: ReadonlySet<string>;
	allowedRedlineManagementModeActions: ReadonlySet<string>;
	allowedRedlineManagementModeCommands: ReadonlySet<string>;
	/** Commands of no use outside a formula. */
	math: ReadonlySet<string>;
}

export function createMenuOptions(): MenuOptions {
	return {
		initial: ['PickList', 'EditMenu', 'ViewMenu', 'InsertMenu', 'ToolsMenu'].map((command) => ({
			name: _VYX(`.vyx:${command}`),
		})),
		text: textMenus(),
		spreadsheet: spreadsheetMenus(),
		presentation: presentationMenus(),
		drawing: drawingMenus(),

		mobiletext: phoneMenus('text'),
		mobilespreadsheet: phoneMenus('spreadsheet'),
		mobilepresentation: phoneMenus('presentation'),
		mobiledrawing: phoneMenus('drawing'),
		mobileInsertMenu: insertMenus(),

		allowedReadonlyMenus: new Set(readingMenus),
		allowedViewModeActions: new Set([...readingActions, ...fileActions(), ...showActions()]),
		allowedViewModeCommands: readingCommands,
		allowedRedlineManagementMenus: new Set(['changesmenu']),
		allowedRedlineManagementModeActions: new Set([
			'comparechanges',
			'acceptalltrackedchanges',
			'rejectalltrackedchanges',
		]),
		allowedRedlineManagementModeCommands: changeCommands,
		math: new Set(['.vyx:ChangeFont', '.vyx:ChangeFontSize', '.vyx:ChangeDistance', '.vyx:ChangeAlignment']),
	};
}

const readingMenus = [
	'file',
	'saveas',
	'exportas',
	'downloadas',
	'editmenu',
	'view',
	'insert',
	'tools',
	'slideshow',
	'help',
];

const readingActions = [
	// The document as a file. Whoever only reads may still comment.
	'savecomments',
	'saveas',
	'shareas',
	'rev-history',
	'last-mod',
	'print',
	'print-notespages',
	'print-active-sheet',
	'print-all-sheets',
	'settings-dialog',
	'closedocument',
	'insertcomment',
	// How it is looked at
	'find',
	'recsearch',
	'fullscreen',
	'zoomin',
	'zoomout',
	'zoomreset',
	'fitwidthzoom',
	'multipageview',
	'showstatusbar',
	'toggledarktheme',
	'invertbackground',
	'showannotations',
	'showresolved',
	'togglea11ystate',
	'aichat',
	// Help
	'online-help',
	'keyboard-shortcuts',
	'onboardingtour',
	'forum',
	'report-an-issue',
	'latestupdates',
	'feedback',
	'serveraudit',
	'about',
];

/** Copies in all formats that any document has. */
function fileActions(): string[] {
	const documents: DocumentType[] = ['text', 'spreadsheet', 'presentation', 'drawing'];
	return documents
		.flatMap((docType) => app.getExportFormats(docType))
		.flatMap(({ format, downloadId }) => [downloadId, `exportas-${format}`, `saveas-${format}`])
		.concat('exportpdf');
}

function showActions(): string[] {
	if (app.map.wopi.DisablePresentation) return [];
	return [
		'fullscreen-presentation',
		'presentation-currentslide',
		'present-in-window',
		'presentation-in-console',
	];
}
