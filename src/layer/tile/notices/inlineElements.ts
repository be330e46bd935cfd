/** What stands within the lines of a paragraph and is read out with it, as `vexa.inlineElements`. */

const kinds = ['links', 'formats', 'changes', 'images', 'comments', 'contentControls', 'errors'] as const;

export type InlineElements = { [Kind in (typeof kinds)[number]]?: unknown };

/** A report names them for the paragraph itself and, with a prefix, for the text before and after it. */
export function inlineElements(
	report: Record<string, unknown>,
): Record<'paragraph' | 'before' | 'after', InlineElements> {
	const group = (nameOf: (kind: string) => string) =>
		Object.fromEntries(kinds.map((kind) => [kind, report[nameOf(kind)]]));
	const behind = (prefix: string) => (kind: string) => prefix + kind[0].toUpperCase() + kind.slice(1);
	return { paragraph: group((kind) => kind), before: group(behind('before')), after: group(behind('after')) };
}
