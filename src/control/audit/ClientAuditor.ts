/** What the page itself can tell about how it is set up. */

import type { AuditEntry } from '../../core/app';

export const ClientAuditor = {
	performClientAudit(): AuditEntry[] {
		return [ClientAuditor.checkPostMessages(), ClientAuditor.checkProxyProtocol()];
	},

	checkPostMessages(): AuditEntry {
		return { code: 'postmessage', status: window.WOPIPostmessageReady ? 'ok' : 'hostnotready' };
	},

	checkProxyProtocol(): AuditEntry {
		return { code: 'proxy', status: window.socketProxy ? 'slow' : 'ok' };
	},
};
