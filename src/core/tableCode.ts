/** Which translation table is for a language. */

/** Those whose region or script has a table of its own. */
const wholeTags = new Map([
	...['en-GB', 'en_GB'].map((tag) => [tag, 'en-GB'] as const),
	...['pt-BR', 'pt_BR'].map((tag) => [tag, 'pt-BR'] as const),
	...['zh-CN', 'zh_CN', 'zh-Hans-CN', 'zh_Hans_CN'].map((tag) => [tag, 'zh-CN'] as const),
	...['zh-TW', 'zh_TW', 'zh-Hant-TW', 'zh_Hant_TW'].map((tag) => [tag, 'zh-TW'] as const),
]);

/** "de" for "de-CH" and "de_CH", "zh-CN" for "zh-Hans-CN". Whether there is such a table is another matter. */
export function tableCodeOf(tag: string): string {
	return wholeTags.get(tag) ?? tag.replace(/^([^-]+)-.*/s, '$1').replace(/^([^_]+)_.*/s, '$1');
}
