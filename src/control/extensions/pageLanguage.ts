/** The language in which the editor is shown, for pages and scripts of extensions. Both may change. */

export const uiLanguage = (): string => window.langParam || 'en-US';

export const uiDirection = (): 'rtl' | 'ltr' => (document.documentElement.dir === 'rtl' ? 'rtl' : 'ltr');

/** What the scripts of commands are given. */
export const commandContext = () => ({ lang: uiLanguage(), dir: uiDirection() });

export function withUiLanguage(address: string): string {
	const url = new URL(address, document.baseURI);
	url.searchParams.set('lang', uiLanguage());
	url.searchParams.set('dir', uiDirection());
	return url.href;
}
