/** Where the carets and selections are: this view's, and those of the other people in the document. */

import { type MessageRow, on, onLine } from '../../../app/connection/messageTable';
import { app } from '../../../core/app';
import { cellViewCursor } from '../../../protocol/cells';
import {
	cursorVisible,
	graphicViewSelection,
	invalidateCursor,
	invalidateViewCursor,
	textSelection,
	textSelectionEnd,
	textSelectionStart,
	textViewSelection,
	viewCursorVisible,
	viewLock,
} from '../../../protocol/cursors';
import type { MessageForm } from '../../../protocol/forms';
import { editor, viewPart } from '../../../protocol/parts';
import { viewInfo } from '../../../protocol/session';
import { LocalCaret } from '../../LocalCaret';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const caretMessages = [
	on(invalidateCursor, (layer, report) => {
		try {
			layer._onInvalidateCursorMsg(report);
		} finally {
			app.socket._onInputAnswered(Number(report.inputSequence ?? 0));
		}
	}),
	on(cursorVisible, (layer, visible) => layer._onCursorVisibleMsg(visible)),
	onLine(textSelection, onSelection),
	onLine(textSelectionStart, onSelection),
	onLine(textSelectionEnd, onSelection),

	on(viewInfo, (layer, views) => layer._onViewInfoMsg(views)),
	onOtherView(invalidateViewCursor, (layer, id, report) => layer._onInvalidateViewCursorMsg(id, report)),
	onOtherView(viewCursorVisible, (layer, id, { visible }) =>
		layer._onViewCursorVisibleMsg(id, visible === 'true'),
	),
	onOtherView(textViewSelection, (layer, id, report) => layer._onTextViewSelectionMsg(id, report)),
	onOtherView(cellViewCursor, (layer, id, report) => layer._onCellViewCursorMsg(id, report)),
	onOtherView(graphicViewSelection, (layer, id, report) => layer._onGraphicViewSelectionMsg(id, report)),
	onOtherView(viewPart, (layer, id, { part }) => layer._onViewPartMsg(id, part)),
	on(viewLock, (layer, lock) => layer._onViewLockInfoMsg(lock)),
	on(editor, (layer, viewId) => layer._updateEditor(Number.parseInt(viewId, 10))),
];

/** A selection that the server reported before the client's own last caret move waits. */
function onSelection(layer: CanvasTileLayer, textMsg: string): void {
	if (!LocalCaret.hold(textMsg)) layer._onSelectionMessage(textMsg);
}

/** A report about one of the other views: passed over when it is about this view or about one that isn't known yet. */
export function onOtherView<Report extends { viewId: number | string }>(
	form: MessageForm<Report>,
	handle: (layer: CanvasTileLayer, viewId: number, report: Report) => void,
): MessageRow {
	return on(form, (layer, report) => {
		const viewId = Number(report.viewId);
		if (viewId !== layer._viewId && layer._map.hasInfoForView(viewId)) handle(layer, viewId, report);
	});
}
