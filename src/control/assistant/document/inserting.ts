/** Takes answers out of the panel: into the document, where people go on writing, or to the clipboard. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { resetSelection } from '../../../protocol/input';
import type { AIChatSidebar } from '../AIChatSidebar';
import { stripCodeFences } from './markdown';

export const inserting = {
	/** In place of what is selected, as any paste. */
	insertAtCursor(this: AIChatSidebar, markdown: string): void {
		this.map._clip._paste('text/markdown;charset=utf-8', stripCodeFences(markdown));
		this.showTransientHint(_('Text inserted at cursor'));
		this.backToDocument();
	},

	/** A picture more, whatever is selected. */
	insertImageAtCursor(this: AIChatSidebar, imageData: string): void {
		const bytes = Uint8Array.from(atob(imageData), (character) => character.charCodeAt(0));
		const { type, extension } = imageFileType(bytes);
		app.socket.sendMessage(resetSelection);
		this.map.fire('insertgraphic', { file: new File([bytes], `ai-image.${extension}`, { type }) });
		this.showTransientHint(_('Image inserted at cursor'));
		this.backToDocument();
	},

	/** Whether it is there. */
	copyText(this: AIChatSidebar, text: string): Promise<boolean> {
		return this.map._clip.copyText(text);
	},

	async copyImage(this: AIChatSidebar, imageData: string): Promise<boolean> {
		try {
			const bytes = Uint8Array.from(atob(imageData), (character) => character.charCodeAt(0));
			const type = 'image/png';
			await navigator.clipboard.write([new ClipboardItem({ [type]: new Blob([bytes], { type }) })]);
			return true;
		} catch (error) {
			app.console.error('Copy image failed:', error);
			return false;
		}
	},
};

const signatures: [bytes: string, type: string, extension: string][] = [
	['\xff\xd8\xff', 'image/jpeg', 'jpg'],
	['GIF8', 'image/gif', 'gif'],
	['RIFF....WEBP', 'image/webp', 'webp'],
];

/** Models say nothing of the format. */
export function imageFileType(bytes: Uint8Array): { type: string; extension: string } {
	const begins = (signature: string) =>
		[...signature].every((character, i) => character === '.' || bytes[i] === character.charCodeAt(0));
	const [, type, extension] = signatures.find(([signature]) => begins(signature)) ?? ['', 'image/png', 'png'];
	return { type, extension };
}
