/**
 * A way from slide to slide, or in which an object comes or goes. Whoever plays it says the time, from 0 to 1. `prepare`
 * comes after the constructor, when the fields of all subclasses are there from which they write their shaders.
 */

import { app } from '../../core/app';
import type { RenderProperties } from '../layers/LayerRenderer';
import { SimpleTextureRenderer } from '../renderer/SimpleTextureRenderer';
import type { TransitionFilterInfo } from './TransitionFilterInfo';
import type { TransitionParameters } from './TransitionParameters';

export abstract class TransitionBase extends SimpleTextureRenderer {
	readonly transitionFilterInfo: TransitionFilterInfo;
	/** With one it leads from slide to slide. */
	readonly leavingSlide?: WebGLTexture | null;
	readonly enteringSlide?: WebGLTexture | null;
	isFinished = false;
	/** That was drawn last. */
	time?: number;

	constructor(readonly transitionParameters: TransitionParameters) {
		super(transitionParameters.context);
		this.transitionFilterInfo = transitionParameters.transitionFilterInfo;
		this.leavingSlide = transitionParameters.current;
		this.enteringSlide = transitionParameters.next;
	}

	/** Throws when the graphics card refuses it. */
	prepare(): void {
		this.createProgram();
		this.prepareTransition();
	}

	start(): void {
		this.time = undefined;
	}

	perform(time: number): void {
		if (this.isFinished) return;
		this.time = time;
		if (time <= 0) return;
		this.transitionParameters.refreshSlides?.();
		this.render(time);
	}

	/** One frame of an object that comes or goes. */
	renderFrame(time: number | undefined, properties: RenderProperties): void {
		if (time !== undefined && time >= 0) this.render(time, properties);
	}

	abstract render(time: number, properties?: RenderProperties): void;

	/** For uniforms of a subclass, ahead of each frame. */
	renderUniformValue(): void {}

	end(): void {
		if (this.isFinished) return;
		this.isFinished = true;
		this.releaseResources();
		app.console.debug('Transition completed');
	}

	getUnderlyingValue(): number {
		return 0;
	}
}
