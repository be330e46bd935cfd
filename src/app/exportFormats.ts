/**
 * The formats in which the open document can be downloaded or exported, and which entries of the menus may
 * show for it: the host page may forbid them all. `initDocumentState` puts the functions on `app`.
 */

import { app } from '../core/app';
import { _ } from '../core/translate';
import type { DocumentType } from '../protocol/session';

export interface ExportEntry {
	/** The file extension. */
	format: string;
	label: string;
	/** The client action that downloads the document in this format. */
	downloadId: string;
	visible: boolean;
}

/** The menus offer these under "Export as" too, with ids such as "exportas-pdf". */
export const exportAsFormats: readonly string[] = ['pdf', 'epub', 'md'];

/** Here the engine writes the file itself. Native apps download every format alike. */
const exportActions = new Map([
	['pdf', 'exportdirectpdf'],
	['epub', 'exportepub'],
]);

export const exportFormats = {
	/** A new list, in the order of the menus. */
	getExportFormats(docType: DocumentType): ExportEntry[] {
		return formatsOf(docType).map(([format, label]) => ({
			format,
			label,
			downloadId: (!window.ThisIsAnApp && exportActions.get(format)) || `downloadas-${format}`,
			visible: true,
		}));
	},

	initExportFormats(docType: DocumentType): void {
		app.exportFormats = app.getExportFormats(docType);
		app.updateExportFormatsVisibility();
	},

	/** After the host's properties have changed. */
	updateExportFormatsVisibility(): void {
		for (const entry of app.exportFormats) entry.visible = !app.map.wopi.HideExportOption;
	},

	/** Whether the menus may show the entry with this id; one that exports nothing always shows. */
	isExportEntryVisible(id: string): boolean {
		if (id === 'downloadas' || id === 'exportas') return app.exportFormats.some(({ visible }) => visible);
		const format = formatOf(id);
		return (
			format === undefined || app.exportFormats.some((entry) => entry.format === format && entry.visible)
		);
	},
};

export type ExportFunctions = typeof exportFormats;

function formatOf(id: string): string | undefined {
	if (id === 'exportdirectpdf' || id === 'exportpdf') return 'pdf';
	if (id === 'exportepub') return 'epub';
	return /^(?:downloadas|exportas)-(.*)$/s.exec(id)?.[1];
}

function formatsOf(docType: DocumentType): [format: string, label: string][] {
	const pdf: [string, string] = ['pdf', _('PDF Document (.pdf)')];
	switch (docType) {
		case 'text':
			return [
				pdf,
				...(app.file.masterDocument ? [['odm', _('ODF master document (.odm)')] as [string, string]] : []),
				['odt', _('ODF text document (.odt)')],
				['doc', _('Word 2003 Document (.doc)')],
				['docx', _('Word Document (.docx)')],
				['rtf', _('Rich Text (.rtf)')],
				['epub', _('EPUB (.epub)')],
				['html', _('HTML file (.html)')],
				['md', _('Markdown (.md)')],
			];
		case 'spreadsheet':
			return [
				pdf,
				['ods', _('ODF spreadsheet (.ods)')],
				['xls', _('Excel 2003 Spreadsheet (.xls)')],
				['xlsx', _('Excel Spreadsheet (.xlsx)')],
				['csv', _('CSV file (.csv)')],
				['html', _('HTML file (.html)')],
			];
		case 'presentation':
			return [
				pdf,
				['odp', _('ODF presentation (.odp)')],
				['ppt', _('PowerPoint 2003 Presentation (.ppt)')],
				['pptx', _('PowerPoint Presentation (.pptx)')],
				['odg', _('ODF Drawing (.odg)')],
				['html', _('HTML Document (.html)')],
				...slidePictures().filter(([format]) => window.extraExportFormats.includes(`slidra_${format}`)),
			];
		case 'drawing':
			return [pdf, ['odg', _('ODF Drawing (.odg)')], ['png', _('Image (.png)')]];
		default:
			return [];
	}
}

/** Only some servers can write these. */
function slidePictures(): [format: string, label: string][] {
	return [
		['svg', _('Scalable Vector Graphics (.svg)')],
		['bmp', _('Current slide as Bitmap (.bmp)')],
		['gif', _('Current slide as Graphics Interchange Format (.gif)')],
		['png', _('Current slide as Portable Network Graphics (.png)')],
		['tiff', _('Current slide as Tag Image File Format (.tiff)')],
	];
}
