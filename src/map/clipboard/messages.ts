/** What the engine says about its clipboard, and about selections that ours can't take. */

import { on } from '../../app/connection/messageTable';
import { clipboardChanged, clipboardHasContents, complexSelection } from '../../protocol/input';

export const clipboardMessages = [
	on(clipboardHasContents, (layer, has) => layer._map._clip.receiveClipboardHasContents(has === 'true')),
	on(clipboardChanged, (layer, { mimeType, content }) => {
		if (mimeType === 'text/plain') layer._map._clip.copyText(content);
	}),
	on(complexSelection, (layer, description, textMsg) => {
		layer._map._clip.onComplexSelection(description);
		layer._map._clip.refuseContent();
		layer._map.fire('complexselection', { msg: textMsg });
	}),
];
