/**
 * Brings files into the document: what the user chooses or drops, what the host picks, what the engine asks
 * for. A file goes up to the document's own address (`upload.ts`), and the engine then hears the name under
 * which the server keeps it. Addresses aren't uploaded: the server fetches them.
 */

import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import { _ } from '../../core/translate';
import { contentControlEvent } from '../../protocol/fields';
import { filePickerResult, getChildId, insertFile, videoPoster } from '../../protocol/files';
import type { HostFile } from '../../protocol/windowMessages/hostMessages';
import { FilePicker } from './FilePicker';
import { checkFile, readForApp, UploadError, upload } from './upload';
import { addPoster } from './videoPosters';
import { measureVideo, type Size } from './videoSize';

export type InsertedFile = File | HostFile;

/** In the order in which files that wait are sent. */
const kinds = [
	'graphic',
	'multimedia',
	'url',
	'selectbackground',
	'videobackground',
	'videoposter',
	'comparedocuments',
	'filepicker',
] as const;

interface Insertion {
	kind: Exclude<(typeof kinds)[number], 'url'>;
	file: InsertedFile;
	/** The video that a "videoposter" belongs to, or the engine's request that a "filepicker" answers. */
	id?: string;
}

interface Address {
	kind: 'url';
	url: string;
	urltype: string;
}

export class FileInserter extends Handler {
	/** The server expects a file. It says so again before each upload. */
	private _expected = false;
	private _waiting: (Insertion | Address)[] = [];
	private _uploads = 0;
	/** The latest name of a file that went to a native app. */
	private _latestName = 0;
	private readonly _picker = new FilePicker(
		(id, file) => this._insert({ kind: 'filepicker', id, file }),
		(id) => this._answerRequest(id),
	);

	override addHooks(): void {
		const { _map: map, signal } = this;
		map.on('insertgraphic', ({ file }) => this._insert({ kind: 'graphic', file }), signal);
		map.on('insertmultimedia', ({ file }) => this._insert({ kind: mediaKind(file), file }), signal);
		map.on('selectbackground', ({ file }) => this._insert({ kind: 'selectbackground', file }), signal);
		map.on('videobackground', ({ file }) => this._insert({ kind: 'videobackground', file }), signal);
		map.on('videoposter', ({ file, id }) => this._insert({ kind: 'videoposter', file, id }), signal);
		map.on('comparedocuments', ({ file }) => this._insert({ kind: 'comparedocuments', file }), signal);
		map.on('inserturl', ({ url, urltype }) => this._insert({ kind: 'url', url, urltype }), signal);
		map.on('childid', () => this._onExpected(), signal);
		map.on('filepicker', (request) => this._picker.open(request), signal);
		map.on(
			'statusindicator',
			({ statusType }) => {
				// A lost connection has taken the question along.
				if (statusType === 'reconnected' && this._waiting.length) app.socket.sendMessage(getChildId);
			},
			signal,
		);
		// The end of anything else that kept the page busy ends the notice of a running upload too.
		map.on('hidebusy', () => this._uploads && queueMicrotask(() => this._showProgress()), signal);
		this._picker.listen(signal);
		for (const id of ['insertgraphic', 'insertmultimedia', 'selectbackground', 'videobackground'] as const) {
			listenToInput(id, (file) => map.fire(id, { file }), signal);
		}
		listenToInput('comparedocuments', (file) => map.fire('comparedocuments', { file }), signal);
	}

	private _insert(item: Insertion | Address): void {
		// What has an id goes with something that is there: a request of the engine, or a video.
		if (!('id' in item) && !this._map.isEditMode()) {
			this._map.uiManager.showViewModeAttention();
			return;
		}
		if (this._expected) {
			this._start(item);
			return;
		}
		this._waiting.push(item);
		this._tell(getChildId);
	}

	private _onExpected(): void {
		this._expected = true;
		const waiting = this._waiting.splice(0);
		waiting.sort((a, b) => kinds.indexOf(a.kind) - kinds.indexOf(b.kind));
		for (const item of waiting) this._start(item);
	}

	private _start(item: Insertion | Address): void {
		if (item.kind === 'url') this._insertAddress(item);
		else void this._upload(item);
	}

