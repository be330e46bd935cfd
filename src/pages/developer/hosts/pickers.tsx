/** Has people choose one of the server's documents, when the editor asks its host for one. */

import { h } from '../../../dom/markup';
import { type DocumentEntry, FILES_PATH } from '../../../protocol/storage';
import type { HostNotices } from '../../../protocol/windowMessages/hostMessages';
import { post } from './messages';
import { fetchDocuments, pathInStorage, relativePath } from './testStorage';

/**
 * Extensions are in lower case here, because `matchesMimeTypeFilter` lowers a name's extension
 * before it looks for it. An entry in capitals would match no file.
 */
export const extensionsByMimeType: Record<string, readonly string[]> = {
	'application/vnd.oasis.opendocument.presentation': ['odp', 'fodp'],
	'application/vnd.oasis.opendocument.presentation-template': ['otp'],
	'application/vnd.openxmlformats-zidevodocument.presentationml.presentation': ['pptx'],
	'application/vnd.openxmlformats-zidevodocument.presentationml.slideshow': ['ppsx'],
	'application/vnd.openxmlformats-zidevodocument.presentationml.template': ['potx'],
	'application/vnd.ms-powerpoint': ['ppt', 'pps', 'pot'],
	'application/vnd.ms-powerpoint.presentation.macroEnabled.12': ['pptm'],
};

/**
 * A filter that is missing, empty or no array lets each name pass. With
 * ['application/vnd.ms-powerpoint'], "Talk.PPT" becomes "ppt" and passes, while "talk.odp" does
 * not. A type that the table lacks matches nothing.
 */
export function matchesMimeTypeFilter(name: string, filter: unknown): boolean {
	if (!Array.isArray(filter) || !filter.length) return true;
	const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
	// `hasOwn` keeps a type such as "constructor" from finding an inherited member, which has no
	// `includes` and would throw.
	return filter.some(
		(type) => Object.hasOwn(extensionsByMimeType, type) && extensionsByMimeType[type].includes(extension),
	);
}

/** `filters` are texts such as "*.odt;*.ott". */
export function filePattern(filters: unknown): RegExp {
	// Nothing, one text or an array of texts all end up as one flat list: "*.odt;*.ott" gives
	// "*.odt" and "*.ott".
	const pieces = [filters ?? []].flat().flatMap((filter) => String(filter).split(';'));
	// Only letters and digits get through, so nothing has to be escaped for the expression below.
	// A piece such as "*.*" is dropped, and when no piece is left, the default types apply.
	const extensions = pieces.flatMap((piece) => /^\*\.([a-z\d]+)$/i.exec(piece.trim())?.[1] ?? []);
	const accepted = extensions.length ? extensions : ['odt', 'fodt', 'ott', 'docx', 'doc', 'rtf'];
	// Without the `g` flag the expression keeps no position between calls, so one instance can
	// test a whole list of names.
	return new RegExp(`\\.(${accepted.join('|')})$`, 'i');
}

/**
 * Set only while a picker is open. It does what the Cancel button of that picker does.
 */
let cancelOpenPicker: (() => void) | undefined;

/** Takes the place of one that is still open. Gives the area for the choices. */
export function openPicker(title: string, onCancel?: () => void): HTMLElement {
	// The earlier picker's `onCancel` runs too, so whoever waits for its answer gets one. Its
	// element also has to go before another with the same ids is added.
	cancelOpenPicker?.();
	const cancel = () => {
		closeImportPicker();
		onCancel?.();
	};
	const list = (<div id="import-list">Loading...</div>) as HTMLElement;
	const cancelButton = (
		<button type="button" class="cancel" onClick={cancel}>
			Cancel
		</button>
	) as HTMLElement;
	const overlay = (
		<dialog id="import-overlay" aria-labelledby="import-title">
			<div id="import-dialog">
				<h2 id="import-title">{title}</h2>
				{list}
				{cancelButton}
			</div>
		</dialog>
	) as HTMLDialogElement;
	// Left to itself, the dialog would merely close on Escape: its element would stay in the page,
	// and `onCancel` would not run.
	overlay.addEventListener('keydown', (event) => {
		if (event.key !== 'Escape') return;
		event.preventDefault();
		cancel();
	});
	document.body.append(overlay);
	// `showModal` throws for a dialog that is not in the document, so it comes after `append`.
	overlay.showModal();
	cancelButton.focus();
	cancelOpenPicker = cancel;
	return list;
}

/**
 * Does not call `onCancel`, so a pick can close the picker without also reporting a cancellation.
 * Does nothing to the page when no picker is open.
 */
