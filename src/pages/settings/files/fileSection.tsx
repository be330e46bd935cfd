/** Files that come along to every document. They are stored and deleted when everything is saved. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { SharedFile } from '../SettingsServer';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import type { SettingsSection } from '../sections';

/**
 * The texts and element ids of one section. The ids have to differ between sections that stand on
 * the same page.
 */
export interface ConfigSection {
	id: string;
	sectionTitle: string;
	sectionDesc: string;
	listId: string;
	inputId: string;
	/** ".bau" */
	fileAccept: string;
	buttonId: string;
	buttonText: string;
}

/** A file as people know it. */
export const nameOf = ({ uri }: SharedFile): string => decodeURIComponent(uri.split('/').at(-1)!);

/**
 * The explicit type keeps a click from submitting a form around the button, which is what a button
 * without one does.
 */
export function createButton(id: string, text: string, onClick?: () => void): HTMLButtonElement {
	return (
		<button type="button" id={id} class="text-button" onClick={onClick}>
			<span>{text}</span>
		</button>
	) as HTMLButtonElement;
}

export function createConfigSection({ sectionDesc, ...config }: ConfigSection): HTMLElement {
	const { listId, inputId, fileAccept, buttonId, buttonText } = config;
	// The input itself is hidden; the button below passes its click on, which opens the file
	// chooser.
	const input = (<input type="file" id={inputId} accept={fileAccept} hidden />) as HTMLInputElement;
	return (
		<div>
			<p class="note">{sectionDesc}</p>
			<ul id={listId} class="files" />
			{input}
			{createButton(buttonId, buttonText, () => input.click())}
			<p role="alert" />
		</div>
	) as HTMLElement;
}

/** `check` gives what is wrong with a file. */
export function fileSection(
	group: string,
	config: ConfigSection,
	check: (file: File) => Promise<string | undefined> = async () => undefined,
): SettingsSection {
	// These three live as long as the section does. `stored` is what the page knows of, `added`
	// and `removed` are what save still has to do. `added` goes by name, so a second file of the
	// same name replaces the first; `removed` goes by object, so its members must come from
	// `stored`.
	let stored: SharedFile[] = [];
	const added = new Map<string, File>();
	const removed = new Set<SharedFile>();

	const show = (element: HTMLElement) => {
		const row = (name: string, remove: () => void) =>
			(
				<li>
					{name}
					<button
						type="button"
						class="remove"
						aria-label={_('Delete {0}').replace('{0}', () => name)}
						onClick={() => {
							// Changes what is to be done, then builds the list anew from it. The
							// server hears of it when save runs.
							remove();
							show(element);
						}}
					/>
				</li>
			) as HTMLElement;
		// A stored file gives way to an added one of the same name, so a replacement shows one row
		// instead of two. Deleting that row brings the stored file back into the list.
		const kept = stored.filter((file) => !removed.has(file) && !added.has(nameOf(file)));
		element
			.querySelector('ul')!
			.replaceChildren(
				...kept.map((file) => row(nameOf(file), () => removed.add(file))),
				...[...added.keys()].map((name) => row(name, () => added.delete(name))),
			);
	};

	return {
		id: config.id,
		title: config.sectionTitle,
		async make({ files }) {
			stored = files[group] ?? [];
			const element = createConfigSection(config);
			const input = element.querySelector('input')!;
			input.addEventListener('change', async () => {
				const alert = element.querySelector('[role="alert"]')!;
				alert.textContent = '';
				for (const file of input.files ?? []) {
					// `accept` merely guides the chooser, so the ending is tested here too. The
					// name is lowered first: "Notes.BAU" fits ".bau". `fileAccept` itself must
					// therefore be in lower case.
					const failure = file.name.toLowerCase().endsWith(config.fileAccept)
						? await check(file)
						: _('Something went wrong while uploading the file. Please try again.');
					// One bad file doesn't hold up the others. If several fail, the message of the
					// last one stays.
					if (failure) alert.textContent = failure;
					else added.set(file.name, file);
				}
				// Comes after the loop because it drops the chosen files. It lets the same file be
				// chosen again and still raise a change event.
				input.value = '';
				show(element);
			});
			show(element);
			return element;
		},
		save: (page) => saveFiles(page, group, added, removed),
	};
}

async function saveFiles(
	{ server, saved }: SharedSettingsPage,
	group: string,
	added: Map<string, File>,
	removed: Set<SharedFile>,
): Promise<void> {
	// Set before the first request, so it holds even when a later one fails halfway.
	if (added.size || removed.size) saved.documentSettings = true;
	for (const file of removed) {
		await server.ask('deleteSharedConfig', { uri: file.uri }).catch(() => {
			throw new Error(_('Something went wrong while deleting the file. Please try refreshing the page.'));
		});
		// Each entry leaves as soon as the server has taken it. After a failure the next save goes
		// on with the rest rather than repeating what is done. Removing the present entry doesn't
		// disturb the loop over a Set or a Map.
		removed.delete(file);
	}
	for (const [name, file] of added) {
		const answer = await server.request('uploadSettings', { group, file });
		if (!answer.ok) {
			// The server's own words are shown if it sent some, and the general message if its
			// answer was empty.
			const reason = await answer.text();
			throw new Error(reason || _('Something went wrong while uploading the file. Please try again.'));
		}
		added.delete(name);
	}
}
