/** One file on its way to the server, which answers with the name under which it keeps it. */

import { errorMessages } from '../../app/errorMessages';
import { _ } from '../../core/translate';
import { INSERT_PATH } from '../../protocol/address';
import type { DocumentView } from '../DocumentView';
import { forHost } from './downloads';
import type { InsertedFile } from './FileInserter';

/** Its message is for the user. */
export class UploadError extends Error {}

/** Throws for a file that can't be sent. */
export function checkFile(file: InsertedFile): void {
	if ('url' in file || (file.name && file.size)) return;
	const inApp = window.mode.isOVDesktop();
	const text = file.size
		? inApp
			? _('The file of type: {0} cannot be inserted since the file has no name')
			: _('The file of type: {0} cannot be uploaded to server since the file has no name')
		: inApp
			? _('The file of type: {0} cannot be inserted since the file is empty')
			: _('The file of type: {0} cannot be uploaded to server since the file is empty');
	throw new UploadError(text.replace('{0}', () => file.type));
}

export async function upload(map: DocumentView, file: InsertedFile): Promise<string> {
	const { docParams, urlPrefix, doc } = map.options;
	const form = new FormData();
	if (docParams.access_token) form.append('access_token', docParams.access_token);
	else if (docParams.access_header) form.append('access_header', docParams.access_header);
	if ('url' in file) {
		form.append('url', file.url);
		form.append('filename', file.filename);
	} else {
		// Read whole first: its source may vanish on the way.
		form.append('file', new File([await file.arrayBuffer()], file.name, { type: file.type }));
	}
	const address = forHost(window.makeHttpUrlWopiSrc(`/${urlPrefix}/`, doc, INSERT_PATH), 'insertfile');
	const answer = await fetch(address, { method: 'POST', body: form }).catch(() => undefined);
	if (answer?.status === 200) return answer.text();
	throw new UploadError(messageFor(answer?.status ?? 0));
}

/** The file's content in base64, for a native app: its bridge carries text alone. */
export function readForApp(file: Blob): Promise<string> {
	return new Promise((resolve, reject) => {
		const reader = new FileReader();
		reader.onprogress = ({ loaded, total }) =>
			window.postMobileDebug?.(`FileReader progress: ${Math.round((loaded / total) * 100)}%`);
		reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
		reader.onerror = () => reject(reader.error);
		reader.readAsDataURL(file);
	});
}

function messageFor(status: number): string {
	if (status === 404) return errorMessages.uploadfile.notfound;
	if (status === 413) return errorMessages.uploadfile.toolarge;
	if (status === 415) return errorMessages.uploadfile.unsupported;
	return _('Uploading file to server failed with status: {0}').replace('{0}', String(status));
}
