/** The commands by which clients sign a document. Those for the service go to the stand-in. */

import { createHash } from 'node:crypto';
import {
	type DocumentDigest,
	downloadSignature,
	type PreparationRequest,
	prepareSignature,
	signatureCommand,
} from '../../src/protocol/signing';
import { EmptyDialog } from '../dialogs/EmptyDialog';
import { Answer, argumentIn } from '../messages/arguments';
import type { OpenDocument } from '../OpenDocument';
import { readPlain } from '../text/copying/html';
import type { TextView } from '../text/TextView';
import { insertParagraphs } from '../text/wholeParagraphs';
import type { View } from '../View';
import { signingService } from './SigningService';

export function digestOf({ document }: View): DocumentDigest {
	return { signatureTime: Date.now(), digest: currentDigest(document) };
}

/**
 * Taken from the document as it would be written now, so a change in what is written gives another
 * digest.
 */
function currentDigest(document: OpenDocument): string {
	return createHash('sha256').update(document.write()).digest('base64');
}

export const signingCommands: [name: string, run: (view: View, args?: unknown) => unknown][] = [
	[prepareSignature, (_view, args) => new Answer(signingService.prepare(bodyOf(args)))],
	[downloadSignature, (_view, args) => new Answer(signingService.download(bodyOf(args).doc_id))],
	[signatureCommand, writeSignature],
	// Only texts have a place for it.
	['.vyx:InsertSignatureLine', () => {}],
];

/**
 * The arguments are taken as they come, without a check of their form. One type covers both
 * requests: preparing reads `files`, downloading reads `doc_id`.
 */
function bodyOf(args: unknown): PreparationRequest & { doc_id: string } {
	return (args as { body: PreparationRequest & { doc_id: string } }).body;
}

/** Whoever has changed the document meanwhile has made the signature worthless. Without one, a window opens. */
function writeSignature(view: View, args: unknown): boolean {
	const { document, userName } = view;
	if (!args) {
		new EmptyDialog(view, signatureCommand).open();
		return true;
	}
	// The signature is computed anew from the present document and compared with the one sent. The
	// service makes its key when it starts, so a signature from before a restart no longer
	// matches.
	const isValid = argumentIn(args, 'SignatureValue') === signingService.signatureOf(currentDigest(document));
	// When they differ, an earlier signature of the document is left as it is.
	if (isValid) document.signature = { by: userName, isCurrent: true };
	return isValid;
}

/**
 * Apart from the others because it needs a `TextView`, with its selection and history.
 */
export const signatureLine = ['.vyx:InsertSignatureLine', insertLine] as const;

function insertLine({ text, history, selection }: TextView): void {
	// Closed before and after, so that the line is a step of its own in the history.
	history.close();
	const line = readPlain('Signature: ____________________');
	// Goes behind the paragraph where the selection ends: from paragraph 3 the line becomes
	// paragraph 4.
	insertParagraphs(text, history.edit('signature line'), selection.to.paragraph + 1, line);
	history.close();
}
