/** Signs for what else can't be seen in a text. Each person has them or not. */

import { forgetPages } from '../objects/pages';
import { canonicalIdOf } from '../reports';
import type { TextView } from './TextView';

export const signs = new Map([
	[' ', '·'],
	['\t', '»'],
	['\u00a0', '°'],
]);
export const PARAGRAPH_SIGN = '¶';

export const codeCommands: [name: string, run: (view: TextView) => void][] = [
	[
		'.vyx:ControlCodes',
		(view) => {
			view.showsCodes = !view.showsCodes;
			forgetPages(view);
			view.client.send(canonicalIdOf(view));
		},
	],
];
