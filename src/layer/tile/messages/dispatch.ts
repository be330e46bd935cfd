/**
 * The dispatch table: which handler gets which message of the server. A row is a form of `src/protocol/` and
 * a handler that gets the typed record.
 *
 * It holds the messages of text documents that people see, type in and share. The engine has more to say
 * (sheets, objects, comments, dialogs, downloads); what has no row is passed over, with a line in the log.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { commandValues, stateChanged, vyxCommandResult } from '../../../protocol/commands';
import {
	cursorVisible,
	invalidateCursor,
	invalidateViewCursor,
	textSelection,
	textSelectionEnd,
	textSelectionStart,
	textViewSelection,
	viewCursorVisible,
} from '../../../protocol/cursors';
import { excerpt, type MessageForm } from '../../../protocol/forms';
import { mousePointer, textSelectionContent } from '../../../protocol/input';
import { canonicalIdChange, error, status, statusUpdate, viewInfo } from '../../../protocol/session';
import { delta, invalidateTiles, tile } from '../../../protocol/tiles';
import { LocalCaret } from '../../LocalCaret';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** The pixels that came with a tile. */
type TileBytes = Parameters<typeof RenderManager.onTileMsg>[1];
type Handler = (layer: CanvasTileLayer, textMsg: string, img?: TileBytes) => void;
type Row = [prefix: string, handle: Handler];

const handlers = new Map<string, Handler>([
	// The tile manager reads its messages itself: they are the many.
	[tile.prefix, onTile],
	[delta.prefix, onTile],

	row(status, (layer, report, textMsg) => layer._onStatusMsg(report, textMsg)),
	row(statusUpdate, (layer, report, textMsg) => layer._onStatusMsg(report, textMsg)),
	row(canonicalIdChange, (layer) => layer._onCanonicalIdChangeMsg()),
	row(error, (layer, report) => layer._onErrorMsg(report)),

	row(invalidateCursor, (layer, report) => layer._onInvalidateCursorMsg(report)),
	row(cursorVisible, (layer, visible) => layer._onCursorVisibleMsg(visible)),
	row(mousePointer, (layer, name) => layer._onMousePointerMsg(name)),
	[textSelection.prefix, onSelection],
	[textSelectionStart.prefix, onSelection],
	[textSelectionEnd.prefix, onSelection],
	row(textSelectionContent, (layer, content) => layer._onTextSelectionContentMsg(content)),

	row(stateChanged, (layer, state) => layer._onStateChangedMsg(state)),
	row(commandValues, (layer, values) => layer._onCommandValuesMsg(values)),
	row(vyxCommandResult, (layer, result) => layer._onVyxCommandResultMsg(result)),

	row(viewInfo, (layer, views) => layer._onViewInfoMsg(views)),
	otherView(invalidateViewCursor, (layer, id, report) => layer._onInvalidateViewCursorMsg(id, report)),
	otherView(viewCursorVisible, (layer, id, { visible }) =>
		layer._onViewCursorVisibleMsg(id, visible === 'true'),
	),
	otherView(textViewSelection, (layer, id, report) => layer._onTextViewSelectionMsg(id, report)),

	// Only those that waited for the layer come this way; see `filterSlurpedMessage`.
	[invalidateTiles.prefix, (layer, textMsg) => layer.handleInvalidateTilesMsg(textMsg)],
]);

export const dispatch = {
	/**
	 * Handles one message of the server; `img` holds the pixels of a tile. A message that can't be read throws:
	 * who hands a batch in logs it and goes on.
	 */
	_onMessage(this: CanvasTileLayer, textMsg: string, img?: TileBytes): void {
		const handle = handlers.get(textMsg.slice(0, textMsg.indexOf(':') + 1));
		if (!handle) {
			app.console.debug('Passed over a message:', excerpt(textMsg));
			return;
		}
		handle(this, textMsg, img);
		this._saveMessageForReplay(textMsg);
	},

	/**
	 * Sees each message the moment it arrives, before it waits for its turn; true means that it is dealt with.
	 * So tiles go stale before the caret reports of the same change are handled.
	 */
	filterSlurpedMessage(this: CanvasTileLayer, { textMsg }: { textMsg: string }): boolean {
		if (!textMsg.startsWith(invalidateTiles.prefix)) return false;
		this.handleInvalidateTilesMsg(textMsg);
		return true;
	},
};

function row<Fields>(
	form: MessageForm<Fields>,
	handle: (layer: CanvasTileLayer, fields: Fields, textMsg: string) => void,
): Row {
	return [form.prefix, (layer, textMsg) => handle(layer, form.read(textMsg), textMsg)];
}

/**
 * A report about one of the other views: passed over when it is about this view or about one that isn't
 * known yet, else kept for the replay under the view's id.
 */
function otherView<Report extends { viewId: number | string }>(
	form: MessageForm<Report>,
	handle: (layer: CanvasTileLayer, viewId: number, report: Report) => void,
): Row {
	return row(form, (layer, report, textMsg) => {
		const viewId = Number(report.viewId);
		if (viewId === layer._viewId || !layer._map.hasInfoForView(viewId)) return;
		layer._saveMessageForReplay(textMsg, viewId);
		handle(layer, viewId, report);
	});
}

function onTile(_layer: CanvasTileLayer, textMsg: string, img?: TileBytes): void {
	RenderManager.onTileMsg(textMsg, img);
}

/** A selection that the server reported before the client's own last caret move waits. */
function onSelection(layer: CanvasTileLayer, textMsg: string): void {
	if (!LocalCaret.hold(textMsg)) layer._onSelectionMessage(textMsg);
}
