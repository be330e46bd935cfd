/** Whose comment it is shows in the document too. */

import { app } from '../../../core/app';
import type { Comment } from '../Comment';

export const anchor = {
	/** The colour of the author's caret, while they are here. */
	authorColor(this: Comment): string {
		const info = app.map._viewInfo.get(app.map.getViewId(this.data.author));
		return info ? app.QFUtil.rgbToHex(info.color) : '#43ACE8';
	},
};
