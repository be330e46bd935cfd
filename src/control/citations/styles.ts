/** The styles of citations that are offered, by the names that the library has for them. */

export interface CitationStyle {
	type: 'style';
	name: string;
	title: string;
	/** Some styles cite in notes. */
	citationType: 'in-text' | 'note';
}

const style = (name: string, title: string, citationType: 'in-text' | 'note' = 'in-text'): CitationStyle => ({
	type: 'style',
	name,
	title,
	citationType,
});

export const citationStyles: readonly CitationStyle[] = [
	style('apa', 'American Psychological Association'),
	style('chicago-author-date', 'Chicago Manual of Style (author-date)'),
	style('chicago-fullnote-bibliography', 'Chicago Manual of Style (notes)', 'note'),
	style('modern-language-association', 'Modern Language Association'),
];

export function findStyle(name: string): CitationStyle {
	return citationStyles.find((known) => known.name === name) ?? citationStyles[0];
}
