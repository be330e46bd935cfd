/**
 * The clipboard: copies what is selected in the document, and pastes into it. The content of a selection
 * is the server's, and the browser lets a page write to the clipboard only while the user copies. So the
 * clipboard gets a promise of the content; where the browser offers that to no page or not to this one
 * (plain http, a frame without the right), the content is fetched as soon as text is selected.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { Browser } from '../../dom/Browser';
import { getTextSelection, pasteHeader } from '../../protocol/input';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

interface Content {
	html: string;
	text: string;
}

interface ContentRequest {
	resolve(content: Content): void;
	reject(reason: Error): void;
}

const HTML = 'text/html';
const TEXT = 'text/plain;charset=utf-8';

/** A selection that grows with each key or pointer move is fetched once it rests, in milliseconds. */
const FETCH_DELAY = 100;

/** Content that has not come by then won't come, in milliseconds. */
const LONGEST_WAIT = 30_000;

export class Clipboard {
	/** The document layer doesn't scroll to the caret while a "complex" selection lasts. */
	_selectionType?: 'text' | 'slide' | 'complex';

	engineHasContents = false;

	/** The selection's content, where it is at hand. */
	private _content?: Content;
	/** Counts the selections and their changes, so that an answer that comes too late isn't kept. */
	private _selectionNumber = 0;
	private _fetchTimer?: number;
	/** Requests for the content, in the order in which the server answers them. */
	private _requests: ContentRequest[] = [];
	/** Copies whose content isn't on the system's clipboard yet. */
	private _copiesUnderWay = 0;
	private _takesPromises = Browser.clipboardApiAvailable;

	constructor(private readonly _map: DocumentView) {
		const { signal } = _map;
		document.addEventListener('copy', this._onCopyOrCut, { signal });
		document.addEventListener('cut', this._onCopyOrCut, { signal });
		document.addEventListener('paste', this._onPaste, { signal });
		// A selected word that turns bold is another content.
		const onStateChanged = () => {
			if (this._content && this._selectionType === 'text') this.setTextSelectionType('text');
		};
		_map.on('commandstatechanged', onStateChanged, signal);
		const onStatus = ({ statusType }: MapEvents['statusindicator']) => {
			if (statusType === 'reconnected') this._forgetRequests();
		};
		_map.on('statusindicator', onStatus, signal);
	}

	remove(): void {
		this.clearSelection();
		this._forgetRequests();
	}

	clearSelection(): void {
		this._selectionType = undefined;
		this._content = undefined;
		this._selectionNumber++;
		app.timerRegistry.clearTimeout(this._fetchTimer);
	}

	/** Called with "text" whenever the selected text is another one. */
	setTextSelectionType(type: 'text' | 'slide'): void {
		this.clearSelection();
		this._selectionType = type;
		if (type === 'text' && !this._takesPromises) {
			this._fetchTimer = app.timerRegistry.setTimeout(
				'selectioncontent',
				() => this._fetchAhead(),
				FETCH_DELAY,
			);
		}
	}

	/** The engine's own clipboard holds something, as far as the server has said. */
	receiveClipboardHasContents(hasContents: boolean): void {
		this.engineHasContents = hasContents;
	}

	/** A text that isn't selected in the document, such as the address of a link, goes to the system's clipboard. */
	copyText(text: string): void {
		const content = { html: '', text };
		const copying = Browser.clipboardApiAvailable
			? navigator.clipboard.writeText(text)
			: Promise.reject(new Error('No clipboard'));
		copying.catch(() => {
			if (!copyByCommand(content)) this._tell(_('Failed to download clipboard, please re-copy'));
		});
	}

	/** The selection can't be copied as text. */
	onComplexSelection(_description: string): void {
		this.clearSelection();
		this._selectionType = 'complex';
		this._requests.shift()?.reject(new Error('The selection has no text'));
	}

	/** The selection's content has come from the server. */
	setTextSelectionHTML(html: string, plainText?: string): void {
		const text = plainText ?? new DOMParser().parseFromString(html, HTML).body.textContent ?? '';
		const content = { html, text };
		const request = this._requests.shift();
		if (request) request.resolve(content);
		else this._content = isEmpty(content) ? undefined : content;
	}

