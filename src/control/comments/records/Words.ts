/** What somebody has written: plain, and with its formats where it has any. */

export interface Words {
	text: string;
	/** Outside markup: it must be sanitized before it goes into the page. */
	html: string;
}

/** Both ends write line ends and formats in their own way. */
export function isSameText(a: Words, b: Words): boolean {
	return (a.html === b.html && a.text === b.text) || lettersOf(a) === lettersOf(b);
}

function lettersOf({ text, html }: Words): string {
	// In a document of its own nothing of it runs or loads.
	const plain = html ? new DOMParser().parseFromString(html, 'text/html').body.textContent : text;
	return plain.replace(/\s/g, '');
}
