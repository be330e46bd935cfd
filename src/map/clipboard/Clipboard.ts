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
import { readForApp } from '../files/upload';
import { markOrigin, originOf, readOrigin } from './origin';
import { type Content, copyByCommand, copyPromised, fill, HTML, isEmpty } from './systemClipboard';

interface ContentRequest {
	resolve(content: Content): void;
	reject(reason: Error): void;
}

const TEXT = 'text/plain;charset=utf-8';
const MARKDOWN = 'text/markdown';

/** Larger pictures are uploaded, which takes its time and may fail without harm to the connection. In bytes. */
const LARGEST_PASTE = 5_000_000;

/** A selection that grows with each key or pointer move is fetched once it rests, in milliseconds. */
const FETCH_DELAY = 100;

/** Content that has not come by then won't come, in milliseconds. */
const LONGEST_WAIT = 30_000;

/** The answer has gone with it. What the view has copied is still there. */
class LineDropped extends Error {}

/** Marked as this view's copy, it has the next paste come from the engine, unless something else is copied until then. */
const STAND_IN: Content = { html: '<span>&nbsp;</span>', text: '' };

export class Clipboard {
	/** The document layer doesn't scroll to the caret while a "complex" selection lasts. */
	_selectionType?: 'text' | 'slide' | 'complex';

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
	/** The origin of what the engine's own clipboard holds, behind those that it held before and may still hold. */
	private _engineCopies: string[] = [];
	/** The next paste takes over the format of the place where it goes. */
	_pasteMergedRequested = false;

