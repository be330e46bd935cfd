/** Who measures in inches: the page and the dialogs that come from the server say lengths alike. */
export const hasInches = (language: string): boolean => ['en-US', 'en', ''].includes(language);
