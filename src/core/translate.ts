/** The user-interface text in the page's language. English is the only language there is yet. */
export function _(text: string): string {
	return text;
}
