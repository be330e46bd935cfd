/** The kinds of handles that the server reports, and those that are made beside them. */

import { app } from '../../core/app';
import { cursorAlong, placeOfKind } from '../handles/framing';
import { HandleLook, type LookKind } from '../handles/HandleLook';
import { type EngineDrag, HandleDrag, RotateDrag, ScaleDrag } from './drags';
import { DIAGRAM, GLUE_POINT, type HandleInfo, isScaling, ROTATION } from './handleSet';
import { ShapeHandleSubSection } from './ShapeHandleSubSection';

/**
 * Leaves subclasses to name a look, which gives the width, the figure and the fill. Unless they
 * override `dragOf`, a drag of the handle is a plain `HandleDrag` with the owner's preview.
 */
abstract class FigureSubSection extends ShapeHandleSubSection {
	protected abstract readonly look: LookKind;

	protected override extent(): number {
		return HandleLook.widthOf(this.look);
	}

	protected override drawHandle(grown: number): void {
		// `lay` has to run before `fill`: it adds the figure to the path and gives back its
		// colour. A 'framing' handle 10 pixels wide with `grown` 2 reaches from -7 to 7, as half
		// of 10 plus 2 is 7.
		this.context.fillStyle = HandleLook.lay(this.context, this.look, grown, this.turnedBy());
		this.context.fill();
		this.context.stroke();
	}

	protected turnedBy(): number {
		return 0;
	}

	override dragOf(): EngineDrag | undefined {
		return new HandleDrag(this.record, this.owner.preview);
	}
}

/** Sizes an object; crops a picture while that is being cropped. */
export class ShapeHandleScalingSubSection extends FigureSubSection {
	protected override readonly look = 'framing';

	/**
	 * `objectNumber` counts the squares, not the server's objects: `readHandles` leaves out
	 * objects without all eight handles. If objects 0 and 2 are complete and 1 isn't, object 2 has
	 * square 1. So `objectIndex` must not be used here.
	 */
	private get square() {
		return this.owner.set.squares[this.ownInfo.objectNumber ?? 0];
	}

	protected override turnedBy(): number {
		return this.square.rotation();
	}

	/**
	 * Turns the handle's place on the unit square into a direction on the page. A place of (0, 0)
	 * gives -1 for both signs, a place in the middle of a side gives 0 for one of them, and the
	 * axes of the object then turn that with it.
	 */
	protected override pointer(): string {
		const { a, b, c, d } = this.square;
		const place = placeOfKind(this.ownInfo.kind)!;
		const [across, down] = [Math.sign(place.x - 0.5), Math.sign(place.y - 0.5)];
		// Lengths are divided out, so that a corner of a frame of 400 by 100 points along (1, 1)
		// and not along (400, 100). A flat object has an axis of length 0; the 1 keeps the
		// division from giving NaN.
		const [width, height] = [Math.hypot(a, b) || 1, Math.hypot(c, d) || 1];
		return cursorAlong({
			x: (a / width) * across + (c / height) * down,
			y: (b / width) * across + (d / height) * down,
		});
	}

	/** What is left of a cropped picture, the server shows. */
	get cropModeEnabled(): boolean {
		return this.owner.info?.isCropMode === true;
	}

	override dragOf(): EngineDrag {
		const { set, preview } = this.owner;
		// Cropping takes the preview in any case, while sizing gets it only if the owner uses the
		// core's.
		if (this.cropModeEnabled) return new HandleDrag(this.record, preview);
		return new ScaleDrag(this.ownInfo, set, this.owner.usesCoreDragPreview() ? preview : undefined);
	}
}

/** CSS pixels. */
const ROTATION_BOX = 24;

export class ShapeHandleRotationSubSection extends ShapeHandleSubSection {
	protected override extent(): number {
		return ROTATION_BOX * app.dpiScale;
	}

	protected override pointer(): string {
		return 'grab';
	}

	/** An arrow that goes round, on a disc. */
	protected override drawHandle(grown: number): void {
		const { context } = this;
		// Leaves 3 CSS pixels inside the box for the line around the disc: 24 / 2 - 3 is 9 at a
		// scale of 1.
		const radius = (ROTATION_BOX / 2 - 3) * app.dpiScale + grown;
		context.arc(0, 0, radius, 0, 2 * Math.PI);
		context.fillStyle = HandleLook.colorOf('turning');
		context.fill();
		context.stroke();
		const [arc, tip] = [radius * 0.5, radius * 0.3];
		// Without a new path the disc's edge would be stroked again, with the wider line of the
		// arrow.
		context.beginPath();
		// Three quarters of a circle, open at the top: from the upper right through the right, the
		// bottom and the left to the upper left.
		context.arc(0, 0, arc, -0.25 * Math.PI, 1.25 * Math.PI);
		// Where the arc begins, at -45 degrees; the arrow's head is laid around this point.
		const [x, y] = [arc * Math.SQRT1_2, -arc * Math.SQRT1_2];
		context.moveTo(x + tip, y - tip);
		context.lineTo(x, y);
		context.lineTo(x - tip * 1.3, y - tip * 0.2);
		context.lineWidth = 1.5 * app.dpiScale;
		context.stroke();
	}

