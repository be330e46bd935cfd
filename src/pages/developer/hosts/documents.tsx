/** `documents.html`: the documents of the test storage, each with a link that opens it as a host does. */

import '../../kit/look';
import './hosts.css';
import { h } from '../../../dom/markup';
import type { DocumentEntry, DocumentList } from '../../../protocol/storage';
import { publish } from '../publish';
import { ask, documentsUrl, fetchDocuments, serverRoot } from './testStorage';

const USER_KEY = 'documents.html userid';

/** The path of each, below that of the server. */
const serverPages = [
	['Admin console', '/browser/dist/admin/admin.html'],
	['Metrics', '/vexa/getMetrics'],
	['Capabilities', '/hosting/capabilities'],
	['Discovery', '/hosting/discovery'],
	['Alive', '/livez?verbose'],
	['Ready', '/readyz?verbose'],
];

const toggles = [
	['readonly', 'read only', 'read only'],
	['postMessage', 'frame', 'in a frame that talks postMessage'],
	['vector', 'vector', 'with vector rendering'],
	['interactivepreview', 'preview', 'interactive preview'],
] as const;

type RowOptions = Record<(typeof toggles)[number][0], boolean>;

const elementOf = <Type extends HTMLElement>(id: string) => document.getElementById(id) as Type;
const userField = elementOf<HTMLInputElement>('userid');

/** Each makes the link of its row anew. */
const rowUpdaters: (() => void)[] = [];

const currentUser = () => userField.value.trim();

function launchUrl(path: string, options: RowOptions): string {
	const [file, user] = [path, currentUser()].map(encodeURIComponent);
	return [
		`${options.postMessage ? 'framed.doc.html' : 'debug.html'}?file_path=${file}`,
		user && `&userid=${user}&ownerid=${user}`,
		options.readonly && '&permission=readonly',
		options.vector && '&vector=true',
		options.interactivepreview && '&interactivepreview=true',
	]
		.filter(Boolean)
		.join('');
}

function describeSize(bytes: number): string {
	if (bytes >= 1_048_576) return `${(bytes / 1_048_576).toFixed(1)} MB`;
	return bytes >= 1024 ? `${Math.round(bytes / 1024)} kB` : `${bytes} bytes`;
}

function toggleButton(label: string, name: string, onToggle: (isOn: boolean) => void): HTMLElement {
	const button = (
		<button type="button" aria-label={name} aria-pressed="false">
			{label}
		</button>
	) as HTMLElement;
	button.addEventListener('click', () => {
		const isOn = button.getAttribute('aria-pressed') !== 'true';
		button.setAttribute('aria-pressed', String(isOn));
		onToggle(isOn);
	});
	return button;
}

function documentRow({ name, path, size }: DocumentEntry, kind: string): HTMLElement {
	const options: RowOptions = {
		readonly: false,
		postMessage: false,
		vector: false,
		interactivepreview: false,
	};
	const link = (
		<a href={launchUrl(path, options)} target="_blank" rel="noopener">
			{name}
		</a>
	) as HTMLAnchorElement;
	const update = () => {
		link.href = launchUrl(path, options);
	};
	rowUpdaters.push(update);
	const buttons = toggles.map(([option, label, description]) =>
		toggleButton(label, `Open ${name} ${description}`, (isOn) => {
			options[option] = isOn;
			update();
		}),
	);
	return (
		<tr>
			<td>{link}</td>
			<td class="kind">{kind}</td>
			<td class="size">{describeSize(size)}</td>
			<td class="toggles">{buttons}</td>
		</tr>
	) as HTMLElement;
}

function listDocuments({ samples, uploaded }: DocumentList): void {
	rowUpdaters.length = 0;
	elementOf('documents').replaceChildren(
		...samples.map((entry) => documentRow(entry, 'test document')),
		...uploaded.map((entry) => documentRow(entry, 'opened earlier')),
	);
	elementOf('documentsTable').hidden = !samples.length && !uploaded.length;
	elementOf('documentsHint').textContent = samples.length
		? ''
		: 'This server has no test documents. Build them with "make build-samples".';
}

function showMessage(text: string, isError = false): void {
	const message = elementOf('message');
	message.textContent = text;
	message.classList.toggle('error', isError);
}

async function loadDocuments(): Promise<void> {
	try {
		listDocuments(await fetchDocuments());
	} catch (error) {
		const reason = (error as Error).message;
		const hint = 'This page needs a server built with --enable-debug.';
		showMessage(`Could not list the documents: ${reason}. ${hint}`, true);
	}
}

async function upload(chooser: HTMLInputElement): Promise<void> {
	const [file] = chooser.files ?? [];
	if (!file) return;
	// So that the same file can be chosen again.
	chooser.value = '';
	showMessage(`Uploading ${file.name} ...`);
	const body = new FormData();
	body.append('file', file);
	try {
		await ask(documentsUrl(), { method: 'POST', body });
		showMessage('');
		await loadDocuments();
	} catch (error) {
		showMessage(`Could not upload the document: ${(error as Error).message}`, true);
	}
}

function storedUser(): string {
	try {
		return localStorage.getItem(USER_KEY) ?? 'dev';
	} catch {
		return 'dev';
	}
}

function takeUser(): void {
	try {
		localStorage.setItem(USER_KEY, currentUser());
	} catch {
		// It still holds for this page.
	}
	for (const update of rowUpdaters) update();
}

function listServerPages(): void {
	const root = serverRoot(location.pathname);
	elementOf('server').append(
		...serverPages.map(([label, path]) => (
			<li>
				<a href={root + path} target="_blank" rel="noopener">
					<span class="name">{label}</span> <span class="detail">{path}</span>
				</a>
			</li>
		)),
	);
}

publish({
	currentUser,
	describeSize,
	documentRow,
	documentsUrl,
	launchUrl,
	listDocuments,
	loadDocuments,
	toggleButton,
});

userField.value = storedUser();
userField.addEventListener('input', takeUser);
const chooser = elementOf<HTMLInputElement>('upload');
chooser.addEventListener('change', () => upload(chooser));
elementOf('refresh').addEventListener('click', loadDocuments);
window.addEventListener('pageshow', ({ persisted }) => {
	if (!persisted) return;
	showMessage('');
	loadDocuments();
});
listServerPages();
loadDocuments();
