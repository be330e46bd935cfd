/** Files that the user chooses, and the open file's name. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { HostProperties } from '../../protocol/session';

/** Browsers know few vector formats by type, so their extensions are listed too. */
const graphicMimeFilter: readonly string[] = [
	'image/bmp',
	'image/gif',
	'image/jpeg',
	'image/png',
	'image/webp',
	'image/tiff',
	'image/svg+xml',
	'image/x-emf',
	'image/x-wmf',
	'application/pdf',
	'.svg',
	'.svgz',
	'.emf',
	'.emz',
	'.wmf',
	'.wmz',
	'.eps',
	'.dxf',
	'.pct',
	'.pcx',
	'.pcd',
	'.psd',
	'.tga',
	'.ras',
	'.svm',
	'.met',
	'.pbm',
	'.pgm',
	'.ppm',
	'.xbm',
	'.xpm',
];

const mediaMimeFilter: readonly string[] = [
	'video/mp2t',
	'video/mp4',
	'video/mpeg',
	'video/ogg',
	'video/quicktime',
	'video/webm',
	'video/x-matroska',
	'video/x-ms-wmv',
	'video/x-msvideo',
	'audio/aac',
	'audio/flac',
	'audio/mp4',
	'audio/mpeg',
	'audio/ogg',
	'audio/wav',
];

const documentMimeFilter: readonly string[] = [
	'application/vnd.oasis.opendocument.text',
	'application/vnd.openxmlformats-zidevodocument.wordprocessingml.document',
	'application/msword',
	'text/rtf',
];

const presentationMimeFilter: readonly string[] = [
	'application/vnd.oasis.opendocument.presentation',
	'application/vnd.oasis.opendocument.presentation-template',
	'application/vnd.oasis.opendocument.presentation-flat-xml',
	'application/vnd.openxmlformats-zidevodocument.presentationml.presentation',
	'application/vnd.openxmlformats-zidevodocument.presentationml.slideshow',
	'application/vnd.openxmlformats-zidevodocument.presentationml.template',
	'application/vnd.ms-powerpoint',
	'application/vnd.ms-powerpoint.presentation.macroEnabled.12',
];

/** The page's file inputs by id: what they offer, and the engine command that does the same in the desktop app. */
const filePickers = new Map<string, [command: string, filter: readonly string[]]>([
	['insertgraphic', ['.vyx:InsertGraphic', graphicMimeFilter]],
	['insertmultimedia', ['.vyx:InsertAVMedia', mediaMimeFilter]],
	['selectbackground', ['.vyx:SelectBackground', graphicMimeFilter]],
	['videobackground', ['.vyx:InsertVideoBackground', mediaMimeFilter]],
	['comparedocuments', ['.vyx:CompareDocuments', documentMimeFilter]],
]);

export const files = {
	graphicMimeFilter,
	mediaMimeFilter,
	documentMimeFilter,
	presentationMimeFilter,

	/** Has the user choose a file for one of the page's file inputs; the file inserter takes it from there. */
	openFilePicker(inputId: string): void {
		const [command, filter] = filePickers.get(inputId) ?? [];
		if (!app.map.isEditMode()) {
			app.map.uiManager.showViewModeAttention();
			return;
		}
		if (command && window.mode.isOVDesktop()) {
			app.map.sendVyxCommand(command);
			return;
		}
		const input = document.getElementById(inputId);
		if (!(input instanceof HTMLInputElement)) {
			app.console.error(`openFilePicker: no input element "${inputId}"`);
			return;
		}
		if (filter) input.accept = filter.join(',');
		input.click();
	},

	hostOffersFileChooser(wopi?: HostProperties): boolean {
		return Boolean(wopi?.EnableInsertRemoteFile || wopi?.EnableRemoteSlideImport);
	},

	/** "Example.odt" with "_new" gives "Example_new.odt". */
	generateNewFileName(oldFileName: string, suffix: string): string {
		const dot = oldFileName.lastIndexOf('.');
		return dot < 0 ? oldFileName + suffix : oldFileName.slice(0, dot) + suffix + oldFileName.slice(dot);
	},

	/** As the file's name has it, without the dot. */
	getFileExtension(map: DocumentView): string {
		return /\.([^.]*)$/.exec(map.wopi.BaseFileName ?? '')?.[1] ?? '';
	},

	isFileODF(map: DocumentView): boolean {
		return /^(od[tmspg]|fod[tspg])$/.test(files.getFileExtension(map));
	},

	/** Whatever the file is called. */
	isMasterDocument(): boolean {
		return app.file.masterDocument;
	},
};
