/**
 * Notices that the user has left, and spares the server then; `app.idleHandler`. For now everybody counts as
 * active all the time.
 */

import type { DocumentView } from '../map/DocumentView';

export class IdleHandler {
	map?: DocumentView;
	/** While it is false, the connection sends nothing but "useractive" and "userinactive". */
	_active = true;

	/** The user did something. */
	notifyActive(): void {}

	/** The page or the document is ready for work again. */
	_activate(): void {}

	/** The page has lost the focus. */
	_deactivate(): void {}
}
