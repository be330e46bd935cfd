/**
 * `debug.html`: opens a document of the test storage, and does for the editor what a host does. `documents.html` makes the
 * addresses of this page.
 */

import '../../kit/look';
import './hosts.css';
import { h } from '../../../dom/markup';
import { writeAccessToken } from '../../../protocol/storage';
import type { Envelope } from '../../../protocol/windowMessages/hostMessages';
import { publish } from '../publish';
import { editorAddress } from './editorAddress';
import { answerMention, describeMessage, post, readMessage } from './messages';
import * as pickers from './pickers';
import { pathInStorage, relativePath, resolvePath } from './testStorage';

const parameters = new URLSearchParams(location.search);
const frame = document.getElementById('vexaframe') as HTMLIFrameElement;
const form = document.getElementById('form') as HTMLFormElement;
const fieldOf = (name: string) => form.elements.namedItem(name) as HTMLInputElement;

const people = [
	...['Alexandra', 'Alison', 'Amanda', 'Amelia', 'Amy', 'Andrea', 'Angela', 'Anna', 'Audrey', 'Ava', 'Bella'],
	...['Bernadette', 'Carol', 'Caroline', 'Carolyn', 'John Doe', 'John Smith'],
];

function getMentionUserData() {
	return people.map((username) => ({ username, profile: new URL('documents.html', location.href).href }));
}

function constructWopiUrl(): string {
	const { address, fileName, isPreview } = editorAddress(new URL(location.href));
	showTitle(`${fileName} - Orvane Zidevo`);
	if (isPreview) {
		frame.width = '350';
		frame.height = '221';
		frame.removeAttribute('style');
	}
	return address;
}

function showTitle(title: string): void {
	document.title = title;
	frame.title = title;
}

function openedDocumentPath(): string {
	return parameters.get('file_path') || pathInStorage(parameters.get('WOPISrc') ?? '');
}

function openLinkedDocument(relative: string): void {
	const page = new URL(location.href);
	page.searchParams.delete('WOPISrc');
	page.searchParams.set('file_path', resolvePath(openedDocumentPath(), relative));
	window.open(page, '_blank');
}

/** By the message's id. */
const reactions: Record<string, (values: Record<string, unknown>) => void> = {
	App_LoadingStatus({ Status }) {
		if (Status === 'Document_Loaded') post({ MessageId: 'Host_PostmessageReady' });
	},
	Doc_Title({ Title }) {
		if (Title) showTitle(String(Title));
	},
	UI_GetPermanentLink: (values) => void pickers.openImportPicker(values),
	UI_OpenLinkedDocument({ RelativePath }) {
		if (RelativePath) openLinkedDocument(String(RelativePath));
	},
	UI_PickLinkedFile: (values) => void pickers.openSubdocumentPicker(values, openedDocumentPath()),
	UI_Mention({ type, text }) {
		if (type !== 'autocomplete' || typeof text !== 'string') return;
		const isMeant = ({ username }: { username: string }) =>
			username.toLowerCase().includes(text.toLowerCase());
		answerMention(getMentionUserData().filter(isMeant));
	},
};

function receivePostMessage(event: MessageEvent): void {
	const { origin, data } = event;
	// What went wrong in the frame shows here, too.
	if (origin === location.origin && typeof data?.name === 'string' && data.name.endsWith('Error')) throw data;
	const message = readMessage(event);
	if (!message) return;
	console.log(`==== debug.html receiveMessage: ${describeMessage(message)}`);
	const { MessageId, Values } = message;
	if (Object.hasOwn(reactions, MessageId)) reactions[MessageId]((Values ?? {}) as Record<string, unknown>);
}

publish({
	...pickers,
	constructWopiUrl,
	getMentionUserData,
	openedDocumentPath,
	openLinkedDocument,
	post: (message: Envelope) => post(message),
	receivePostMessage,
	relativePath,
	resolvePath,
});

if (openedDocumentPath() || parameters.get('WOPISrc')) {
	const settings = `${location.origin}/wopi/settings`;
	fieldOf('wopi_setting_base_url').value = parameters.get('wopi_setting_base_url') || settings;
	form.action = constructWopiUrl();
	const token = fieldOf('access_token');
	token.value = writeAccessToken(parameters.get('userid') ?? '') || token.value;
	const theme = parameters.get('UITheme');
	if (theme === 'dark' || theme === 'light') {
		fieldOf('ui_defaults').value = `UITheme=${theme};SavedUIState=false`;
	}
	form.submit();
	window.addEventListener('message', receivePostMessage);
} else {
	frame.replaceWith(
		<main>
			<h1>No document</h1>
			<p>
				Choose one in the <a href="documents.html">list of documents</a>.
			</p>
		</main>,
	);
}