export function closeImportPicker(): void {
	cancelOpenPicker = undefined;
	document.getElementById('import-overlay')?.remove();
}

interface Choice {
	isOffered: (entry: DocumentEntry) => boolean;
	/** What the list reads when there is nothing to choose. */
	noneText: string;
	/**
	 * Has to close the picker itself, as `offer` leaves it open.
	 */
	onPick: (entry: DocumentEntry) => void;
}

/**
 * Fills the area that `openPicker` gave, uploaded documents ahead of samples. A failed request is
 * told in that area instead of rejecting.
 */
async function offer(list: HTMLElement, { isOffered, noneText, onPick }: Choice): Promise<void> {
	try {
		const { uploaded, samples } = await fetchDocuments();
		const choices = [...uploaded, ...samples].filter(isOffered).map((entry) => (
			<button type="button" title={entry.path} onClick={() => onPick(entry)}>
				{entry.name}
			</button>
		));
		list.replaceChildren(...(choices.length ? choices : [noneText]));
	} catch (error) {
		list.textContent = `Could not list the documents: ${(error as Error).message}`;
	}
}

type LinkRequest = Partial<HostNotices['UI_GetPermanentLink']>;

/** For slides from one more presentation. */
export function openImportPicker(request: LinkRequest): Promise<void> {
	const opened = pathInStorage(request.WOPISrc ?? '');
	return offer(openPicker('Add presentation - pick a document of this server'), {
		isOffered: ({ path, name }) => path !== opened && matchesMimeTypeFilter(name, request.MimeTypeFilter),
		noneText: 'No presentation to add. Upload one on documents.html first.',
		// The picker stays open until the request has been answered or has failed.
		// `addPermanentLink` closes it then.
		onPick: (entry) => addPermanentLink(request, entry),
	});
}

/** The server that has the editor's document open hears of the presentation. */
export async function addPermanentLink(request: LinkRequest, entry: DocumentEntry): Promise<void> {
	const { Nonce, Endpoint, WOPISrc = '', PersistentLink } = request;
	const link = {
		WOPISrc: localWopiSrc(WOPISrc, entry.path),
		AccessToken: document.querySelector<HTMLInputElement>('[name="access_token"]')!.value,
		BaseFileName: entry.name,
		LastModifiedTime: entry.lastModifiedTime,
		PersistentLink: PersistentLink || entry.name,
	};
	// Stays empty on success. A 403 with the text "No room" makes it " (403: No room)", one
	// without text " (403)", and a request that got no answer gives a colon and the error's
	// message.
	let failure = '';
	try {
		const answer = await fetch(Endpoint!, {
			method: 'POST',
			headers: { 'Content-Type': 'application/json' },
			body: JSON.stringify({ Nonce, Links: [link] }),
		});
		const text = answer.ok ? '' : await answer.text();
		if (!answer.ok) failure = ` (${answer.status}${text && `: ${text}`})`;
	} catch (error) {
		failure = `: ${(error as Error).message}`;
	}
	closeImportPicker();
	if (failure) alert(`debug.html: could not add ${entry.name}${failure}`);
}

/** Beside the document that is open. */
export function localWopiSrc(opened: string, path: string): string {
	// Keeps the opened address up to and including `FILES_PATH`, and with it the host and any
	// prefix. An address without that part falls back to this page's origin.
	const end = opened.indexOf(FILES_PATH);
	const folder = end < 0 ? location.origin + FILES_PATH : opened.slice(0, end + FILES_PATH.length);
	// The path goes in as one segment, without its first slash: "/a/b.odp" becomes "a%2Fb.odp".
	return folder + encodeURIComponent(path.slice(1));
}

/** For a document that is to be part of the one at `opened`. */
export function openSubdocumentPicker(
	{ Title, Filters }: { Title?: string; Filters?: unknown },
	opened: string,
): Promise<void> {
	// Cancelling answers with empty `Values`, a pick with a `RelativePath`.
	const answer = (Values: { RelativePath?: string }) => post({ MessageId: 'Action_PickLinkedFile', Values });
	const pattern = filePattern(Filters);
	const title = `${Title || 'Insert file'} - pick a document of this server`;
	return offer(
		openPicker(title, () => answer({})),
		{
			isOffered: ({ path, name }) => path !== opened && pattern.test(name),
			noneText: 'No document of these types to insert. Upload one on documents.html first.',
			onPick({ path }) {
				// Closing first also forgets the cancel function, else the next picker would send
				// an empty answer for this one. From "/a/b.odt", a pick of "/c/d.odt" is answered
				// as "../c/d.odt".
				closeImportPicker();
				answer({ RelativePath: relativePath(opened, path) });
			},
		},
	);
}
