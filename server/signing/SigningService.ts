/**
 * A stand-in for the service that signs documents: whoever presses its button has signed. Its signatures are worth
 * nothing outside this server, which is for samples and tests.
 */

import { createHmac, randomBytes } from 'node:crypto';
import type {
	FinishedSignature,
	Preparation,
	PreparationRequest,
	SigningMethod,
} from '../../src/protocol/signing';
import { Shelf } from '../files/Shelf';

/** Where clients find it, below this server's address, and how this server is called there. */
export const signingServer = { ESignatureBaseUrl: '/samples/signing', ESignatureClientId: 'sample' };

const methods: SigningMethod[] = [
	{ action_type: 'smart-id-signature', supported_countries: ['EE', 'LV', 'LT'] },
	{ action_type: 'id-signature', supported_countries: ['EE'] },
	{ action_type: 'd-trust-sign-me-qes-signature', supported_countries: ['DE', 'AT'] },
	{ action_type: 'itsme-qes-signature', supported_countries: ['BE', 'NL', 'DE'] },
];

interface PreparedDocument {
	digest: string;
	isSigned: boolean;
}

class SigningService {
	private readonly documents = new Shelf<PreparedDocument>();
	private readonly key = randomBytes(32);

	prepare({ files: [{ fileContent }] }: PreparationRequest): Preparation {
		return {
			doc_id: this.documents.put({ digest: fileContent, isSigned: false }),
			available_methods: methods.map(({ action_type }) => action_type),
			method_configs: methods,
		};
	}

	knows(docId: string): boolean {
		return this.documents.get(docId) !== undefined;
	}

	sign(docId: string): void {
		const document = this.documents.get(docId);
		if (document) document.isSigned = true;
	}

	download(docId: string): FinishedSignature {
		const document = this.documents.get(docId);
		if (!document?.isSigned) return { status: 'not signed' };
		return { status: 'OK', signed_file_contents: this.signatureOf(document.digest) };
	}

	/** In base64. */
	signatureOf(digest: string): string {
		return createHmac('sha256', this.key).update(digest).digest('base64');
	}
}

export const signingService = new SigningService();
