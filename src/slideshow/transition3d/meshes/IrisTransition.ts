/** Blades swing in over the slide as in a camera, and out again over the next one. */

import type { TransitionParameters } from '../../transition/TransitionParameters';
import { countOf, inTurns, MeshTransition } from '../MeshTransition';
import { always, over, rotate, translate, type Vector } from '../operations';
import { cornersOf, type Piece, type Place, type Triangle, wholeSlide } from '../pieces';

const BLADES = 7;
const STEPS = 24;
/**
 * Slightly more than the square root of 2, the distance from the middle to a corner of the slide,
 * so that open blades leave it free.
 */
const INNER = 1.42;
const OUTER = 2.2;
const GREY = 80;

const MIDDLE: Vector = [0, 0, 0];
const AHEAD: Vector = [0, 0, 1];

function place(radius: number, step: number): Place {
	// All steps together make 6/7 of pi, three times the distance from one blade to the next, so
	// neighbours overlap.
	const angle = (6 * Math.PI * step) / STEPS / BLADES;
	// Turns a point around the middle into parts of the slide, which cornersOf turns back. Values
	// outside 0 to 1 do no harm, as a blade has one colour all over.
	return [(radius * Math.cos(angle) + 1) / 2, (1 - radius * Math.sin(angle)) / 2];
}

/** A part of a ring around the slide. */
const shape = Array.from({ length: STEPS }, (_, k): Triangle[] => [
	[place(INNER, k), place(OUTER, k), place(INNER, k + 1)],
	[place(INNER, k + 1), place(OUTER, k), place(OUTER, k + 1)],
]).flat();

const blades = Array.from({ length: BLADES }, (_, i): Piece => {
	const turn = (2 * Math.PI * i) / BLADES;
	// The turn about the middle acts before the swings, so the hinge has to be where that turn
	// takes the point (1, 0).
	const pivot: Vector = [Math.cos(turn), Math.sin(turn), 0];
	// The swings add up: 87 degrees at 0.5, and 87 - 87 = 0 at the end.
	return {
		triangles: shape,
		operations: [
			rotate(AHEAD, pivot, 87, over(0, 0.5)),
			rotate(AHEAD, pivot, -87, over(0.5, 1)),
			rotate(AHEAD, MIDDLE, (360 * i) / BLADES, always),
			translate([0, 0, 1], always),
			// Each lies over the next one.
			rotate([1, 0.5, 0], [1, 0, 0], -30, always),
		],
	};
});

export class IrisTransition extends MeshTransition {
	private metal: WebGLTexture | null = null;

	constructor(parameters: TransitionParameters) {
		// The slides change at 0.5, just when the blades are swung in fully.
		super(parameters, { leaving: [wholeSlide()], entering: [wholeSlide()], order: inTurns });
	}

	override initBuffers(): void {
		const { leaving, entering } = this.scene;
		// The blades come last in the buffer, and displaySlides counts on that: they start behind
		// the 6 + 6 corners of the slides.
		this.uploadMesh(cornersOf([...leaving, ...entering, ...blades]), [
			['a_position', 3],
			['a_texCoord', 2],
		]);
		this.metal = this.context.createTextureWithColor(new Uint8Array([GREY, GREY, GREY, 255]));
	}

	protected override displaySlides(time: number): void {
		// Nothing is compared by depth here, so the blades cover the slides only because they are
		// drawn later.
		super.displaySlides(time);
		const { width, height } = this.context.canvas;
		// Circles are round on the canvas.
		const round = new DOMMatrix().scale(Math.max(1, height / width), Math.max(1, width / height));
		this.bindSlide(this.metal);
		const { leaving, entering } = this.scene;
		this.drawPieces(blades, time, round, countOf([...leaving, ...entering]));
	}

	override releaseResources(): void {
		// Set to null afterwards, so that a second call doesn't delete it again.
		if (this.metal) this.context.deleteTexture(this.metal);
		this.metal = null;
		super.releaseResources();
	}
}