	/** Gives the selection's content to the page that frames the editor, and leaves the clipboard alone. */
	async copyForHost(): Promise<void> {
		try {
			const { html } = await this._requestContent();
			this._map.fire('postMessage', { msgId: 'Action_Copy_Resp', args: { content: html } });
		} catch (error) {
			app.console.warn('No content for the host:', error);
		}
	}

	/** Carries out the clipboard's commands and says whether the given one is among them. */
	filterExecCopyPaste(command: string): boolean {
		switch (command) {
			case '.vyx:Copy':
				this._execCopyCutPaste('copy');
				return true;
			case '.vyx:Cut':
				this._execCopyCutPaste('cut');
				return true;
			case '.vyx:Paste':
				this._execCopyCutPaste('paste');
				return true;
			case '.vyx:PasteSpecial':
				void this._readAndPaste(['text/plain']);
				return true;
			default:
				return false;
		}
	}

	/** What a menu entry or a button does; the keys come as the browser's own events. */
	_execCopyCutPaste(operation: 'copy' | 'cut' | 'paste'): void {
		if (operation !== 'paste') this._copy(operation === 'cut');
		else if (!this._pasteFromEngine()) void this._readAndPaste([HTML, 'text/plain']);
	}

	/** Pastes what was dropped or pasted; HTML that was read from it before can be given beside it. */
	dataTransferToDocument(
		data: DataTransfer | null,
		_preferInternal?: boolean,
		html: string | undefined = data?.getData(HTML),
	): void {
		const text = data?.getData('text/plain');
		if (html) this._paste(HTML, html);
		else if (text) this._paste(TEXT, text);
	}

	private readonly _onCopyOrCut = (event: ClipboardEvent): void => {
		if (!this._isForDocument()) return;
		event.preventDefault();
		this._copy(event.type === 'cut', event.clipboardData);
	};

	private readonly _onPaste = (event: ClipboardEvent): void => {
		if (!this._isForDocument()) return;
		event.preventDefault();
		if (!this._pasteFromEngine()) this.dataTransferToDocument(event.clipboardData);
	};

	/** Fields of dialogs, and text that is selected beside the document, are left to the browser. */
	private _isForDocument(): boolean {
		if (this._map.uiManager.isUIBlocked()) return false;
		if (this._map.hasFocus()) return true;
		const nothingFocused = !document.activeElement || document.activeElement === document.body;
		return nothingFocused && (getSelection()?.isCollapsed ?? true);
	}

	/**
	 * Who pastes right after copying means what was copied, but the system's clipboard may still hold what was
	 * there before. The engine has the copy already, and pastes it in its turn among the keys that follow.
	 */
	private _pasteFromEngine(): boolean {
		if (!this._copiesUnderWay) return false;
		this._map.sendVyxCommand('.vyx:Paste');
		return true;
	}

	/** `data` is the running event's. */
	private _copy(cut: boolean, data?: DataTransfer | null): void {
		if (this._map.wopi.DisableCopy) {
			this._tell(_('Copying from the document has been disabled by your administrator'));
			return;
		}
		if (!this._content) void this._copyOnArrival();
		else if (data) fill(data, this._content);
		else if (!copyByCommand(this._content)) this._tell(_('Failed to download clipboard, please re-copy'));
		// The server answers in order: the content leaves before the text goes.
		if (cut) this._map.sendVyxCommand('.vyx:Cut');
		else if (this._copiesUnderWay) this._map.sendVyxCommand('.vyx:Copy');
	}

	/**
	 * Copies once the content is here. The server is asked even if it has reported no selection: the report may
	 * still be on its way.
	 */
	private async _copyOnArrival(): Promise<void> {
		app.timerRegistry.clearTimeout(this._fetchTimer);
		const selection = this._selectionNumber;
		this._copiesUnderWay++;
		const arriving = this._requestContent();
		const promised = this._takesPromises && copyPromised(arriving);
		try {
			const content = await arriving;
			if (isEmpty(content) || (await promised)) return;
			// The page has no right to promise, and won't get one.
			this._takesPromises = false;
			if (selection === this._selectionNumber) this._content = content;
			if (copyByCommand(content)) return;
		} catch (error) {
			app.console.warn('No content to copy:', error);
		} finally {
			this._copiesUnderWay--;
		}
		this._tell(_('Failed to download clipboard, please re-copy'));
	}

