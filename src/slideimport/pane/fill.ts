/** Puts names and numbers into a text, in place of "{0}" and "{1}". Whatever stands in them goes in as it is. */
export function fill(text: string, ...values: (string | number)[]): string {
	return text.replace(/\{(\d)\}/g, (_sign, index) => String(values[index]));
}
