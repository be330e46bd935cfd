/** Slides in pieces, each of which moves by its own operations. */

import type { TransitionParameters } from '../transition/TransitionParameters';
import { matrixAt, type Operation } from './operations';
import { cornersOf, type Piece } from './pieces';
import { Transition3d } from './Transition3d';

export type Side = 'leaving' | 'entering';

export interface Scene {
	leaving: readonly Piece[];
	entering: readonly Piece[];
	/** Move everything. */
	all?: readonly Operation[];
	/** What is drawn later covers the rest. By itself the slide that leaves comes first. */
	order?: (time: number) => readonly Side[];
	/** What lies in front covers the rest, and pieces have no back. */
	isSolid?: boolean;
}

/** Only one of them, and then only the other. */
export const inTurns = (time: number): Side[] => [time < 0.5 ? 'leaving' : 'entering'];

export class MeshTransition extends Transition3d {
	constructor(
		parameters: TransitionParameters,
		protected readonly scene: Scene,
	) {
		super(parameters);
	}

	override initBuffers(): void {
		const { leaving, entering } = this.scene;
		this.uploadMesh(cornersOf([...leaving, ...entering]), [
			['a_position', 3],
			['a_texCoord', 2],
		]);
	}

	protected override setFlags(): void {
		super.setFlags();
		if (!this.scene.isSolid) return;
		this.coverByDepth();
		this.gl.enable(this.gl.CULL_FACE);
	}

	protected override displaySlides(time: number): void {
		const { leaving, order } = this.scene;
		const all = matrixAt(this.scene.all ?? [], time);
		for (const side of order?.(time) ?? ['leaving', 'entering']) {
			this.bindSlide(side === 'leaving' ? this.leavingSlide : this.enteringSlide);
			this.drawPieces(this.scene[side], time, all, side === 'leaving' ? 0 : countOf(leaving));
		}
	}

	protected drawPieces(pieces: readonly Piece[], time: number, all: DOMMatrix, first: number): void {
		let start = first;
		for (const piece of pieces) {
			this.setMatrix('placement', all.multiply(matrixAt(piece.operations, time)));
			const count = countOf([piece]);
			this.gl.drawArrays(this.gl.TRIANGLES, start, count);
			start += count;
		}
	}
}

/** Their corners. */
export function countOf(pieces: readonly Piece[]): number {
	return pieces.reduce((sum, { triangles }) => sum + 3 * triangles.length, 0);
}
