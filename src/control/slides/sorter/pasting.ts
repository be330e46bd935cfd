/** Slides from the clipboard. What was copied in another presentation may lie there, too. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';

const HTML = 'text/html';

export const pasting = {
	/** Behind so many slides; else behind the one that is shown. One paste at a time. */
	async _pasteSlide(this: PartsPreview, position?: number): Promise<void> {
		if (this._pastePending) return;
		this._pastePending = true;
		// The engine pastes behind the slide that is shown.
		if (position !== undefined) app.map.setPart(Math.max(0, position - 1));
		const html = await readHtml();
		this._pastePending = false;
		if (html) app.map._clip.dataTransferToDocument(null, false, html);
		else app.map._clip.filterExecCopyPaste('.vyx:Paste');
	},
};

async function readHtml(): Promise<string> {
	try {
		const items = await app.map._clip._readClipboardItems();
		const item = items.find(({ types }) => types.includes(HTML));
		return (await (await item?.getType(HTML))?.text()) ?? '';
	} catch {
		// The engine's own clipboard may have them.
		return '';
	}
}
