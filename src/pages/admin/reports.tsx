/** What the server finds about itself, and which documents there were. */

import { h } from '../../dom/markup';
import { consoleAudit, consoleHistory } from '../../protocol/console';
import { fillTable } from '../kit/fillTable';
import { AdminSocket } from './AdminSocket';
import { showPage } from './frame';
import { l10nstrings as l10n } from './labels';

export function ServerAudit(host: string): void {
	const body = (<tbody id="server-audit-body" />) as HTMLElement;
	const empty = (<p id="server-audit-empty">{l10n.strServerAuditNoIssues}</p>) as HTMLElement;
	showPage(
		'audit',
		l10n.strServerAudit,
		<h1>{l10n.strServerAudit}</h1>,
		<table>
			<thead>
				<tr>
					<th scope="col">{l10n.strServerAuditStatus}</th>
					<th scope="col">{l10n.strServerAuditDetails}</th>
				</tr>
			</thead>
			{body}
		</table>,
		empty,
	);
	const socket = new AdminSocket(host, ['audit']);
	socket.on(consoleAudit, (findings) => {
		fillTable(
			body,
			findings.map(({ status, details }) => [status, details]),
		);
		empty.hidden = findings.length > 0;
	});
	socket.connect();
}

export function History(host: string): void {
	const [open, closed] = ['open-documents', 'closed-documents'].map(
		(id) => (<textarea id={id} rows={10} readonly />) as HTMLTextAreaElement,
	);
	const socket = new AdminSocket(host, ['history']);
	showPage(
		'history',
		l10n.strHistory,
		<h1>{l10n.strHistory}</h1>,
		<p class="row end">
			<button type="button" id="refreshHistory" onClick={() => socket.send('history')}>
				{l10n.strRefresh}
			</button>
		</p>,
		<div id="json-doc">
			<label for={open.id}>{l10n.strDocuments}</label>
			{open}
		</div>,
		<div id="json-ex-doc">
			<label for={closed.id}>{l10n.strExpired}</label>
			{closed}
		</div>,
	);
	socket.on(consoleHistory, ({ documents, expired }) => {
		open.value = JSON.stringify(documents, null, '\t');
		closed.value = JSON.stringify(expired, null, '\t');
	});
	socket.connect();
}
