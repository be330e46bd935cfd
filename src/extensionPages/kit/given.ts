/** What the page knows of the editor from its first moment on: it stands in the name of its frame. */

import type { ExtensionFrameName } from '../../protocol/windowMessages/extensionFrames';

export type Catalogue = Record<string, string>;

function read(): Partial<ExtensionFrameName> {
	try {
		return JSON.parse(window.name) ?? {};
	} catch {
		return {};
	}
}

export const given = read();
