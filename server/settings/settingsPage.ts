/** Whose settings a page shows: the editor's page has got their address from here. */

export function settingsAddress(server: string, user = ''): string {
	return `${server}/wopi/settings/${encodeURIComponent(user)}`;
}

export function userOf(address: string): string {
	return decodeURIComponent(/[^/]*$/.exec(address)![0]);
}

/** What stands for the placeholders of the page: what the editor has sent along. */
export function settingsPageValues(form: URLSearchParams): Record<string, string> {
	const sent = Array.from(form, ([name, value]) => [name.toUpperCase(), value]);
	return { ...Object.fromEntries(sent), UI_LANG: form.get('lang') ?? '', ENABLE_ACCESSIBILITY: 'true' };
}
