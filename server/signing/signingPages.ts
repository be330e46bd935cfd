/** The window of the stand-in for the signing service, and the page at its end, which tells the editor. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { SIGNED_PATH, type SigningOutcome } from '../../src/protocol/signing';
import { isOwnPage } from '../ownPage';
import { signingServer, signingService } from './SigningService';

const WINDOW = `${signingServer.ESignatureBaseUrl}/single-method-signature`;

/** The function says whether the request was one for it. */
export function serveSigning(request: IncomingMessage, response: ServerResponse): boolean {
	// The request has just a path, which `URL` can't parse without a base. The host given here is
	// not used.
	const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
	if (pathname === SIGNED_PATH) {
		sendPage(response, endPage(searchParams.get('error')));
		return true;
	}
	// False leaves the request to the caller, and nothing has been written to the response yet.
	if (pathname !== WINDOW) return false;
	const docId = searchParams.get('doc_id') ?? '';
	// The order matters: first where the request comes from, then whether the document is known,
	// and then the method. Opening the window with GET just shows the form; it takes a POST to
	// sign.
	if (!isOwnPage(request)) response.writeHead(403).end();
	else if (!signingService.knows(docId)) response.writeHead(404).end('Nothing here waits for a signature.');
	else if (request.method !== 'POST') sendPage(response, signingPage);
	else {
		signingService.sign(docId);
		// With 303 the browser fetches the end page by GET, so reloading that page doesn't send
		// the form again.
		response.writeHead(303, { Location: SIGNED_PATH }).end();
	}
	return true;
}

function sendPage(response: ServerResponse, content: string): void {
	response
		.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' })
		.end(`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<style>
	:root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif }
	main { max-width: 26rem; margin: 15vh auto; padding: 0 1.5rem }
	h1 { font-size: 1.4rem }
	form { display: flex; gap: 12px; align-items: center }
	button { padding: 8px 20px; font: inherit }
</style>
${content}
</html>`);
}

/**
 * The form names no action, so it posts to the address of the window itself, which still carries
 * `doc_id`. Cancel goes straight to the end page and leaves the document unsigned.
 */
const signingPage = `<title>Sample signing service</title>
<main>
	<h1>Sign the document</h1>
	<p>This stand-in takes the place of a signing service. Its signatures are worth nothing elsewhere.</p>
	<form method="post">
		<button autofocus>Sign</button>
		<a href="${SIGNED_PATH}?error=cancelled">Cancel</a>
	</form>
</main>`;

/** Only the editor of this server hears the outcome. */
function endPage(error: string | null): string {
	// Whatever the address gives as the error, the outcome says 'cancelled'. Even an empty `error`
	// counts as one, since just a missing parameter gives null.
	const outcome: SigningOutcome =
		error === null ? { type: 'SUCCESS' } : { type: 'ERROR', error: 'cancelled' };
	// A page that was opened by hand has no opener, and then nothing is sent.
	return `<title>Signature</title>
<main>
	<h1>${error === null ? 'Signed' : 'Not signed'}</h1>
	<p>You can close this window.</p>
</main>
<script>opener?.postMessage(${JSON.stringify(outcome)}, location.origin)</script>`;
}
