/** The state of one piece of media on a slide. What has a timeline, as videos have, overrides more of it. */

import type { RenderContext } from '../context/RenderContext';

/** The edges of the media on the slide, as parts of its width and height. */
export type Edges = [left: number, right: number, top: number, bottom: number];

export abstract class AnimatedContentRenderInfo {
	/** Only on the graphics card: what it draws, and where. */
	texture: WebGLTexture | null = null;
	vao: WebGLVertexArrayObject | null = null;
	/** Only on a plain canvas: 1 is from left to right, 2 from top to bottom, 3 both. */
	mirror = 0;
	pos2d?: Edges;

	abstract load(): void;

	getTexture(): WebGLTexture | null {
		return this.texture;
	}

	replaceTexture(context: RenderContext, texture: WebGLTexture | null): void {
		if (this.texture) context.deleteTexture(this.texture);
		this.texture = texture;
	}

	getVao(): WebGLVertexArrayObject | null {
		return this.vao;
	}

	replaceVao(context: RenderContext, vao: WebGLVertexArrayObject | null): void {
		if (this.vao) context.deleteVertexArray(this.vao);
		this.vao = vao;
	}

	play(): void {}

	pause(): void {}

	stop(): void {
		this.pause();
	}

	/** What has no timeline just plays. */
	playFrom(_seconds: number): void {
		this.play();
	}

	/** True when the click has played or paused it. */
	handleUserClick(_event?: Event): boolean {
		this.handleClick();
		return true;
	}

	handleClick(): void {}

	/** So far; it only grows. */
	getPresentedFrames(): number {
		return 0;
	}

	deleteResources(context: RenderContext): void {
		this.replaceTexture(context, null);
		this.replaceVao(context, null);
	}
}
