/** `multidocs.html`: several documents at once. Those that don't show stay open. */

import '../kit/look';
import './developer.css';
import { h } from '../../dom/markup';
import { editorBeside, escapeValue } from './addresses';
import { publish } from './publish';

/** Links switch between documents, and lead nowhere. */
const HERE = '#';

/**
 * The number ties the parts of a document together: its link is `doc-link-3` and its frame
 * `doc-3`.
 */
interface OpenedDocument {
	fileName: string;
	number: number;
}

/** By their paths, as they were typed. */
const documents = new Map<string, OpenedDocument>();
/**
 * Only goes up, so no two documents share their element ids.
 */
let nextNumber = 0;

const find = <Type extends HTMLElement>(selector: string) => document.querySelector<Type>(selector)!;
/**
 * Looked up while the module loads, so these elements have to be in the page's markup by then.
 */
const list = find('nav ul');
const overlay = find('.overlay');
const form = find<HTMLFormElement>('.modal form');
const pathField = form.elements.namedItem('path') as HTMLInputElement;

function getIframeSrc(path: string): string {
	return `${editorBeside()}?file_path=file://${escapeValue(path)}&NotWOPIButIframe=true`;
}

function openDocument(path: string): void {
	const number = nextNumber++;
	// Both "/a/b.odt" and "C:\a\b.odt" give "b.odt". The expression also matches an empty end, so
	// there is always a result.
	const fileName = /[^\\/]*$/.exec(path)![0];
	list.append(
		<li id={`doc-link-${number}`} class="link doc">
			<a href={HERE}>{fileName}</a>
		</li>,
	);
	find('main').append(<iframe id={`doc-${number}`} title={fileName} src={getIframeSrc(path)} />);
	documents.set(path, { fileName, number });
	// Comes last, since it finds the link and the frame by their ids.
	setActiveDocument(number);
}

/**
 * Moves classes only. The other frames stay in the page, and their documents with them. For the
 * first document there is nothing to deselect, hence the optional calls.
 */
function setActiveDocument(number: number): void {
	const previous = list.querySelector('.doc .selected');
	previous?.classList.remove('selected');
	previous?.removeAttribute('aria-current');
	document.querySelector('iframe.opened')?.classList.remove('opened');
	const link = find(`#doc-link-${number} a`);
	link.classList.add('selected');
	link.setAttribute('aria-current', 'page');
	find(`#doc-${number}`).classList.add('opened');
}

function toggleModal(): void {
	// Until a document is open there is nothing to go back to, so Cancel stays hidden.
	if (documents.size) find('.js-cancel').classList.remove('hidden');
	const isOpen = overlay.classList.toggle('opened');
	// Keeps focus and clicks out of what lies behind the open dialog.
	for (const behind of [find('nav'), find('main')]) behind.inert = isOpen;
	if (isOpen) pathField.focus();
}

function onFormSubmit(event: Event): void {
	event.preventDefault();
	const path = pathField.value;
	pathField.value = '';
	// Compares the text as typed, so two spellings of one path count as two documents. After a
	// duplicate the dialog stays open, with its field already emptied.
	if (documents.has(path)) {
		alert('already opened');
		return;
	}
	openDocument(path);
	toggleModal();
}

function onToggleModal(event: Event): void {
	event.preventDefault();
	toggleModal();
}

/**
 * One listener on the list serves links that are added later, too. Clicks beside a link, or on the
 * selected one, change nothing.
 */
function onMenuItemClick(event: Event): void {
	event.preventDefault();
	const link = event.target as HTMLElement;
	if (link.tagName !== 'A' || link.classList.contains('selected')) return;
	const id = link.parentElement?.id;
	// "doc-link-3" gives 3.
	if (id) setActiveDocument(Number(id.replace('doc-link-', '')));
}

publish({
	getIframeSrc,
	onFormSubmit,
	onMenuItemClick,
	onToggleModal,
	openDocument,
	setActiveDocument,
	toggleModal,
});

window.addEventListener('load', () => {
	find('.open-doc a').addEventListener('click', onToggleModal);
	find('.js-cancel').addEventListener('click', onToggleModal);
	form.addEventListener('submit', onFormSubmit);
	list.addEventListener('click', onMenuItemClick);
	// Escape follows the same rule as Cancel: it works only once a document is open.
	overlay.addEventListener('keydown', ({ key }) => key === 'Escape' && documents.size && toggleModal());
	toggleModal();
});
