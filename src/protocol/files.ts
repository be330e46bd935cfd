/** Files that come from the document or go into it: saving, downloads, insertions. */

import { sentAs } from './delivery';
import { flag, jsonForm, number, optional, text, textForm, tokenForm, word } from './forms';

/** → Stores the document. `extendeddata` goes on to its host. */
export const save = tokenForm('save', {
	/** A cell that is being edited stays so. */
	keepcelledit: flag,
	/** A document without changes isn't stored again. */
	skipunmodified: flag,
	extendeddata: optional(text),
});

/** → Gives the document another name, where its host allows it; ← the host's properties, with the name, to everybody. */
export const renameFile = tokenForm('renamefile', { filename: text });

/** → Asks for the document in another format. `id` comes back with the answer. */
export const downloadAs = tokenForm('downloadas', {
	filename: text,
	format: word,
	id: word,
	options: optional(text),
});

/** ← The file is ready at the document's address, "/download/" and this `downloadid`. */
export const downloadReady = tokenForm('downloadas:', {
	id: word,
	downloadid: word,
	filename: optional(text),
});

/** → Asks whether files may come; ← and the answer. Each upload begins with it. */
export const getChildId = sentAs('question', 'getchildid');
export const childId = tokenForm('getchildid:', { id: word });

/**
 * → Puts a staged file into the document, or one that the server fetches from an address. A native app gets the
 * file itself.
 */
export const insertFile = tokenForm('insertfile', {
	name: text,
	type: word,
	/** In base64. */
	data: optional(word),
	/** The size of a video on the page, in core pixels at the default zoom. */
	width: optional(number),
	height: optional(number),
	/** The request for a file that a native app answers with it. */
	id: optional(text),
});

/** → Files that were dropped on the window of a desktop app: their addresses follow, one a line. */
export const insertFileList = 'insertfilelist';

/** → The picture that stands for a video; `id` is the video's. */
export const videoPoster = tokenForm('videoposter', { name: text, id: word });

/** ← The engine wants a file from the user. */
export const filePicker = jsonForm<{ id: string; filters?: string[] }>('filepicker:');

/** → The file, or none. */
export const filePickerResult = tokenForm('filepickerresult', { id: text, name: optional(text) });

/** ← The file is ready for the native app to fetch. */
export const exportFile = tokenForm('exportfile:', { url: optional(word) });

/** ← The user follows a link to another document: its address, or its path from this document. */
export const openLinkedDocument = jsonForm<{ url?: string; id?: string; section?: string }>(
	'openlinkeddocument:',
);

/** ← The files that the document links to. */
export const linkedFiles = jsonForm<{ links?: { readable: boolean }[] }>('linkedfiles:');

/** → Reads the files of a text's chapters anew, or one of them; or only looks whether they are there. */
export const refreshLinkedFiles = tokenForm('linkedfile refresh', { id: optional(text) });
export const checkLinkedFiles = 'linkedfile check';

/** ← They are to be read anew. The app understands the rest of the line. */
export const linkedFilesRefresh = textForm('linkedfilesrefresh:');
