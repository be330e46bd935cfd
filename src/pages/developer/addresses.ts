/** Addresses of the editor, as pages make them that open it in a way of their own. */

/** The editor's page in the folder of this one. */
export function editorBeside(): string {
	const folder = location.pathname.slice(0, location.pathname.lastIndexOf('/') + 1);
	return `${location.protocol}//${location.host}${folder}vexa.html`;
}

/** Paths stay readable, and nothing in them ends the value. */
export function escapeValue(text: string): string {
	return encodeURIComponent(text).replaceAll('%2F', '/');
}
