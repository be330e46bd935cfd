/** Reading the document out: who has it switched on hears of the paragraph with the caret, or of the cell. */

import { a11yState } from '../../src/protocol/session';
import { on } from './handler';

export const reading = [
	on(a11yState, (view, state) => {
		view.isReadOut = state === 'true';
		// The client may ask anew at any time.
		view.told.paragraph = undefined;
		view.told.readOut = undefined;
	}),
];
