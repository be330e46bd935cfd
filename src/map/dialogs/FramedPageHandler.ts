/** What the handlers of framed pages share: one dialog at a time, and the messages of its page. */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import type { FramedPageMessage } from '../../protocol/windowMessages/framedPages';
import { readWindowMessage } from '../../protocol/windowMessages/readWindowMessage';
import type { IFrameDialog, IFrameDialogOptions } from './IFrameDialog';

export abstract class FramedPageHandler extends Handler {
	_iframeDialog?: IFrameDialog;

	override addHooks(): void {
		window.addEventListener('message', (event) => this._onWindowMessage(event), { signal: this.signal });
	}

	override removeHooks(): void {
		this.close();
	}

	/** The user has had enough of it. */
	close(): void {
		this.removeIframe();
	}

	removeIframe(): void {
		this._iframeDialog?.remove();
		this._iframeDialog = undefined;
	}

	/** What the page says, and the dialog about it. */
	abstract onMessage(message: FramedPageMessage): void;

	/** Loads a page into a dialog. It shows when the page asks for it. */
	protected async _load(
		address: string,
		params: Record<string, unknown>,
		options: Omit<IFrameDialogOptions, 'onUserClose'>,
	): Promise<void> {
		const { signal } = this;
		const { IFrameDialog } = await loadPart(() => import('./IFrameDialog'));
		if (signal.aborted) return;
		// Two dialogs would have the same ids, and the buttons of one would be dead.
		this.removeIframe();
		this._iframeDialog = new IFrameDialog(this._map, address, params, {
			...options,
			onUserClose: () => this.close(),
		});
	}

	/** The frame may have been led to another server's page, which has no say here. */
	private _onWindowMessage({ source, origin, data }: MessageEvent): void {
		const dialog = this._iframeDialog;
		const isOwn = source === window && origin === location.origin;
		if (!isOwn && !(dialog?.isFrameWindow(source) && origin === dialog.origin)) return;
		const message = readWindowMessage<FramedPageMessage>(data);
		if (!message) return;
		try {
			this.onMessage(message);
		} catch (error) {
			app.console.error(`The framed page's message "${message.MessageId}" failed:`, error);
		}
	}
}