	override dragOf(): EngineDrag {
		const { set, preview } = this.owner;
		return new RotateDrag(this.record, set, this.owner.usesCoreDragPreview() ? preview : undefined);
	}
}

/** Bends a ready-made shape. */
export class ShapeHandleCustomSubSection extends FigureSubSection {
	protected override readonly look = 'shaping';
}

/** A point of a path, or an end of a line. */
export class ShapeHandlePolySubSection extends FigureSubSection {
	protected override readonly look = 'shaping';
}

/** CSS pixels. */
const ANCHOR_BOX = 20;

/** Where in the text an object is held. */
export class ShapeHandleAnchorSubSection extends ShapeHandleSubSection {
	protected override extent(): number {
		return ANCHOR_BOX * app.dpiScale;
	}

	protected override pointer(): string {
		return 'move';
	}

	protected override drawHandle(grown: number): void {
		const { context } = this;
		// 20 / 2 - 2 is 8 at a scale of 1. The ring then has its middle at -5.6 and a radius of
		// 2.4, so it ends at -3.2, just where the shaft begins.
		const half = (ANCHOR_BOX / 2 - 2) * app.dpiScale + grown;
		context.arc(0, -half * 0.7, half * 0.3, 0, 2 * Math.PI);
		context.moveTo(0, -half * 0.4);
		context.lineTo(0, half);
		context.moveTo(-half * 0.5, -half * 0.1);
		context.lineTo(half * 0.5, -half * 0.1);
		// Goes to the start of the lower arc first, as `arc` would otherwise draw a straight line
		// to it from the end of the crossbar.
		context.moveTo(half * 0.8, half * 0.2);
		context.arc(0, half * 0.2, half * 0.8, 0, Math.PI);
		context.lineWidth = 2 * app.dpiScale;
		context.stroke();
	}

	override dragOf(): EngineDrag {
		return new HandleDrag(this.record, this.owner.preview);
	}
}

/** Connectors can be tied there. */
export class ShapeHandleGluePointSubSection extends FigureSubSection {
	override interactable = false;
	protected override readonly look = 'tiePoint';

	override dragOf(): undefined {}
}

/** Around a diagram, whose parts have handles of their own. */
export class ShapeHandleDiagramSubSection extends ShapeHandleSubSection {
	override interactable = false;
	override isAlwaysVisible = true;

	/**
	 * The frame is drawn around the middle of the first square, and has no box of its own to be
	 * met in.
	 */
	protected override extent(): number {
		return 0;
	}

	protected override drawHandle(): void {
		const { width, height } = this.owner.frame;
		// Half of this lies on either side: with framing handles 10 pixels wide it is 30, so the
		// line runs 15 outside the frame and clear of handles that reach 5 out.
		const room = 3 * HandleLook.widthOf('framing');
		const [across, down] = [width, height].map((twips) => twips * app.twipsToPixels + room);
		this.context.strokeRect(-across / 2, -down / 2, across, down);
	}

	override dragOf(): undefined {}
}

type SubSectionClass = new (
	...args: ConstructorParameters<typeof ShapeHandleSubSection>
) => ShapeHandleSubSection;

const classes = new Map<string, SubSectionClass>([
	['16', ShapeHandleAnchorSubSection],
	[ROTATION, ShapeHandleRotationSubSection],
	[DIAGRAM, ShapeHandleDiagramSubSection],
	['11', ShapeHandleCustomSubSection],
	['22', ShapeHandleCustomSubSection],
	['9', ShapeHandlePolySubSection],
	[GLUE_POINT, ShapeHandleGluePointSubSection],
]);

/**
 * The eight sizing kinds share one class and aren't in the map. A kind that is in neither gives
 * undefined, which callers must expect.
 */
export const subSectionClassOf = (info: HandleInfo): SubSectionClass | undefined =>
	isScaling(info) ? ShapeHandleScalingSubSection : classes.get(info.kind);
