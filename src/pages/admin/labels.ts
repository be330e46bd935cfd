/** What the console says, by the names that its pages use. */

import { _ } from '../../core/translate';

export const l10nstrings = {
	strDashboard: _('Overview'),
	strUsersOnline: _('People Online'),
	strDocumentsOpen: _('Open Documents'),
	strMemoryConsumed: _('Memory'),
	strSentBytes: _('Sent'),
	strRecvBytes: _('Received'),
	strServerUptime: _('Running For'),
	strWopihost: _('Host'),
	strViewers: _('People'),
	strPid: _('Process'),
	strDocument: _('Document'),
	strElapsedTime: _('Open For'),
	strIdleTime: _('Unused For'),
	strModified: _('Changed'),
	strUploaded: _('Stored'),
	strUserName: _('Name'),
	strDocumentNumber: _('Documents'),

	strAnalytics: _('Analytics'),
	strMemoryGraph: _('Memory'),
	strCpuGraph: _('Processor'),
	strNetGraph: _('Network'),

	strServerAudit: _('Server Audit'),
	strServerAuditStatus: _('Status'),
	strServerAuditDetails: _('Help'),
	strServerAuditNoIssues: _('No issues found'),

	strOverview: _('Overview'),
	strAbout: _('About'),

	strHistory: _('History'),
	strRefresh: _('Refresh'),
	strDocuments: _('Documents'),
	strExpired: _('Closed'),

	strLog: _('Log'),
	strRefreshLog: _('Refresh'),
	strSetLogLevels: _('Set Log Levels'),
	strChannelFilter: _('Channel'),
	strChannelFilterNone: _('All'),
	strLogLevels: _('Log Levels'),
	strCloseModal: _('Close'),
	strUpdateLogLevels: _('Save'),

	strSettings: _('Settings'),
	strShutdown: _('Shut Down Server'),
	strVersionInfo: _('Version'),
	strMemoryStatsCachesize: _('Memory values to keep'),
	strMemoryStatsInterval: _('Time between memory values (ms)'),
	strCpuStatsCachesize: _('Processor values to keep'),
	strCpuStatsInterval: _('Time between processor values (ms)'),
	strLimitVirtMemMb: _('Most memory for a document (MB)'),
	strLimitStackMemKb: _('Most stack memory for a document (KB)'),
	strLimitFileSizeMb: _('Largest file to write (MB)'),
	strSave: _('Save'),
	strProductName: _('Document Server'),
};
