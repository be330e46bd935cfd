/**
 * Whoever has something to find leaves it here before asking for the dialog, which takes it away;
 * `JSDialog.pendingFindReplaceSearchTerm`.
 */
export const pendingSearch = { term: '' };
