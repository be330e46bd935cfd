/** `wasm.html`: opens a document in the edition of the editor that has the engine in the page. */

import { FILES_PATH } from '../../protocol/storage';
import { publish } from './publish';

function constructWopiUrl(): string {
	const { protocol, host, pathname, search } = location;
	const parameters = new URLSearchParams(search);
	let source = parameters.get('WOPISrc');
	if (source) parameters.delete('WOPISrc');
	else {
		const path = parameters.get('file_path') ?? '';
		// What would end the path in the address.
		const escaped = path.slice(1).replace(/[%#?\\]/g, encodeURIComponent);
		source = `${protocol}//${host}${FILES_PATH}${escaped}`;
		parameters.delete('file_path');
	}
	const editor = `${protocol}//${host}${pathname.replace('/wasm.html', '/wasm/vexa.html')}`;
	const rest = String(parameters);
	return `${editor}?${rest && `${rest}&`}WOPISrc=${encodeURIComponent(source)}`;
}

publish({ constructWopiUrl });

const form = document.getElementById('form') as HTMLFormElement;
form.action = constructWopiUrl();
form.submit();