	constructor(private readonly _map: DocumentView) {
		const { signal } = _map;
		document.addEventListener('copy', this._onCopyOrCut, { signal });
		document.addEventListener('cut', this._onCopyOrCut, { signal });
		document.addEventListener('paste', this._onPaste, { signal });
		// A selected word that turns bold is another content.
		const onStateChanged = ({ uiOnly }: MapEvents['commandstatechanged']) => {
			if (!uiOnly && this._content && this._selectionType === 'text') this.setTextSelectionType('text');
		};
		_map.on('commandstatechanged', onStateChanged, signal);
		const onStatus = ({ statusType }: MapEvents['statusindicator']) => {
			if (statusType === 'reconnected') this._forgetRequests(new LineDropped());
		};
		_map.on('statusindicator', onStatus, signal);
		const onViewReplaced = () => {
			this._engineCopies = [];
		};
		_map.on('viewreplaced', onViewReplaced, signal);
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

	/** The cell cursor has come to a cell with this content. Until the server gives its own, a copy takes this. */
	setTextSelectionText(text: string): void {
		this.setTextSelectionType('text');
		if (!this._takesPromises && text) this._content = { html: '', text };
	}

	/** The server tells whether the engine's own clipboard holds something. */
	receiveClipboardHasContents(hasContents: boolean): void {
		if (!hasContents) this._engineCopies = [];
	}

	/**
	 * A text that isn't selected in the document, such as the address of a link, goes to the system's clipboard. False when
	 * that refuses it; people are told.
	 */
	async copyText(text: string): Promise<boolean> {
		const content = { html: '', text };
		try {
			if (!Browser.clipboardApiAvailable) throw new Error('No clipboard');
			await navigator.clipboard.writeText(text);
			return true;
		} catch {
			const isCopied = copyByCommand(content);
			if (!isCopied) this._tellOfFailure();
			return isCopied;
		}
	}

	/** The selection can't be copied as text. */
	onComplexSelection(_description: string): void {
		this.clearSelection();
		this._selectionType = 'complex';
	}

	/** The server has no text to give for the selection. */
	refuseContent(): void {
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

	/** The selection in a format that is text, for who works with it. Rejects when there is none to give. */
	async getSelectedText(format: string): Promise<string> {
		return (await this._requestContent(format)).text;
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
				void this._readAndPaste(true);
				return true;
			case 'copy-markdown':
				if (this._mayCopy()) void this._write(this._requestContent(MARKDOWN), false);
				return true;
			default:
				return false;
		}
	}

	/** The selected ones, or the one that is shown. */
	copySlides(): void {
		this.setTextSelectionType('slide');
		this._copy(false);
	}

	/** What a menu entry or a button does; the keys come as the browser's own events. */
	_execCopyCutPaste(operation: 'copy' | 'cut' | 'paste'): void {
		const { editedText } = this._map;
		if (editedText) {
			editedText.focus();
			if (operation === 'paste') void this._readAndPaste(true);
			else if (this._mayCopy()) document.execCommand(operation);
		} else if (operation !== 'paste') this._copy(operation === 'cut');
		else if (this._copiesUnderWay) this._pasteFromEngine();
		else void this._readAndPaste(false);
	}

	/**
	 * Pastes what was dropped or pasted; HTML that was read from it before can be given beside it. With
	 * `preferInternal`, what this view has copied comes from the engine's own clipboard.
	 */
	dataTransferToDocument(
		data: DataTransfer | null,
		preferInternal = false,
		html: string = data?.getData(HTML) ?? '',
	): void {
		const files = [...(data?.files ?? [])];
		this._pasteBest({ html, text: data?.getData('text/plain') ?? '', files }, preferInternal);
	}

	/** A picture goes in ahead of what is typed next, as any paste does. */
	_asyncReadPasteFile(file: File): void {
		if (!this._map.isEditMode()) return;
		if (file.type.startsWith('image/') && file.size <= LARGEST_PASTE) this._paste(file.type, file);
		else this._map.fire('insertmultimedia', { file });
	}

	/** Nothing but a picture, as browsers copy it from a page. */
	isHtmlImage(html: string): boolean {
		const { body } = new DOMParser().parseFromString(html, HTML);
		return body.querySelectorAll('img').length === 1 && !body.textContent?.trim();
	}

	private readonly _onCopyOrCut = (event: ClipboardEvent): void => {
		if (!this._isForDocument()) return;
		event.preventDefault();
		this._copy(event.type === 'cut', event.clipboardData);
	};

	private readonly _onPaste = (event: ClipboardEvent): void => {
		if (!this._isForDocument()) return;
		event.preventDefault();
		if (this._copiesUnderWay) this._pasteFromEngine(event.clipboardData);
		else this.dataTransferToDocument(event.clipboardData, true);
	};

	/** Fields of dialogs, and text that is selected beside the document, are left to the browser. */
	private _isForDocument(): boolean {
		if (!this._map._docLayer || this._map.uiManager.isUIBlocked()) return false;
		// In a window that the server paints, what is pasted goes the way of typed text.
		if (this._map.getWinId() !== 0) return false;
		if (this._map.hasFocus() || this._map._docLayer._preview?.hasKeyboard()) return true;
		const nothingFocused = !document.activeElement || document.activeElement === document.body;
		return nothingFocused && (getSelection()?.isCollapsed ?? true);
	}

	private _mayCopy(): boolean {
		if (!this._map.wopi.DisableCopy) return true;
		this._tell(_('Copying from the document has been disabled by your administrator'));
		return false;
	}

	/** `data` is the running event's. */
	private _copy(cut: boolean, data?: DataTransfer | null): void {
		if (!this._mayCopy()) return;
		const origin = originOf(String(Date.now()));
		const marked = ({ html, text }: Content) => ({ html: markOrigin(html, origin), text });
		const isCut = cut && this._map.isEditMode();
		if (!this._content) void this._copyOnArrival(marked, isCut, origin);
		else if (data) fill(data, marked(this._content));
		else if (!copyByCommand(marked(this._content))) this._tellOfFailure();
		// The server answers in order: the content leaves before the text goes.
		if (this._selectionType === 'slide') {
			this._map.sendVyxCommand('.vyx:CopySlide');
			if (isCut) this._map.deletePage();
		} else this._map.sendVyxCommand(isCut ? '.vyx:Cut' : '.vyx:Copy');
		this._engineCopies.push(origin);
	}

	/**
	 * Copies once the content is here. The server is asked even if it has reported no selection: the report may
	 * still be on its way.
	 */
	private async _copyOnArrival(
		marked: (content: Content) => Content,
		isCut: boolean,
		origin: string,
	): Promise<void> {
		app.timerRegistry.clearTimeout(this._fetchTimer);
		const selection = this._selectionNumber;
		const arriving = this._requestContent().catch((error) => {
			if (!(error instanceof LineDropped && this._engineCopies.length)) throw error;
			// The engine alone has it. Programs that paste get nothing, and not what was copied before.
			// What was cut can't be copied again, and is pasted here all the same.
			if (!isCut) this._tellOfFailure();
			return STAND_IN;
		});
		const noted = arriving.then((content) => {
			this._noteCopy(origin, !isEmpty(content));
			return marked(content);
		});
		this._copiesUnderWay++;
		const copied = await this._write(noted, true);
		this._copiesUnderWay--;
		// Where nothing can be promised, the next copy has it at hand.
		const isAtHand = copied && !this._takesPromises && selection === this._selectionNumber;
		const content = isAtHand ? await arriving : STAND_IN;
		if (content !== STAND_IN) this._content = content;
	}

	/** Who copies nothing, as in a cell that is being written, leaves both clipboards as they are. */
	private _noteCopy(origin: string, isCopied: boolean): void {
		const copies = this._engineCopies;
		if (isCopied) this._engineCopies = copies.slice(Math.max(0, copies.indexOf(origin)));
		else this._engineCopies = copies.filter((copy) => copy !== origin);
	}

	/** Puts content on the system's clipboard when it comes. An empty one, which leaves it as it is, gives false. */
	private async _write(arriving: Promise<Content>, withHtml: boolean): Promise<boolean> {
		const promised = this._takesPromises && copyPromised(arriving, withHtml);
		try {
			const content = await arriving;
			if (isEmpty(content)) return false;
			if (await promised) return true;
			// The page has no right to promise, and won't get one.
			this._takesPromises = false;
			if (copyByCommand(content)) return true;
		} catch (error) {
			app.console.warn('No content to copy:', error);
		}
		this._tellOfFailure();
		return false;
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

	private _requestContent(formats = `${HTML},${TEXT}`): Promise<Content> {
		return new Promise((resolve, reject) => {
			const request = { resolve, reject };
			this._requests.push(request);
			const kind = this._selectionType === 'slide' ? 'slide' : undefined;
			app.socket.sendMessage(getTextSelection.write({ mimetype: formats, kind }));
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
	private _forgetRequests(reason = new Error('The server has not answered')): void {
		for (const request of this._requests.splice(0)) request.reject(reason);
	}

	_readClipboardItems(): Promise<ClipboardItem[]> {
		return navigator.clipboard.read();
	}

	private async _readAndPaste(onlyText: boolean): Promise<void> {
		try {
			const items = await this._readClipboardItems();
			const read = async (format: string) => {
				const item = items.find(({ types }) => types.includes(format));
				return item && (await item.getType(format));
			};
			const text = (await (await read('text/plain'))?.text()) ?? '';
			const html = (!onlyText && (await (await read(HTML))?.text())) || '';
			const picture = onlyText ? undefined : await read('image/png');
			const files = picture ? [new File([picture], 'picture.png', { type: picture.type })] : [];
			this._pasteBest({ html, text, files }, true);
		} catch (error) {
			app.console.warn('The clipboard can not be read:', error);
			this._tell(
				_('Your browser does not let this page read the clipboard. Please paste with the keyboard.'),
			);
		} finally {
			// Also when there was nothing to paste.
			this._pasteMergedRequested = false;
		}
	}

	/** The same thing in several forms. Programs often add a picture of what they copy. */
	private _pasteBest({ html, text, files }: Content & { files: File[] }, preferInternal: boolean): void {
		const { editedText } = this._map;
		if (editedText) {
			editedText.insert(text);
			return;
		}
		const engineCopy = this._engineCopies.at(-1);
		const isOwn = preferInternal && engineCopy !== undefined && readOrigin(html) === engineCopy;
		if (isOwn) this._pasteFromEngine();
		else if (html && !(files.length && this.isHtmlImage(html))) this._paste(HTML, html);
		else if (files.length) for (const file of files) this._asyncReadPasteFile(file);
		else if (text) this._paste(TEXT, text);
	}

	/**
	 * Who pastes right after copying means what was copied, but the system's clipboard may still hold what was
	 * there before. The engine has the copy already, and pastes it in its turn among the keys that follow. Only it knows
	 * whether anything was selected then: if not, it takes what there was before.
	 */
	private _pasteFromEngine(before?: DataTransfer | null): void {
		const args: Record<string, { type: string; value: unknown }> = {};
		if (this._takeMergeRequest()) args.MergeFormatting = { type: 'boolean', value: true };
		const format = [HTML, 'text/plain'].find((format) => before?.getData(format));
		const content = format ? before!.getData(format) : '';
		if (format && content.length <= LARGEST_PASTE) args[format] = { type: 'string', value: content };
		this._map.sendVyxCommand('.vyx:Paste', Object.keys(args).length ? args : undefined);
	}

	_paste(mimetype: string, content: string | Blob): void {
		if (!this._map.isEditMode()) return;
		const header = pasteHeader.write({ mimetype, merge: this._takeMergeRequest() });
		if (window.ThisIsAnApp) void this._pasteInApp(header, new Blob([content]));
		else app.socket.sendMessage(new Blob([`${header}\n`, content]));
	}

	private async _pasteInApp(header: string, content: Blob): Promise<void> {
		try {
			app.socket.sendMessage(`${header}\n${await readForApp(content)}`);
		} catch (error) {
			app.console.error('The pasted file could not be read:', error);
			this._tell(_('Failed to read the selected file.'));
		}
	}

	/** It holds for one paste. */
	private _takeMergeRequest(): true | undefined {
		const isRequested = this._pasteMergedRequested;
		this._pasteMergedRequested = false;
		return isRequested || undefined;
	}

	private _tellOfFailure(): void {
		this._tell(_('Failed to download clipboard, please re-copy'));
	}

	private _tell(text: string): void {
		this._map.uiManager.showSnackbar(text);
	}
}
