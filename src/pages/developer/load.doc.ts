/** `load.doc.html`: opens a document by its path, and sends an access token along. */

import '../kit/look';
import './developer.css';
import { editorBeside, escapeValue } from './addresses';
import { publish } from './publish';

/**
 * Only sets the address that the form goes to, from both fields as they are at that moment. It
 * does not submit the form.
 */
function submitform(): void {
	const [token, path] = ['access_token', 'file_path'].map((id) =>
		escapeValue((document.getElementById(id) as HTMLInputElement).value),
	);
	const form = document.getElementById('request') as HTMLFormElement;
	form.action = `${editorBeside()}?access_token=${token}&file_path=${path}&NotWOPIButIframe=true`;
}

publish({ submitform });

// A page opened straight from disk has no host in its address from which the editor could be
// reached.
if (location.protocol === 'file:') {
	document.getElementById('usage')!.style.display = 'block';
	alert('Incorrect usage, please follow the instructions at the top of this page.');
}