	private _insertAddress({ url, urltype }: Address): void {
		if (urltype === 'graphicurl' && isPictureWanted()) {
			this._tell(contentControlEvent.write({ type: 'pictureurl', name: url }));
			return;
		}
		// The server fetches it; the command's result ends the notice.
		if (urltype === 'multimediaurl') this._map.showBusy(_('Uploading...'), false);
		this._tell(insertFile.write({ name: url, type: urltype }));
	}

	private async _upload(item: Insertion): Promise<void> {
		const { kind, file } = item;
		const isQuiet = kind === 'videoposter';
		if (!isQuiet) this._uploads++;
		try {
			const size = kind === 'multimedia' ? await measureVideo(file) : undefined;
			checkFile(file);
			if (window.ThisIsAnApp) {
				await this._handToApp(item, size);
				return;
			}
			if (!isQuiet) this._showProgress();
			const uploading = upload(this._map, file);
			// Each upload is announced anew.
			this._expected = false;
			this._tellOfUpload(item, await uploading, size);
		} catch (error) {
			if (!isQuiet) this._onFailure(error);
			if (kind === 'filepicker') this._answerRequest(item.id);
		} finally {
			if (!isQuiet) {
				this._uploads--;
				this._map.hideBusy();
			}
		}
	}

	/** The app stages the file by itself, and knows what it is for. */
	private async _handToApp({ kind, file, id }: Insertion, size?: Size): Promise<void> {
		// Two files may go within a millisecond.
		this._latestName = Math.max(Date.now(), this._latestName + 1);
		try {
			if ('url' in file) throw new Error('there is only its address');
			const isAnswer = kind === 'filepicker';
			const name = isAnswer ? `${this._latestName}-${file.name}` : String(this._latestName);
			const data = await readForApp(file);
			const message = insertFile.write({ name, type: kind, data, ...size, id: isAnswer ? id : undefined });
			window.postMobileMessage?.(message);
		} catch (error) {
			window.postMobileError?.(`Error when reading file: ${error}`);
			if (kind === 'filepicker') this._answerRequest(id);
		}
	}

	private _tellOfUpload({ kind, file, id = '' }: Insertion, name: string, size?: Size): void {
		if (kind === 'graphic' && isPictureWanted()) {
			this._tell(contentControlEvent.write({ type: 'picture', name }));
		} else if (kind === 'filepicker') this._answerRequest(id, name);
		else if (kind === 'videoposter') this._tell(videoPoster.write({ name, id }));
		else {
			const isOnSlide = kind === 'multimedia' && this._map.isPresentationOrDrawing();
			if (isOnSlide && file instanceof File) void addPoster(this._map, file);
			this._tell(insertFile.write({ name, type: kind, ...size }));
		}
	}

	private _answerRequest(id: string | undefined, name?: string): void {
		if (id !== undefined) this._tell(filePickerResult.write({ id, name }));
	}

	/** An upload may end while nobody is at the page, or while the connection is down. */
	private _tell(message: string): void {
		app.socket.sendWhenHeard(message);
	}

	private _showProgress(): void {
		if (this._uploads) this._map.showBusy(_('Uploading...'), false);
	}

	private _onFailure(error: unknown): void {
		if (!(error instanceof UploadError)) app.console.error('An upload failed:', error);
		const msg = error instanceof UploadError ? error.message : _('Failed to read the selected file.');
		this._map.fire('error', { msg, critical: false });
	}
}

/** An animated picture goes in as a picture, and keeps moving. */
function mediaKind(file: InsertedFile): 'graphic' | 'multimedia' {
	return 'type' in file && file.type.startsWith('image/') ? 'graphic' : 'multimedia';
}

/** A content control of the document waits for its picture. */
function isPictureWanted(): boolean {
	const control = app.sectionContainer?.getSectionWithName(app.CSections.ContentControl.name);
	return Boolean((control?.sectionProperties as { picturePicker?: boolean } | undefined)?.picturePicker);
}

function listenToInput(id: string, take: (file: File) => void, signal: AbortSignal): void {
	const input = document.getElementById(id) as HTMLInputElement | null;
	const onChange = () => {
		const file = input!.files?.[0];
		// The same file can be chosen again.
		input!.value = '';
		if (file) take(file);
	};
	input?.addEventListener('change', onChange, { signal });
}
