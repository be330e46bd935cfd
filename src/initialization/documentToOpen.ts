/** Which document the page was asked to open, and with what right. */

export interface DocumentToOpen {
	/** The document's address in the host's storage, or the path of a local one. */
	url: string;
	/** The address came with a broken escape; `url` is its text as it stood. */
	malformed: boolean;
	/** The access token and what else opens the document. */
	parameters: Record<string, string>;
}

export function documentToOpen(page: Window = window): DocumentToOpen {
	const wopiSrc = page.vexaParams.get('WOPISrc');
	if (!wopiSrc) return { url: page.vexaParams.get('file_path'), malformed: false, parameters: {} };
	const parameters = documentParameters(page);
	try {
		return { url: decodeURIComponent(wopiSrc), malformed: false, parameters };
	} catch {
		return { url: wopiSrc, malformed: true, parameters };
	}
}

function documentParameters(page: Window): Record<string, string> {
	const { accessToken, accessTokenTTL, accessHeader, noAuthHeader } = page;
	const parameters: Record<string, string> = {};
	if (accessToken) {
		parameters.access_token = accessToken;
		parameters.access_token_ttl = accessTokenTTL;
		if (noAuthHeader === '1' || noAuthHeader === 'true') parameters.no_auth_header = noAuthHeader;
	} else if (accessHeader) {
		parameters.access_header = accessHeader;
	}
	if (page.enableDebug) {
		for (const name of ['userid', 'ownerid']) {
			if (page.vexaParams.get(name)) parameters[name] = page.vexaParams.get(name);
		}
	}
	return parameters;
}
