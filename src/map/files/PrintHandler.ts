/**
 * Prints the PDF that the server has made of the document. It is shown in a hidden frame of the page's own
 * origin, as only such a frame can be told to print.
 */

import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import { _ } from '../../core/translate';
import { Browser } from '../../dom/Browser';

/** Nothing tells when the print dialog closes, so the frame stays this long, in milliseconds. */
const FRAME_LIFETIME = 300_000;

export class PrintHandler extends Handler {
	override addHooks(): void {
		this._map.on('filedownloadready', ({ url }) => this._onFileReady(url), this.signal);
	}

	private async _onFileReady(url: string): Promise<void> {
		const answer = await fetch(url).catch((error) => app.console.error('No file to print:', error));
		if (!answer?.ok) return;
		const pdf = new Blob([await answer.arrayBuffer()], { type: 'application/pdf' });
		const frame = document.createElement('iframe');
		frame.title = _('Print dialog');
		frame.style.cssText = 'visibility: hidden; position: fixed; right: 0; bottom: 0';
		if (Browser.safari) frame.style.display = 'none';
		frame.src = URL.createObjectURL(pdf);
		frame.onload = () => this._onFrameLoaded(frame);
		document.body.append(frame);
	}

	private _onFrameLoaded(frame: HTMLIFrameElement): void {
		const { timerRegistry } = app;
		// Safari prints an empty page before the PDF is painted.
		if (Browser.safari) requestAnimationFrame(() => requestAnimationFrame(() => print(frame)));
		else print(frame);
		timerRegistry.setTimeout('printframe', () => this._remove(frame), FRAME_LIFETIME);
	}

	private _remove(frame: HTMLIFrameElement): void {
		URL.revokeObjectURL(frame.src);
		frame.remove();
	}
}

function print(frame: HTMLIFrameElement): void {
	const focused = document.activeElement;
	try {
		frame.contentWindow!.focus();
		frame.contentWindow!.print();
	} catch {
		// The browser shows PDFs in a process of their own. Its viewer has a button for printing.
		window.open(frame.src, '_blank');
	}
	// Else the hidden frame would get what is typed next.
	if (focused instanceof HTMLElement) focused.focus();
}
