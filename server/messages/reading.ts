/** Reading the document out: who has it switched on hears of the paragraph with the caret. */

import { a11yState } from '../../src/protocol/session';
import type { TextView as View } from '../text/TextView';
import { on } from './handler';

export const reading = [
	on(a11yState, (view: View, state) => {
		view.isReadOut = state === 'true';
		// The client may ask anew at any time.
		view.told.paragraph = undefined;
	}),
];
