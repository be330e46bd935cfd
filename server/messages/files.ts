/** What goes into the document as a file and what leaves it so, and its storing. */

import { vyxCommandResult } from '../../src/protocol/commands';
import {
	childId,
	downloadAs,
	downloadReady,
	filePicker,
	filePickerResult,
	getChildId,
	insertFile,
	renameFile,
	save,
} from '../../src/protocol/files';
import { textForm } from '../../src/protocol/forms';
import { error } from '../../src/protocol/session';
import { versionHistory, versionRequest } from '../../src/protocol/versionHistory';
import { convert, type ExportOptions } from '../files/formats';
import { log } from '../log';
import { pageFor } from '../page';
import type { TextView } from '../text/TextView';
import { insertPicture } from '../text/writing/editing';
import type { View } from '../View';
import { on } from './handler';

const LONGEST_TITLE = 200;

export const files = [
	on(save, (view, { skipunmodified }) => {
		const success = (skipunmodified && !view.document.isModified) || view.document.save();
		view.client.send(vyxCommandResult.write({ commandName: '.vyx:Save', success }));
	}),

	on(renameFile, ({ document, history }, { filename }) => {
		history.checkRight();
		// Whatever it says, it is no path.
		const title = filename.replace(/[/\\\p{C}]/gu, '').trim();
		if (title) document.rename(title.slice(0, LONGEST_TITLE));
	}),

	on(downloadAs, (view, { filename, format, id, options }) => {
		void offer(view, filename, format, id, options && JSON.parse(options));
	}),

	on(versionRequest, ({ client, versionSettings, document: { name, versions } }, { copyOf }) => {
		const copy = { exportedUri: pageFor(`samples/${name}?version=${copyOf}`) };
		const list = {
			enabled: versions !== undefined && versionSettings.isKept,
			storeSize: 0,
			versions: versions?.describe() ?? [],
		};
		client.send(versionHistory.write(copyOf === undefined ? list : copy));
	}),

	on(textForm(getChildId), tellChildId),
];

/** Clients ask for it right before each upload. */
function tellChildId({ id, client }: View): void {
	client.send(childId.write({ id: String(id) }));
}

/** Texts take pictures in. */
export const textFiles = [
	on(textForm(getChildId), (view: TextView) => {
		view.keepFileTarget();
		tellChildId(view);
	}),
	on(insertFile, (view: TextView, { name }) => insertStaged(view, name)),
	// Without a name the user has chosen none.
	on(filePickerResult, (view: TextView, { name }) => name && insertStaged(view, name)),
];

/** Has the user choose a picture on their own machine. */
export function askForPicture({ client }: View, id = 'picture'): void {
	client.send(filePicker.write({ id, filters: ['*.png; *.jpg; *.jpeg; *.gif; *.webp; *.svg'] }));
}

/** The picture goes where its person was when they chose it. */
function insertStaged(view: TextView, name: string): void {
	const place = view.takeFileTarget();
	useStaged(view, name, '.vyx:InsertGraphic', (picture) => insertPicture(view, picture, place));
}

/** Does something with an uploaded file, and reports it as the command that it stands for; false when that fails. */
export function useStaged(
	view: View,
	name: string,
	commandName: string,
	run: (picture: string) => unknown,
): void {
	const picture = view.document.staged.get(name);
	if (!picture) log(`Nothing is staged as ${name}`);
	const success = picture !== undefined && run(picture) !== false;
	view.client.send(vyxCommandResult.write({ commandName, success }));
}

/** False when this server can't write the format, which the client hears too. */
export function exportAs(view: View, format: string): boolean {
	const { name, formats } = view.document;
	void offer(view, name.replace(/\.[^.]*$/, `.${format}`), format, 'export');
	return formats.has(format);
}

/** Makes the file, which then lies ready at the document's address. */
async function offer(
	view: View,
	filename: string,
	format: string,
	id: string,
	options?: ExportOptions,
): Promise<void> {
	const { downloads } = view.document;
	const file = await convert(view.document, filename, format, options).catch((failure) => log(failure.stack));
	if (file) view.client.send(downloadReady.write({ id, downloadid: downloads.put(file), filename }));
	else view.client.send(error.write({ cmd: downloadAs.prefix, kind: 'unsupported', detail: format }));
}
