/** The server's log, and what is to be in it. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { consoleLog, type LogLine, logLevels, setLogLevels } from '../../protocol/console';
import { AdminSocket } from './AdminSocket';
import { showPage } from './frame';
import { l10nstrings as l10n } from './labels';

/**
 * Keeps the last log in `known`, so that choosing another channel filters it here without asking
 * the server. A new log comes at each connection and when the refresh button asks for it.
 */
export function Log(host: string): void {
	let known: LogLine[] = [];
	const socket = new AdminSocket(host, ['loglevels', 'log']);
	const lines = (<textarea id="log-lines" readonly aria-label={l10n.strLog} />) as HTMLTextAreaElement;
	const filter = (
		<select id="log-channel-filter" onChange={() => show()}>
			<option value="">{l10n.strChannelFilterNone}</option>
		</select>
	) as HTMLSelectElement;
	const show = () => {
		// The first option has an empty value, which lets every line through.
		const shown = known.filter(({ channel }) => !filter.value || channel === filter.value);
		lines.value = shown.map(({ time, channel, text }) => `${time} ${channel} ${text}`).join('\n');
		// Goes to the end, where the last lines are. The browser cuts the value down to the
		// furthest possible position.
		lines.scrollTop = lines.scrollHeight;
	};
	const form = (
		<form
			id="form-channel-list"
			onSubmit={(event) => {
				// Without this the browser would submit the form itself and leave the page.
				event.preventDefault();
				// The selects bear the names of their channels, so the form data is already a
				// record from channel to level. Closing the dialog doesn't wait for an answer.
				socket.send(setLogLevels.write(Object.fromEntries(new FormData(form)) as Record<string, string>));
				modal.close();
			}}
		/>
	) as HTMLFormElement;
	const modal = makeModal(form);
	showPage(
		'log',
		l10n.strLog,
		<h1>{l10n.strLog}</h1>,
		<div class="row">
			<label for="log-channel-filter">{l10n.strChannelFilter}</label>
			{filter}
			<span class="space" />
			<button type="button" id="refresh-log" onClick={() => socket.send('log')}>
				{l10n.strRefreshLog}
			</button>
			<button type="button" id="button-open-log-list-modal" onClick={() => modal.showModal()}>
				{l10n.strSetLogLevels}
			</button>
		</div>,
		lines,
		modal,
	);
	socket.on(consoleLog, (log) => {
		known = log;
		show();
	});
	socket.on(logLevels, (levels) => {
		// Replacing the options loses the choice, so it is kept here and set again below. The
		// first option, the one for no filter, is carried over, as it isn't among the channels.
		const { value } = filter;
		const [all] = filter.options;
		filter.replaceChildren(all, ...Object.keys(levels).map((name) => new Option(name, name)));
		filter.value = value;
		// The choices are built anew from what the server reports, so one that was changed but not
		// sent is lost when levels arrive.
		form.replaceChildren(...Object.entries(levels).map(makeChoice));
	});
	socket.connect();
}

/** A click beside it closes it, too. */
function makeModal(form: HTMLElement): HTMLDialogElement {
	// The submit button stands outside the form and reaches it by the id "form-channel-list", so
	// the two must agree.
	const modal = (
		<dialog id="channel-list-modal" aria-labelledby="log-levels-title">
			<div class="card">
				<h2 id="log-levels-title">{l10n.strLogLevels}</h2>
				{form}
				<p class="row end">
					<button type="button" onClick={() => modal.close()}>
						{l10n.strCloseModal}
					</button>
					<button type="submit" form="form-channel-list" id="update-log-levels" class="primary">
						{l10n.strUpdateLogLevels}
					</button>
				</p>
			</div>
		</dialog>
	) as HTMLDialogElement;
	// A click on the backdrop has the dialog itself as its target, one on the card an element
	// within.
	modal.addEventListener('click', ({ target }) => target === modal && modal.close());
	return modal;
}

/**
 * The channel is the `name` of the select, under which the submitted form data lists the level.
 */
function makeChoice([channel, level]: [channel: string, level: string]): HTMLElement {
	const choice = (
		<select name={channel} id={`level-${channel}`}>
			<option value="information">{_('Everything')}</option>
			<option value="none">{_('Nothing')}</option>
		</select>
	) as HTMLSelectElement;
	// Set once the options are there, since a select only takes a value that one of them has.
	choice.value = level;
	return (
		<div class="row">
			<label for={choice.id}>{channel}</label>
			{choice}
		</div>
	) as HTMLElement;
}
