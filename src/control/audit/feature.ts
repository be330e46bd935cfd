/** Loaded with the first findings of the server. */

import type { ActionRow } from '../../app/actionTable';
import { on } from '../../app/connection/messageTable';
import { type AuditEntry, app } from '../../core/app';
import { excerpt, MessageError, readJson } from '../../protocol/forms';
import { serverAudit } from '../../protocol/notices';
import { ServerAuditDialog } from './ServerAuditDialog';

export const messages = [
	on(serverAudit, ({ _map: map }, text) => {
		if (text.trim() === 'disabled') return;
		// Read before anything is changed: a malformed message throws here and leaves the present
		// dialog in place.
		const entries = readFindings(text);
		// Only a definite false shuts people out; while it is undefined the dialog is made, though
		// its snackbar waits for a true value.
		if (app.isAdminUser !== false) {
			map.serverAuditDialog?.remove();
			map.serverAuditDialog = new ServerAuditDialog(map);
			// They have a button and an entry for it now.
			map.uiManager.commandBars?.refreshLayouts();
			map.menubar?._onDocLayerInit();
		}
		app.setServerAuditFromCore(entries);
	}),
];

export const actions: ActionRow[] = [['serveraudit', () => app.map.serverAuditDialog?.open()]];

/**
 * A single malformed entry rejects the whole message, while an empty list is accepted. JSON that
 * is just null ends in the same MessageError, not in a TypeError.
 */
function readFindings(text: string): AuditEntry[] {
	const { serverAudit: entries } = (readJson(text, serverAudit.prefix) ?? {}) as { serverAudit?: unknown };
	const isFinding = (entry: AuditEntry | null) =>
		typeof entry?.code === 'string' && typeof entry.status === 'string';
	if (Array.isArray(entries) && entries.every(isFinding)) return entries;
	throw new MessageError(`An audit that is no list of findings: ${excerpt(text)}`);
}
