/**
 * The styles of paragraphs: what people call them, and how each is written down. How they look on the page is in
 * `layout/lines.ts`.
 */

export type ParagraphStyle =
	| 'text'
	| 'title'
	| 'subtitle'
	| 'heading1'
	| 'heading2'
	| 'heading3'
	| 'heading4'
	| 'quotation'
	| 'preformatted';

interface StyleDescription {
	name: string;
	/** Begins the paragraph's line in a stored text. All begin with "#", which other lines never do. */
	sign: string;
	/** In HTML. */
	tag: string;
	role?: string;
	/** Of headings, as readers count them; 0 is none. */
	level: number;
	/** The next paragraph is plain text. */
	isOneLine: boolean;
}

const heading = (name: string, level: number): StyleDescription => {
	return { name, sign: `${'#'.repeat(level)} `, tag: `h${level}`, level, isOneLine: true };
};

export const paragraphStyles: Record<ParagraphStyle, StyleDescription> = {
	text: { name: 'Text', sign: '', tag: 'p', level: 0, isOneLine: false },
	title: heading('Title', 1),
	subtitle: {
		name: 'Subtitle',
		sign: '#subtitle ',
		tag: 'p',
		role: 'doc-subtitle',
		level: 0,
		isOneLine: true,
	},
	heading1: heading('Heading 1', 2),
	heading2: heading('Heading 2', 3),
	heading3: heading('Heading 3', 4),
	heading4: heading('Heading 4', 5),
	quotation: { name: 'Quotation', sign: '#quotation ', tag: 'blockquote', level: 0, isOneLine: false },
	preformatted: { name: 'Preformatted', sign: '#preformatted ', tag: 'pre', level: 0, isOneLine: false },
};

export const allStyles = Object.keys(paragraphStyles) as ParagraphStyle[];

/** For paragraphs that are read from elsewhere. */
export function findStyle(is: (description: StyleDescription) => boolean): ParagraphStyle | undefined {
	return allStyles.find((style) => is(paragraphStyles[style]));
}
