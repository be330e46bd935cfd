/** Which document the page was asked to open, and with what right. */

export interface DocumentToOpen {
	/** The document's address in the host's storage, or the path of a local one. */
	url: string;
	/** The address came with a broken escape; `url` is its text as it stood. */
	malformed: boolean;
	/** The access token and what else opens the document. */
	parameters: Record<string, string>;
}

export function documentToOpen(): DocumentToOpen {
	const wopiSrc = window.vexaParams.get('WOPISrc');
	if (!wopiSrc) return { url: window.vexaParams.get('file_path'), malformed: false, parameters: {} };
	const parameters = documentParameters();
	try {
		return { url: decodeURIComponent(wopiSrc), malformed: false, parameters };
	} catch {
		return { url: wopiSrc, malformed: true, parameters };
	}
}

function documentParameters(): Record<string, string> {
	const { accessToken, accessTokenTTL, accessHeader, noAuthHeader, enableDebug, vexaParams } = window;
	const parameters: Record<string, string> = {};
	if (accessToken) {
		parameters.access_token = accessToken;
		parameters.access_token_ttl = accessTokenTTL;
		if (noAuthHeader === '1' || noAuthHeader === 'true') parameters.no_auth_header = noAuthHeader;
	} else if (accessHeader) {
		parameters.access_header = accessHeader;
	}
	if (enableDebug) {
		for (const name of ['userid', 'ownerid']) {
			if (vexaParams.get(name)) parameters[name] = vexaParams.get(name);
		}
	}
	return parameters;
}
