/** What a table by languages has for one such as "pt-BR": its own entry, else that of "pt". */
export function entryOfLanguage<Entry>(
	table: Readonly<Record<string, Entry>> | undefined,
	language: string,
): Entry | undefined {
	return table?.[language] ?? table?.[language.split(/[-_]/)[0]];
}
