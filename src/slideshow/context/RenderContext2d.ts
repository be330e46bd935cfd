/** Draws on a plain canvas, where the graphics card can't be had. */

import { console } from '../../core/console';
import { type Context2d, type Picture, RenderContext, type ShowCanvas } from './RenderContext';

const NOT_SUPPORTED = 'Canvas rendering not supported';

export class RenderContext2d extends RenderContext<Context2d> {
	/** A canvas that the graphics card has drawn on, or was asked to, gives no such context: take a new one. */
	constructor(canvas: ShowCanvas) {
		const context = (canvas as HTMLCanvasElement).getContext('2d');
		if (!context) {
			console.error(NOT_SUPPORTED);
			throw new Error(NOT_SUPPORTED);
		}
		super(canvas, context);
	}

	override is2dGl(): boolean {
		return true;
	}

	override loadTexture(image: Picture | null | undefined): Picture | null {
		return image ?? null;
	}

	override deleteTexture(): void {}

	override deleteVertexArray(): void {}

	override createVertexShader(): null {
		return null;
	}

	override createFragmentShader(): null {
		return null;
	}

	override createShader(): null {
		return null;
	}

	override createProgram(): null {
		return null;
	}
}
