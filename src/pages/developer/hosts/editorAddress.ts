/** What `debug.html` makes of its own address: that of the editor, with the document and all that is meant for the editor. */

import { storageAddress } from './testStorage';

interface EditorAddress {
	address: string;
	/** Of the document, until the editor tells its title. */
	fileName: string;
	isPreview: boolean;
}

export function editorAddress({ protocol, host, hostname, pathname, search }: URL): EditorAddress {
	const parameters = new URLSearchParams(search);
	const take = (name: string): string => {
		const value = parameters.get(name) ?? '';
		parameters.delete(name);
		return value;
	};
	const isPreview = Boolean(parameters.get('interactivepreview'));
	const editor = isPreview ? 'vexa-preview.html' : 'vexa.html';
	const page = `${protocol}//${host}${pathname}?`;
	// A script that forwards requests stands where the page does.
	const requested = take('req').replace('debug.html', editor);
	const base = requested ? `${page}req=${requested}&` : page.replace('debug.html', editor);

	const given = take('WOPISrc');
	let [name, source] = [given, encodeURIComponent(given)];
	if (!given) {
		const port = take('wopiPort');
		name = take('file_path');
		source = storageAddress(`${protocol}//${port ? `${hostname}:${port}` : host}`, name);
	}
	const rest = String(parameters);
	return {
		address: `${base}WOPISrc=${source}${rest && `&${rest}`}`,
		fileName: name.includes('/') ? name.slice(name.lastIndexOf('/') + 1) : 'Document',
		isPreview,
	};
}