	private async _fetchAhead(): Promise<void> {
		const selection = this._selectionNumber;
		try {
			const content = await this._requestContent();
			if (selection === this._selectionNumber && !isEmpty(content)) this._content = content;
		} catch {
			// It is asked for again when it is copied.
		}
	}

	private _requestContent(): Promise<Content> {
		return new Promise((resolve, reject) => {
			const request = { resolve, reject };
			this._requests.push(request);
			this._map._sendUserAction(getTextSelection.write({ mimetype: `${HTML},${TEXT}` }));
			app.timerRegistry.setTimeout(
				'selectionanswer',
				() => {
					// With one answer missing, nobody knows any more whose the next one is.
					if (this._requests.includes(request)) this._forgetRequests();
				},
				LONGEST_WAIT,
			);
		});
	}

	/** Their answers are lost. */
	private _forgetRequests(): void {
		for (const request of this._requests.splice(0)) request.reject(new Error('The server has not answered'));
	}

	/** Reads the system's clipboard and pastes the first of the formats that it has. */
	private async _readAndPaste(formats: string[]): Promise<void> {
		try {
			const items = await navigator.clipboard.read();
			for (const format of formats) {
				const item = items.find(({ types }) => types.includes(format));
				if (!item) continue;
				this._paste(format === HTML ? HTML : TEXT, await item.getType(format));
				return;
			}
		} catch (error) {
			app.console.warn('The clipboard can not be read:', error);
			this._tell(
				_('Your browser does not let this page read the clipboard. Please paste with the keyboard.'),
			);
		}
	}

	private _paste(mimetype: string, content: string | Blob): void {
		if (!this._map.isEditMode()) return;
		this._map._sendUserAction(new Blob([`${pasteHeader.write({ mimetype })}\n`, content]));
	}

	private _tell(text: string): void {
		this._map.uiManager.showSnackbar(text);
	}
}

function fill(data: DataTransfer, { html, text }: Content): void {
	if (html) data.setData(HTML, html);
	data.setData('text/plain', text);
}

/** Nothing is selected. */
function isEmpty({ html, text }: Content): boolean {
	return !html && !text;
}

/** Hands the browser a promise of the content; false when it refuses. An empty one leaves the clipboard as it is. */
async function copyPromised(arriving: Promise<Content>): Promise<boolean> {
	const part = async (type: string, name: keyof Content) => {
		const content = await arriving;
		if (isEmpty(content)) throw new Error('Nothing is selected');
		return new Blob([content[name]], { type });
	};
	const parts = { [HTML]: part(HTML, 'html'), 'text/plain': part('text/plain', 'text') };
	// Who refuses them doesn't wait for them either.
	Promise.all(Object.values(parts)).catch(() => {});
	try {
		await navigator.clipboard.write([new ClipboardItem(parts)]);
		return true;
	} catch {
		return false;
	}
}

/** Copies through the page's copy command, which works for some seconds after the user did something. */
function copyByCommand(content: Content): boolean {
	let copied = false;
	const onCopy = (event: ClipboardEvent) => {
		event.preventDefault();
		event.stopImmediatePropagation();
		if (event.clipboardData) fill(event.clipboardData, content);
		copied = true;
	};

	// Some browsers copy only when something is selected on the page.
	const focused = document.activeElement;
	const dummy = document.createElement('div');
	dummy.textContent = 'copy';
	dummy.style.cssText = 'position: fixed; opacity: 0; user-select: text';
	document.body.append(dummy);
	getSelection()?.selectAllChildren(dummy);
	if (getSelection()?.isCollapsed) app.console.error('Error: failed to select - cannot copy/paste');

	window.addEventListener('copy', onCopy, true);
	document.execCommand('copy');
	window.removeEventListener('copy', onCopy, true);

	getSelection()?.removeAllRanges();
	dummy.remove();
	if (focused instanceof HTMLElement) focused.focus();
	return copied;
}
