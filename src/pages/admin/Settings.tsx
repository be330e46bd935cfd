/** How the server measures itself, what it allows, and its end. */

import { _, _n } from '../../core/translate';
import { h } from '../../dom/markup';
import {
	consoleSettings,
	consoleVersion,
	openDocuments,
	setSettings,
	shutdown,
} from '../../protocol/console';
import { ask } from '../kit/ask';
import { AdminSocket } from './AdminSocket';
import { makeTabs, showPage } from './frame';
import { l10nstrings as l10n } from './labels';

/**
 * The label, the id and the name of an input. The id is also the key of the setting in the
 * messages, both ways.
 */
const fields = [
	[l10n.strMemoryStatsCachesize, 'mem_stats_size', 'Memory Stats Size'],
	[l10n.strMemoryStatsInterval, 'mem_stats_interval', 'Memory Stats Interval'],
	[l10n.strCpuStatsCachesize, 'cpu_stats_size', 'Cpu Stats Size'],
	[l10n.strCpuStatsInterval, 'cpu_stats_interval', 'Cpu Stats Interval'],
	[l10n.strLimitVirtMemMb, 'limit_virt_mem_mb', 'Max Document Virtual Memory MB'],
	[l10n.strLimitStackMemKb, 'limit_stack_mem_kb', 'Max Document Stack Memory Kb'],
	[l10n.strLimitFileSizeMb, 'limit_file_size_mb', 'Max File Write Size Mb'],
];

/**
 * Asks for the documents only to know how many people a shutdown would hit.
 */
export function Settings(host: string): void {
	const socket = new AdminSocket(host, ['settings', 'version', 'subscribe documents', 'documents']);
	// In the order of `fields`, by whose index the form places them. The browser holds back a
	// submission while one is empty or below 0.
	const inputs = fields.map(
		([, id, name]) => (<input type="number" min="0" required id={id} name={name} />) as HTMLInputElement,
	);
	const saved = (<span role="status" />) as HTMLElement;
	/** Until the server answers with those that hold. */
	let isSaving = false;
	const save = (event: Event) => {
		event.preventDefault();
		saved.textContent = '';
		// `send` gives false while the line is closed, so a save that never left isn't confirmed
		// by a later answer. All fields go along, changed or not.
		isSaving = socket.send(setSettings.write(Object.fromEntries(inputs.map(({ id, value }) => [id, value]))));
	};
	let people = 0;
	// The number in the question is that of the last list of documents, 0 before the first one.
	const end = async () => {
		const question = _n(
			'End the server? %n person works on it just now.',
			'End the server? %n people work on it just now.',
			people,
		);
		if (await ask(question)) socket.send(shutdown);
	};
	// The order is that of the three texts of the version answer below. The first two stand under
	// the product's name, the third under the engine's.
	const texts = ['vexawsd-version', 'vexawsd-buildconfig', 'qfkit-buildconfig'].map(
		(id) => (<p id={id} />) as HTMLElement,
	);
	showPage(
		'settingsmenu',
		l10n.strSettings,
		<div class="row">
			<h1>{l10n.strSettings}</h1>
			<span class="space" />
			<button type="button" id="btnShutdown" class="danger" onClick={end}>
				{l10n.strShutdown}
			</button>
		</div>,
		makeTabs([
			{ id: 'button-opview', label: l10n.strSettings, view: 'opview' },
			{ id: 'button-versionview', label: l10n.strVersionInfo, view: 'versionview' },
		]),
		<div id="opview" class="mtabs">
			<form id="admin_settings" onSubmit={save}>
				{fields.map(([label, id], i) => [<label for={id}>{label}</label>, inputs[i]])}
				<button type="submit" class="primary">
					{l10n.strSave}
				</button>
				{saved}
			</form>
		</div>,
		<div id="versionview" class="mtabs">
			<h2>{l10n.strProductName}</h2>
			{texts.slice(0, 2)}
			<h2>Orvane Zidevo Engine</h2>
			{texts[2]}
		</div>,
	);
	socket.on(consoleSettings, (settings) => {
		// Settings also come at each connection, and they overwrite what has been typed but not
		// saved. A setting that isn't in the answer leaves its field empty.
		for (const input of inputs) input.value = settings[input.id] ?? '';
		// Only an answer after a sent save counts as its confirmation, not the one to the question
		// asked on connecting. The mark is then taken back, so later answers don't confirm again.
		if (isSaving) saved.textContent = _('Settings saved');
		isSaving = false;
	});
	socket.on(consoleVersion, ({ server, serverBuild, engineBuild }) => {
		for (const [i, text] of [server, serverBuild, engineBuild].entries()) texts[i].textContent = text;
	});
	socket.on(openDocuments, (records) => {
		// Counts names, not views: Ann in two documents is one person.
		people = new Set(records.flatMap(({ users }) => users)).size;
	});
	socket.connect();
}
