declare global {
	interface StringConstructor {
		/** The page's language, such as "pt-BR" or "zh_TW"; the translation tables set it. */
		locale?: string;
	}
}

/** The user-interface text in the page's language. English is the only language there is yet. */
export function _(text: string): string {
	return text;
}

/** The text for so many things; "%n" in it stands for their number. */
export function _n(singular: string, plural: string, count: number): string {
	return (count === 1 ? singular : plural).replaceAll('%n', String(count));
}
