/** The words that a comment is about: they are marked in the document. */

import { app } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { Comment } from '../Comment';

const OPACITY = 0.25;

export const anchor = {
	drawAnchor(this: Comment): void {
		if (!app.map.isText() || this.data.trackchange || !this.list.isCardShown(this)) return;
		const { context } = this.list;
		context.save();
		context.resetTransform();
		context.globalAlpha = OPACITY;
		context.fillStyle = this.authorColor();
		for (const line of this.data.rectangles) this.list.drawViewRectangle(new SimpleRectangle(...line), true);
		context.restore();
	},

	/** That of the author's caret, while they are here. */
	authorColor(this: Comment): string {
		const info = app.map._viewInfo.get(app.map.getViewId(this.data.author));
		return info ? app.QFUtil.rgbToHex(info.color) : '#43ACE8';
	},
};
