/** Tells administrators how their server and this page are set up; `map.serverAuditDialog`. */

import { QFUtil } from '../../app/QFUtil';
import { type AuditEntry, app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { TreeViewEntry, TreeViewJSON } from '../../protocol/dialogs/trees';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import type { OpenedWindow } from '../jsdialog/events';
import { auditCodes } from './auditCodes';
import { ClientAuditor } from './ClientAuditor';
import './serverAudit.css';

type Severity = 'error' | 'warn' | 'ok';

/** Who doesn't see the icons hears these. */
const severities: Record<Severity, string> = { error: _('Alert'), warn: _('Warning'), ok: _('OK') };

const SETUP_TIME = 'info_setup_ms';
/** Milliseconds in which a document's container should be there. */
const LONGEST_SETUP = 3000;
/**
 * Known codes have priorities from 1 to 21, so a code without an entry in the table sorts behind
 * them.
 */
const UNKNOWN_PRIORITY = 100;

/**
 * Waits for the server's findings and offers administrators a snackbar when one of them is an
 * error. Opening it runs the page's own checks, turns both lists into rows and fires them at the
 * map as a dialog description; the callback then closes the window through the same map.
 */
export class ServerAuditDialog {
	readonly id = 'ServerAuditDialog';
	readonly errorCodes = auditCodes;
	/**
	 * Aborting this takes the listener off the map. A replaced dialog that kept it would answer
	 * the next findings along with its successor.
	 */
	private readonly lifetime = new AbortController();

	constructor(private readonly map: DocumentView) {
		map.on('receivedserveraudit', this.onServerAudit, this, this.lifetime.signal);
	}

	/** Newer findings bring a dialog of their own. */
	remove(): void {
		this.lifetime.abort();
	}

	onServerAudit(): void {
		// Only the server's findings count here, as those of the page are gathered in open().
		// Without any findings the result is undefined and nothing is shown.
		const hasAlerts = app.serverAudit?.some((entry) => this.isErrorEntry(entry));
		if (!hasAlerts || !app.isAdminUser) return;
		this.map.uiManager.showSnackbar(_('Check warnings of your server'), _('OPEN'), () => this.open());
	}

	// --- What a finding is worth

	isInfoEntry({ code }: AuditEntry): boolean {
		return code.startsWith('info_');
	}

	isWarnEntry({ status }: AuditEntry): boolean {
		return status === 'not_recommended';
	}

	/**
	 * Some statuses say how a check was passed, such as "ok_landlock", so the beginning decides.
	 */
	isOkEntry({ status }: AuditEntry): boolean {
		return status.startsWith('ok');
	}

	/**
	 * An error is whatever no other group claims: "slow", "none" and also a status this code has
	 * never heard of.
	 */
	isErrorEntry(entry: AuditEntry): boolean {
		return !this.isInfoEntry(entry) && !this.isWarnEntry(entry) && !this.isOkEntry(entry);
	}

	hasErrors(): boolean {
		return this.countErrors() > 0;
	}

	/**
	 * The page's findings are in app.clientAudit only after open() has put them there; until then
	 * the number covers the server alone. With "uncontained" from the server and "slow" for the
	 * proxy it is 2.
	 */
	countErrors(): number {
		const ofServer = app.serverAudit?.filter((entry) => this.isErrorEntry(entry)) ?? [];
		const ofClient = app.clientAudit?.filter(({ status }) => status !== 'ok') ?? [];
		return ofServer.length + ofClient.length;
	}

	// --- The window

	open(): void {
		// Has to come before getJSON(), whose summary counts these findings too.
		app.clientAudit = ClientAuditor.performClientAudit();
		const rows = [...this.getEntries(app.serverAudit), ...this.getEntries(app.clientAudit)];
		// A row no longer knows its finding, so its icon tells whether it is an alert.
		const isAlert = ({ columns }: TreeViewEntry) => columns?.[0].collapsed === iconOf('error');
		// Filtering keeps the order within both groups: the server's rows by priority, then the
		// page's rows by priority.
		const [alerts, others] = [rows.filter(isAlert), rows.filter((row) => !isAlert(row))];
		// describeRow() gives each row the number 0; the real one is known only now that the order
		// is final.
		const entries = [...alerts, ...others].map((entry, row) => ({ ...entry, row }));
		const event = window.mode.isSmallScreenDevice() ? 'mobilewizard' : 'jsdialog';
		this.map.fire(event, { data: this.getJSON(entries), callback: this.callback });
	}

	close(): void {
		if (window.mode.isSmallScreenDevice()) this.map.fire('closemobilewizard');
		else this.map.fire('jsdialog', { data: { id: this.id, jsontype: 'dialog', action: 'close' } });
	}

	/**
	 * An arrow function, because open() hands it over without its object and it still needs
	 * `this`.
	 */
	readonly callback: JSDialogCallback = (_objectType, eventType, object) => {
		if (eventType === 'response' || object.id === 'ok') this.close();
		return true;
	};

	/** Sorts the given list too. */
	getEntries(entries?: AuditEntry[]): TreeViewEntry[] {
		const priorityOf = ({ code }: AuditEntry) => this.errorCodes.get(code)?.priority ?? UNKNOWN_PRIORITY;
		// The array is sorted in place, so app.serverAudit itself has the new order afterwards.
		// Findings of equal priority keep their places.
		entries?.sort((a, b) => priorityOf(a) - priorityOf(b));
		// A finding without a description is left out instead of leaving a gap.
		return entries?.flatMap((entry) => this.describeEntry(entry) ?? []) ?? [];
	}

	private describeEntry(entry: AuditEntry): TreeViewEntry | undefined {
		const { code, status } = entry;
		const known = this.errorCodes.get(code);
		if (known) {
			const message = known.messages.get(status);
			const { linkText } = known;
			// Both a text and a page are needed. "contained" has a text but no page, so its last
			// column stays empty.
			const link = linkText && known.hasPage ? { text: linkText, link: pageAbout(code) } : undefined;
			return message === undefined ? undefined : describeRow(this.severityOf(entry), message, link);
		}
		if (code === SETUP_TIME) {
			// A function as the replacement keeps characters such as "$&" in the server's text
			// from being read as a pattern.
			const text = _('Document container started in {1} ms').replace('{1}', () => status);
			// 2999 is fine and 3000 is an alert. So is text that is no number, as a comparison
			// with NaN is false.
			return describeRow(Number.parseInt(status, 10) < LONGEST_SETUP ? 'ok' : 'error', text);
		}
		const kind = this.isInfoEntry(entry) ? 'info' : 'entry';
		app.console.warn(`Unknown server audit ${kind}: ${code}`);
		return undefined;
	}

	private severityOf(entry: AuditEntry): Severity {
		if (this.isErrorEntry(entry)) return 'error';
		return this.isWarnEntry(entry) ? 'warn' : 'ok';
	}

	getJSON(rows: TreeViewEntry[]): OpenedWindow {
		const { id } = this;
		const title = _('Server Audit');
		const list: TreeViewJSON = {
			id: 'auditlist',
			type: 'treelistbox',
			aria: { label: title },
			headers: [
				{ text: _('Status'), sortable: false },
				{ text: _('Help'), sortable: false },
			],
			entries: rows,
			enabled: rows.length > 0,
		};
		const count = this.countErrors();
		const summary: WidgetJSON = count
			? { id: 'auditerror', type: 'fixedtext', text: `${_('Alerts:')} ${count}` }
			: { id: 'auditsuccess', type: 'fixedtext', text: _('No issues found') };
		// The id "ok" ties several places together: the callback closes the window on it, and the
		// focus and the response below refer to it.
		const ok = { id: 'ok', type: 'pushbutton', text: _('OK'), has_default: true };
		const buttons = { id: `${id}-buttonbox`, type: 'buttonbox', layoutstyle: 'end', children: [ok] };
		return {
			id,
			dialogid: id,
			type: 'dialog',
			text: title,
			title,
			hasClose: true,
			jsontype: 'dialog',
			init_focus_id: 'ok',
			responses: [{ id: 'ok', response: 1 }],
			children: [
				{ id: `${id}-mainbox`, type: 'container', vertical: true, children: [list, summary, buttons] },
			],
		};
	}
}

/**
 * The row number is a placeholder that open() replaces. Without a link the third column is still
 * there, with empty text.
 */
function describeRow(
	severity: Severity,
	message: string,
	link: { text: string; link?: string } = { text: '' },
): TreeViewEntry {
	const icon = { collapsed: iconOf(severity), text: severities[severity] };
	return { row: 0, columns: [icon, { text: message }, link] };
}

/**
 * open() compares these names to find the alerts, so each severity needs a name of its own.
 */
function iconOf(severity: Severity): string {
	return `serveraudit${severity}.svg`;
}

function pageAbout(code: string): string {
	return QFUtil.getURL(`help/serverAudit.html#${code}`);
}
