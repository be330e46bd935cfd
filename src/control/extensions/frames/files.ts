/** Files that pages of extensions read and write: their own, and what people keep of them. */

import type { Extension } from '../../../map/controls';

/** Nothing else on the server, also not by a detour. */
export async function readOwnFile(extension: Extension, path: string): Promise<string> {
	const address = extension.addressOf(path);
	if (!address) throw new Error(`Not a file of the extension: ${path}`);
	const answer = await fetch(address, { redirect: 'error', credentials: 'omit' });
	if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
	return answer.text();
}

export function saveFile(name: string, type: string, bytes: readonly number[]): void {
	const url = URL.createObjectURL(new Blob([Uint8Array.from(bytes)], { type }));
	const link = document.createElement('a');
	link.href = url;
	link.download = name.split(/[/\\]/).at(-1) || 'file';
	link.click();
	// Browsers have taken it by then.
	window.setTimeout(() => URL.revokeObjectURL(url), 60_000);
}
