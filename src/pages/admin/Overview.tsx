/** Who works in what, and how the server bears it. */

import { _, _n } from '../../core/translate';
import { h } from '../../dom/markup';
import { type OpenDocumentRecord, openDocuments, series, subscribe, uptime } from '../../protocol/console';
import { ask } from '../kit/ask';
import { fillTable } from '../kit/fillTable';
import { AdminSocket } from './AdminSocket';
import { formatKilobytes, formatSeconds } from './figures';
import { showPage } from './frame';
import { l10nstrings as l10n } from './labels';

/**
 * The label and the id of the element that shows the figure. The handlers below find it by that
 * id, so a change here needs one there.
 */
const counters = [
	[l10n.strUsersOnline, 'active_users_count'],
	[l10n.strDocumentsOpen, 'active_docs_count'],
	[l10n.strMemoryConsumed, 'mem_consumed'],
	[l10n.strSentBytes, 'sent_bytes'],
	[l10n.strRecvBytes, 'recv_bytes'],
	[l10n.strServerUptime, 'uptime'],
];

/**
 * Builds the page first and connects last: the handlers look up the counters in the document,
 * which must be there when the first answer comes.
 */
export function Overview(host: string): void {
	const doclist = (<tbody id="doclist" />) as HTMLElement;
	const userlist = (<tbody id="userlist" />) as HTMLElement;
	// In the same order as `tabs` below, since `show` pairs the two by index.
	const views = [
		<div id="tab-content-documents-opened">
			<table id="docview">
				{heads([
					...['', l10n.strWopihost, l10n.strViewers, l10n.strPid, l10n.strDocument, l10n.strMemoryConsumed],
					...[l10n.strElapsedTime, l10n.strIdleTime, l10n.strModified, l10n.strUploaded],
				])}
				{doclist}
			</table>
		</div>,
		<div id="tab-content-users-online">
			<table id="userview">
				{heads([l10n.strWopihost, l10n.strUserName, l10n.strDocumentNumber])}
				{userlist}
			</table>
		</div>,
	] as HTMLElement[];
	const tabs = [
		['tab-documents-open', l10n.strDocumentsOpen],
		['tab-users-online', l10n.strUsersOnline],
	].map(
		([id, label], i) =>
			(
				<li id={id}>
					<button type="button" onClick={() => show(i)}>
						{label}
					</button>
				</li>
			) as HTMLElement,
	);
	let people: [host: string, name: string, documents: number][] = [];
	// Fills the table of users only while its tab is open and empties it otherwise. `show` calls
	// it after switching, so the rows come back from `people` without a question to the server.
	const showPeople = () => fillTable(userlist, views[1].hidden ? [] : people);
	const show = (shown: number) => {
		for (const [i, tab] of tabs.entries()) {
			views[i].hidden = i !== shown;
			tab.className = i === shown ? 'is-active' : '';
			tab.firstElementChild!.ariaPressed = String(i === shown);
		}
		showPeople();
	};
	// Called before the page is shown, so that just one view is visible from the start.
	show(0);
	showPage(
		'overwiew',
		l10n.strDashboard,
		<h1>{l10n.strDashboard}</h1>,
		<dl class="counters">
			{counters.map(([label, id]) => (
				<div>
					<dt>{label}</dt>
					<dd id={id}>0</dd>
				</div>
			))}
		</dl>,
		<ul class="tabs">{tabs}</ul>,
		views,
	);

	const topics = ['documents', 'mem_stats', 'sent_activity', 'recv_activity'];
	// Subscribes first and then asks for each topic once, so that there are figures before the
	// first change. The uptime isn't subscribed to: one answer per connection is enough, as its
	// clock runs on here.
	const socket = new AdminSocket(host, [subscribe.write(topics.join(' ')), ...topics, 'uptime']);
	const tell = (id: string, text: string | number) => {
		document.getElementById(id)!.textContent = String(text);
	};
	socket.on(openDocuments, (records) => {
		showDocuments(doclist, records, (line) => socket.send(line));
		// Counts by host and name together, so an Ann on each of two hosts is two people. The line
		// break keeps the two parts of the key apart.
		const byName = new Map<string, (typeof people)[number]>();
		for (const { host, users } of records) {
			for (const name of users) {
				// Someone not yet met starts at 0. Ann in two documents of one host goes from 0 to
				// 1 to 2 and stays a single row. A name listed twice in the same document counts
				// twice.
				const [, , count] = byName.get(`${host}\n${name}`) ?? [host, name, 0];
				byName.set(`${host}\n${name}`, [host, name, count + 1]);
			}
		}
		people = [...byName.values()];
		showPeople();
		tell('active_docs_count', records.length);
		tell('active_users_count', people.length);
	});
	// The last value is the latest. An empty series shows as 0.
	socket.on(series.mem_stats, (values) => tell('mem_consumed', formatKilobytes(values.at(-1) ?? 0)));
	// Makes a handler for a counter of bytes: a last value of 2048 is divided by 1024 and shown as
	// 2 kilobytes per second.
	const showLatest = (id: string) => (values: number[]) =>
		tell(id, `${formatKilobytes((values.at(-1) ?? 0) / 1024)}/s`);
	socket.on(series.sent_activity, showLatest('sent_bytes'));
	socket.on(series.recv_activity, showLatest('recv_bytes'));
	// Puts in an element instead of text, since the clock needs its `data-since` to go on.
	socket.on(uptime, (seconds) => document.getElementById('uptime')!.replaceChildren(runningTime(seconds)));
	socket.connect();
	// One timer moves all clocks on the page, those in the table of documents too.
	setInterval(letTimesRun, 1000);
}

