/** Which earlier versions the desktop app keeps. In a browser that is the matter of whoever runs the server. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import {
	readVersionSettings,
	VERSION_SETTINGS,
	type VersionSettings,
} from '../../../protocol/versionSettings';
import { checkbox, note, textField } from '../fields';
import type { SettingsSection } from '../sections';
import { readOwnFile, writeOwnFile } from './ownFiles';

let settings = readVersionSettings({});
let hasChanged = false;

const numbers: [name: 'most' | 'minutes' | 'megabytes', label: string, least: number][] = [
	['most', _('Maximum versions per document'), 1],
	['minutes', _('Minutes between kept versions'), 0],
	['megabytes', _('Maximum document size to version (MB)'), 1],
];

export const versionsSection: SettingsSection = {
	id: 'version-history',
	title: _('Version History'),
	isOffered: ({ variables }) => variables.desktopApp === 'true',
	async make(page) {
		settings = readVersionSettings(await readOwnFile<VersionSettings>(page, VERSION_SETTINGS));
		hasChanged = false;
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
			</div>
		);
	},
	async save({ server, saved }) {
		if (!hasChanged) return;
		await writeOwnFile(server, VERSION_SETTINGS, settings);
		hasChanged = false;
		saved.documentSettings = true;
	},
};
