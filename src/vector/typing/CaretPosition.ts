/** A place between the letters of a run, as it was when it was found: after an edit it is looked up again. */

import type { TextMeasurer } from './TextMeasurer';
import type { TextRun } from './TextRun';

/** Twips of the page. */
export interface CaretGeometry {
	x: number;
	top: number;
	height: number;
}

export class CaretPosition {
	constructor(
		readonly run: TextRun,
		/** In what the run shows. */
		readonly offset: number,
		/** What stands behind the run on its line, and moves with its end. */
		readonly rightward: readonly TextRun[],
		/** Of the run's letters, in its own space. */
		readonly positions: readonly number[],
		/** All of the object. */
		readonly objectRuns: readonly TextRun[],
		readonly measurer: TextMeasurer,
		readonly objectId?: number,
		/** No edit may change the paragraph's number of lines. */
		readonly fixedLines = false,
	) {}

	get atEnd(): boolean {
		return this.offset > 0 && this.offset === this.positions.length - 1;
	}

	/** In the paragraph's text. */
	get index(): number {
		return this.run.start + this.offset;
	}

	geometry(): CaretGeometry {
		const { run, positions, offset } = this;
		return {
			x: run.slideX(positions[offset] ?? 0),
			top: run.baseline - run.lineAscent * run.scaleY,
			height: run.lineHeight * run.scaleY,
		};
	}

	lineRuns(): TextRun[] {
		const { paragraph, baseline } = this.run;
		return this.objectRuns.filter((run) => run.paragraph === paragraph && run.baseline === baseline);
	}

	/** From the first letter of the line to the last one. */
	lineExtent(): number {
		const runs = this.lineRuns();
		const left = Math.min(...runs.map(({ localX }) => localX));
		return Math.max(0, ...runs.map((run) => run.localX + run.width(this.measurer) - left));
	}

	/** How wide the line would be with plain blanks. */
	naturalLineWidth(): number {
		const { measurer } = this;
		return this.lineRuns().reduce(
			(sum, run) => sum + measurer.width(run.primitive, run.visibleText) * measurer.serverScale(run),
			0,
		);
	}

	/** Those that have the paragraph's text, which an edit changes for all of them. */
	bufferRuns(): readonly TextRun[] {
		const { paragraph, text } = this.run;
		if (paragraph === undefined) return [this.run];
		return this.objectRuns.filter((run) => run.paragraph === paragraph && run.text === text);
	}
}
