/** XML has no place for most control characters, however they are written. */
export function escapeMarkup(text: string): string {
	return text
		.replace(/[^\P{Cc}\t\n]/gu, '')
		.replace(/[&<>"\n]/g, (character) => `&#${character.charCodeAt(0)};`);
}
