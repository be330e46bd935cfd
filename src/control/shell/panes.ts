/** The panes beside the document that open with it, and what the user has chosen to see. */

import type { UIManager } from './UIManager';

export const panes = {
	/** Shows and hides what the user has chosen for this type of document. */
	applyViewPreferences(this: UIManager, _barsAreNew: boolean): void {},
};
