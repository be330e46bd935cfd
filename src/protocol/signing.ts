/** What the signing service asks and answers. The engine and its server pass it on in the results of commands. */

/** How people can sign, and in which countries. */
export interface SigningMethod {
	/** The provider of the identity, such as "smart-id-signature". */
	action_type: string;
	/** Two letters each. */
	supported_countries: string[];
}

/** ← The values of `signatureCommand`: what stands for the document, and when it was taken. */
export interface DocumentDigest {
	signatureTime: number;
	digest: string;
}

/** → The arguments of `prepareSignature`, which go to the service as they are. */
export interface PreparationRequest {
	client_id: string;
	container_type: 'cades';
	files: { fileName: string; mimeType: string; fileContent: string }[];
	return_available_methods: true;
	return_method_configs: true;
	/** Where the signing window ends. */
	signature_redirect: string;
	nodownload: true;
}

/** ← */
export interface Preparation {
	doc_id: string;
	available_methods: string[];
	method_configs: SigningMethod[];
}

/** ← The result of `downloadSignature`. */
export interface FinishedSignature {
	status: string;
	signed_file_contents?: string;
}

/** What the page at the end of the signing window tells the editor. */
export interface SigningOutcome {
	/** "SUCCESS", or else `error` says why not. */
	type: string;
	error?: string;
}

/** Its values are the document's digest; with a signature as its argument, it writes that into the document. */
export const signatureCommand = '.vyx:Signature';
export const prepareSignature = '.vyx:PrepareSignature';
export const downloadSignature = '.vyx:DownloadSignature';

/** Below the server's address. */
export const SIGNED_PATH = '/vexa/signature';
