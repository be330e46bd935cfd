/**
 * Lists of services where people keep their files: what the maker publishes, what the browser keeps of it, and the small
 * files that the server of one account gives to it. Bad entries are left out; whoever reads a bad list hears why.
 */

export interface CloudProvider {
	kind: string;
	/** The name that people know. */
	label: string;
	logo: string;
	hasSyncClient: boolean;
	/** For dark pages. */
	logoDark?: string;
}

export interface CloudProviders {
	providers: CloudProvider[];
}

/** Of one account: services for all accounts, and pictures of its own server. */
export interface CloudProviderFile extends CloudProviders {
	server?: { logo: string; logoDark?: string };
}

/** Hears why there is no result, in English and for the log; may give another one. */
type Reject<Result> = (reason: string) => Result | undefined;

/** What each list says that it is. */
export const fileKind = 'vexa-cloud-providers';
/** All services without a name here. */
export const otherKind = 'other';
export const maxProvidersPerFile = 20;
/** Bytes. */
export const maxRemoteLength = 524_288;

export const isObject = (value: unknown): value is Record<string, unknown> =>
	typeof value === 'object' && value !== null && !Array.isArray(value);

/** It becomes part of a CSS class. */
export const isValidKind = (kind: unknown): kind is string =>
	typeof kind === 'string' && /^[a-z0-9-]{1,40}$/.test(kind);

/** Only pictures that come with the list: others would tell their server each time somebody opens it. */
export const isValidLogo = (logo: unknown): logo is string =>
	typeof logo === 'string' && /^data:image\/[\w.+-]+[;,]/.test(logo);

/** What the text of a published list holds. */
export function parseRemote(text: string, onReject?: Reject<CloudProviders>): CloudProviders | undefined {
	return parse(text, validate, onReject);
}

export function validate(value: unknown, reject?: Reject<CloudProviders>): CloudProviders | undefined {
	if (!isObject(value) || value.kind !== fileKind || !Array.isArray(value.providers)) {
		return reject?.('the file is not a cloud provider list');
	}
	const providers = value.providers.flatMap(readProvider);
	return providers.length > 0 ? { providers } : reject?.('the file holds no usable provider');
}

/** An account without such a file has an empty text. */
export function parseProviderFile(
	text: string,
	onReject?: Reject<CloudProviderFile>,
): CloudProviderFile | undefined {
	return text === '' ? undefined : parse(text, readProviderFile, onReject);
}

function readProviderFile(value: unknown, reject?: Reject<CloudProviderFile>): CloudProviderFile | undefined {
	if (!isObject(value) || value.kind !== fileKind) {
		return reject?.('the file is not a cloud provider list');
	}
	const providers = Array.isArray(value.providers) ? value.providers.flatMap(readProvider) : [];
	if (providers.length > maxProvidersPerFile) {
		reject?.(`a provider after the first ${maxProvidersPerFile} is over the limit`);
		providers.length = maxProvidersPerFile;
	}
	const server = isObject(value.server) ? readLogos(value.server) : undefined;
	if (server) return { providers, server };
	if (providers.length > 0) return { providers };
	return reject?.('the file holds no server logo and no usable provider');
}

function parse<Result>(
	text: string,
	read: (value: unknown, reject?: Reject<Result>) => Result | undefined,
	reject?: Reject<Result>,
): Result | undefined {
	if (new TextEncoder().encode(text).length > maxRemoteLength) {
		return reject?.(`the file is over ${maxRemoteLength} bytes`);
	}
	let value: unknown;
	try {
		value = JSON.parse(text);
	} catch {
		return reject?.('the file is not JSON');
	}
	return read(value, reject);
}

/** None or one. The order of its members is that of the list that is kept. */
function readProvider(entry: unknown): CloudProvider[] {
	if (!isObject(entry)) return [];
	const { kind, label, hasSyncClient } = entry;
	const logos = readLogos(entry);
	if (!isValidKind(kind) || kind === otherKind || typeof label !== 'string' || !label || !logos) return [];
	const { logo, ...dark } = logos;
	return [{ kind, label, logo, hasSyncClient: hasSyncClient === true, ...dark }];
}

function readLogos({ logo, logoDark }: Record<string, unknown>) {
	if (!isValidLogo(logo)) return undefined;
	return isValidLogo(logoDark) ? { logo, logoDark } : { logo };
}
