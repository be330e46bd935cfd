/** Draws media on a plain canvas. */

import { clipTo } from '../../app/vector/slides/drawStates';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { Context2d } from '../context/RenderContext';
import type { Look } from '../presentation/DrawState';
import { AnimatedContentRenderer } from './AnimatedContentRenderer';
import type { AnimatedContentRenderInfo } from './AnimatedContentRenderInfo';

export abstract class AnimatedContentRenderer2d<
	Info extends AnimatedContentRenderInfo = AnimatedContentRenderInfo,
> extends AnimatedContentRenderer<Info> {
	/** What is drawn from here on looks as the effect has it. The size is that of the canvas. */
	static applyLook(context: Context2d, look: Look, width: number, height: number): void {
		// Transform and clip count in slide units, so the canvas is scaled to these first and back
		// at the end. With a canvas 960 wide and a slide of 1920, the scales are 0.5 and 2, and a
		// shift by 100 moves the picture 50 pixels. The caller saves and restores the context.
		const { state, slideWidth, slideHeight } = look;
		if (state.alpha !== undefined) context.globalAlpha = state.alpha;
		context.scale(width / slideWidth, height / slideHeight);
		Matrix2D.fromArray(state.transform)?.applyTo(context);
		if (state.clip) clipTo(context, state.clip);
		context.scale(slideWidth / width, slideHeight / height);
	}

	override render(look?: Look): void {
		const { info } = this;
		if (this.isDisposed() || !info || look?.state.hidden) return;
		const context = this._context.get2dGl() ?? this._context.get2dOffscreen();
		if (!context) {
			app.console.error('Canvas 2D context not available');
			return;
		}
		const picture = this.getDrawable();
		// Leaves before `save`, so that each `save` has its `restore`.
		if (!picture || !info.pos2d) return;
		const { width, height } = context.canvas;
		const [left, right, top, bottom] = info.pos2d;
		const [boxWidth, boxHeight] = [(right - left) * width, (bottom - top) * height];
		context.save();
		if (look) AnimatedContentRenderer2d.applyLook(context, look, width, height);
		// The origin goes to the middle of the box, so that mirroring flips the picture in place.
		// Edges 0.25 and 0.75 on 800 pixels give a box of 400, drawn from -200 to 200 around 400.
		context.translate(left * width + boxWidth / 2, top * height + boxHeight / 2);
		context.scale(info.mirror & 1 ? -1 : 1, info.mirror & 2 ? -1 : 1);
		context.drawImage(picture, -boxWidth / 2, -boxHeight / 2, boxWidth, boxHeight);
		context.restore();
	}
}
