/** Which earlier versions the desktop app keeps. In a browser that is the matter of whoever runs the server. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import {
	readVersionSettings,
	VERSION_SETTINGS,
	type VersionSettings,
} from '../../../protocol/versionSettings';
import { ask } from '../../kit/ask';
import { checkbox, note, textField } from '../fields';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import type { SettingsSection } from '../sections';
import { createButton } from './fileSection';
import { readOwnFile, writeOwnFile } from './ownFiles';

/**
 * Holds valid settings before make has run, since an empty object goes through the same reader as
 * a stored file.
 */
let settings = readVersionSettings({});
let hasChanged = false;

/**
 * One number field per row, in this order. `least` becomes the `min` attribute of the input and
 * doesn't limit what is typed by itself.
 */
const numbers: [name: Exclude<keyof VersionSettings, 'isKept'>, label: string, least: number][] = [
	['most', _('Maximum versions per document'), 1],
	['minutes', _('Minutes between kept versions'), 0],
	['megabytes', _('Maximum document size to version (MB)'), 1],
	['megabytesOfAll', _('Maximum storage for versions (MB)'), 1],
];

/** The bytes that the versions of all documents take. With `most`, older ones are deleted until no more are left. */
async function sizeOfAll({ variables }: SharedSettingsPage, most?: number): Promise<number> {
	const address = `${variables.serviceRoot}/browser/dist/kept-versions`;
	// Compares with undefined because 0 is a real limit: it deletes everything. Without a limit
	// the request just asks for the size; with one, given in bytes, it is a POST because it
	// changes what is stored.
	const answer = await (most === undefined
		? fetch(address)
		: fetch(`${address}?most=${most}`, { method: 'POST' }));
	// fetch doesn't reject on an HTTP error, so without this an error page would be parsed as a
	// size.
	if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
	return answer.json();
}

/**
 * Counts a megabyte as 1,000,000 bytes, as save does: 1,500,000 becomes 1.5 MB in English.
 */
const readable = (bytes: number) =>
	(bytes / 1e6).toLocaleString(String.locale, { style: 'unit', unit: 'megabyte', maximumFractionDigits: 1 });

async function makeStorage(page: SharedSettingsPage): Promise<HTMLElement> {
	const size = (<span role="status" />) as HTMLElement;
	const show = (bytes: number) => {
		size.textContent = `${readable(bytes)} ${_('in use for all documents.')}`;
	};
	// Works at once after the question, without waiting for the settings to be saved. The answer
	// to the deletion is the new size, so the text beside the button is up to date without a
	// second request.
	const button = createButton('delete-versions', _('Delete all versions'), async () => {
		if (!(await ask(_('Delete all kept versions of all documents from this computer?')))) return;
		try {
			show(await sizeOfAll(page, 0));
		} catch {
			size.textContent = _('Something went wrong while deleting the file. Please try refreshing the page.');
		}
	});
	button.title = _('Delete all kept versions of all documents from this computer');
	// Awaited before the row is returned, so it never appears without a size. A failure here isn't
	// caught and makes the whole section fail to build.
	show(await sizeOfAll(page));
	return (
		<div class="setting">
			{button}
			{size}
		</div>
	) as HTMLElement;
}

export const versionsSection: SettingsSection = {
	id: 'version-history',
	title: _('Version History'),
	isOffered: ({ variables }) => variables.desktopApp === 'true',
	async make(page) {
		// Reads the stored file again each time the section is made, which drops changes that were
		// not saved.
		settings = readVersionSettings(await readOwnFile<VersionSettings>(page, VERSION_SETTINGS));
		hasChanged = false;
		// Replaces the settings as a whole and sends the result through the reader again, so save
		// finds what the reader made of the input, not the raw input.
		const change = (changed: Partial<VersionSettings>) => {
			// An emptied field is as usual again.
			settings = readVersionSettings({ ...settings, ...changed });
			hasChanged = true;
		};
		return (
			<div>
				{note(
					_(
						'Copies of your documents are kept on this computer as you save, so you can go back to an earlier version.',
					),
				)}
				{checkbox('versions-kept', _('Keep versions of my documents'), settings.isKept, (isKept) =>
					change({ isKept }),
				)}
				{numbers.map(([name, label, least]) =>
					textField(
						`versions-${name}`,
						label,
						String(settings[name]),
						(value) => change({ [name]: value ? Number(value) : undefined }),
						{ type: 'number', min: String(least) },
					),
				)}
				{await makeStorage(page)}
			</div>
		);
	},
	async save(page) {
		if (!hasChanged) return;
		const { server, saved } = page;
		// The field is in megabytes, the server counts in bytes: 500 becomes 500,000,000.
		const most = settings.megabytesOfAll * 1e6;
		// With a limit of 100 MB and 130,500,000 bytes in use, 30,500,000 are too many, and the
		// question speaks of 30.5 MB. Zero or less means that everything fits and nobody is asked.
		const excess = (await sizeOfAll(page)) - most;
		if (excess > 0) {
			const question = _(
				'The new storage limit is below the storage in use. At least %1 of kept versions will be deleted. Continue?',
			);
			// Saying no ends the save before anything is deleted or written. `hasChanged` stays
			// true, so the next save asks again.
			if (!(await ask(question.replace('%1', readable(excess))))) return false;
			await sizeOfAll(page, most);
		}
		// Written after the deletion: if that fails, the lower limit isn't stored either, and the
		// change is still pending.
		await writeOwnFile(server, VERSION_SETTINGS, settings);
		hasChanged = false;
		saved.documentSettings = true;
	},
};