/** Goes on while people look at it. */
function runningTime(seconds: number): HTMLElement {
	// Keeps the moment of the start by this computer's clock, not the duration. With 40 seconds
	// given at 1000, `data-since` is 960, and at 1005 the clock shows 45.
	return (
		<span class="running-time" data-since={Date.now() / 1000 - seconds}>
			{formatSeconds(seconds)}
		</span>
	) as HTMLElement;
}

/**
 * Works out each time from its start rather than adding a second, so late or skipped ticks add no
 * error.
 */
function letTimesRun(): void {
	for (const time of document.querySelectorAll<HTMLElement>('.running-time')) {
		time.textContent = formatSeconds(Date.now() / 1000 - Number(time.dataset.since));
	}
}

/**
 * An empty label makes a plain cell, so the column of close buttons has no empty header.
 */
function heads(labels: readonly string[]): HTMLElement {
	return (
		<thead>
			<tr>{labels.map((label) => (label ? <th scope="col">{label}</th> : <td />))}</tr>
		</thead>
	) as HTMLElement;
}

function showDocuments(
	doclist: HTMLElement,
	records: readonly OpenDocumentRecord[],
	send: (line: string) => void,
): void {
	const write = (is: boolean) => (is ? _('Yes') : _('No'));
	// Filling the table puts new buttons in place of the old ones, so the focused one is
	// remembered here. It is false when the focus is elsewhere, which then stays untouched.
	const focused = doclist.contains(document.activeElement) && document.activeElement;
	fillTable(
		doclist,
		records.map(({ id, pid, host, users, name, memory, elapsed, idle, modified, uploaded }) => {
			const close = async () => {
				const question = _n(
					'Close "%1"? %n person has it open.',
					'Close "%1"? %n people have it open.',
					users.length,
				);
				// The name is put in by a function, because `replace` would read signs such as $&
				// in a plain string as patterns. Nothing is sent unless the question is answered
				// with yes.
				if (await ask(question.replace('%1', () => name))) send(`closedocument id=${id}`);
			};
			const label = _('Close %1').replace('%1', () => name);
			return [
				(<button type="button" class="close" value={id} aria-label={label} onClick={close} />) as HTMLElement,
				...[host, users.join(', '), pid, name, formatKilobytes(memory)],
				...[runningTime(elapsed), runningTime(idle), write(modified), write(uploaded)],
			];
		}),
	);
	if (!focused) return;
	const { value } = focused as HTMLButtonElement;
	// The value of a button is the id of its document, by which its successor is found even if the
	// rows have moved. If the document is gone, no button takes the focus.
	for (const button of doclist.querySelectorAll('button')) if (button.value === value) button.focus();
}
