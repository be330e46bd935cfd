/** The words that a comment is about: they are marked in the document. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { Comment } from '../Comment';
import { anchorOf } from '../records/CommentData';

const OPACITY = 0.25;

export const anchor = {
	moveToAnchor(this: Comment): void {
		const [x, y, width, height] = anchorOf(this.data);
		const place = new SimplePoint(x, y);
		this.setPosition(place.pX, place.pY);
		this.size = [Math.round(width * app.twipsToPixels), Math.round(height * app.twipsToPixels)];
	},

	drawAnchor(this: Comment): void {
		if (!app.map.isText() || this.data.trackchange || !this.list.isCardShown(this)) return;
		const { context } = this;
		context.save();
		context.resetTransform();
		context.globalAlpha = OPACITY;
		context.fillStyle = getComputedStyle(this.container).getPropertyValue('--color-author') || '#43ACE8';
		for (const line of this.data.rectangles) this.drawViewRectangle(new SimpleRectangle(...line), true);
		context.restore();
	},
};
