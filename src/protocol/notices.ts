/** What the server tells beside the document's content: its colours and links, its people, and itself. */

import { jsonForm, type MessageForm, payloadOf, textForm, type Whole } from './forms';

/** "#" and six digits on the page; here without the "#". */
export const applicationBackgroundColor = textForm('applicationbackgroundcolor:');
export const documentBackgroundColor = textForm('documentbackgroundcolor:');

export interface PaletteReport {
	/** Those that are installed on the server, "standard" among them. */
	Palettes?: { id: string; name: string; colors: unknown }[];
	/** The document's own, which come each on its own when they change. */
	ThemeColors?: unknown;
	DocumentColors?: unknown;
	ColorNames?: { hexCode: string; name: string }[];
	[name: string]: unknown;
}

/** ← The colours to choose from. */
export const colorPalettes = jsonForm<PaletteReport>('colorpalettes:');

export interface Context {
	/** The engine's component that has the focus. */
	appId: string;
	/** The context of the selection, then those of the structures around it. */
	contexts: string[];
}

/** ← The kind of content that the caret or the selection stands in. */
export const context: MessageForm<Context> = {
	prefix: 'context:',
	write: ({ appId, contexts }) => ['context:', appId, ...contexts].join(' '),
	read(line) {
		const [appId = '', ...contexts] = payloadOf(line, 'context:').split(' ');
		return { appId, contexts };
	},
};

export interface TooltipReport {
	type: string;
	text?: string;
	/** "x, y, width, height" in twips. */
	rectangle?: string;
	/** "Insert", "Delete" or another kind of tracked change, and where its text stands. */
	redlineType?: string;
	anchorRectangles?: string[];
	[name: string]: unknown;
}

/** ← What the engine has to say about the place under the pointer. */
export const tooltip = jsonForm<TooltipReport>('tooltip:');

// --- Comments and tracked changes

/** ← A view has changes recorded for everybody from now on. */
export const redlineRecordingForAllViews = jsonForm<{ viewId: Whole }>('redlinerecordingforallviews:');

// --- Choices, menus and bars

export const linkPicker = jsonForm<object>('linkpicker:');
export const versionBar = jsonForm<object>('versionbar:');

// --- Presentations

/** ← Per cent. */
export const changePageZoom = textForm('changepagezoom:');

// --- The session and the server

/** ← The view of this id is to close its page. */
export const removeSession = textForm('removesession');
/** ← Who has signed the document, and whether the signatures hold. */
export const signatureStatus = textForm('signaturestatus:');
/** ← "true" or "false"; any other text when the host hasn't said it. */
export const adminUser = textForm('adminuser:');
/** ← The server's findings about itself as JSON, or "disabled". */
export const serverAudit = textForm('serveraudit:');
