/** What the server says about the open document itself: its size, its tiles, its commands. */

import { on, onLine } from '../../app/connection/messageTable';
import { RenderManager } from '../../app/tiles/RenderManager';
import { commandValues, stateChanged, vyxCommandResult } from '../../protocol/commands';
import { mousePointer, textSelectionContent } from '../../protocol/input';
import { canonicalIdChange, partStatus, statusUpdate } from '../../protocol/session';
import { delta, invalidateTiles, tile, tileGone } from '../../protocol/tiles';

export const documentMessages = [
	// The tile manager reads its messages itself: they are the many.
	onLine(tile, (_layer, textMsg, payload) =>
		RenderManager.onTileMsg(textMsg, payload && { rawData: payload, isKeyframe: true }),
	),
	onLine(delta, (_layer, textMsg, payload) =>
		RenderManager.onTileMsg(textMsg, payload && { rawData: payload, isKeyframe: false }),
	),
	on(tileGone, (layer, { id, part }) => {
		if (id !== undefined) layer._map.fire('tilepreviewgone', { id, part });
	}),
	// Those about tiles come ahead of their turn: see `filterSlurpedMessage`.
	onLine(invalidateTiles, (layer, textMsg) => layer.handleInvalidateTilesMsg(textMsg)),
	on(canonicalIdChange, (layer, change) => layer._onCanonicalIdChangeMsg(change)),

	on(statusUpdate, (layer, status, textMsg) => layer._onStatusMsg(status, textMsg)),
	on(partStatus, (layer, status, textMsg) => layer._onStatusMsg(status, textMsg)),
	on(stateChanged, (layer, state) => layer._onStateChangedMsg(state)),
	on(commandValues, (layer, values, { length }) => layer._onCommandValuesMsg(values, length)),
	on(vyxCommandResult, (layer, result, textMsg) => layer._onVyxCommandResultMsg(result, textMsg)),

	on(mousePointer, (layer, name) => layer._onMousePointerMsg(name)),
	on(textSelectionContent, (layer, content, textMsg) => layer._onTextSelectionContentMsg(content, textMsg)),
];
