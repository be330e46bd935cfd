/** Which texts of cells are numbers: they stand at the right of their cells, also while they are written. */

/** A number with grouped digits or a unit, which money may have in front. */
const WRITTEN = /^([-+]?)[€$£]? ?((?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d+)?) ?([%€$£]?)$/;

/** What a text counts as; "1,240", "50%", "5 €" and "$5" are numbers too. Others give NaN. */
export function readNumber(text: string): number {
	const trimmed = text.trim();
	const plain = trimmed ? Number(trimmed) : Number.NaN;
	// "0x10" and "Infinity" are numbers only for programs.
	if (!Number.isNaN(plain) && !/[a-df-z]/i.test(trimmed)) return plain;
	const [, sign, digits = '', unit] = WRITTEN.exec(trimmed) ?? [];
	return (digits ? Number(sign + digits.replaceAll(',', '')) : Number.NaN) / (unit === '%' ? 100 : 1);
}
