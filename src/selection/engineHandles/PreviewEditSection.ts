/**
 * A slide that is edited in its place on the overview: its frame, and the shape that is selected in it with eight grips. The
 * server does the work: to it, all drags there are drags of the mouse, and so they leave.
 */

import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { type LocalDrag, type PressTaker, pressTakers } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { lineUp, StandingBoxes } from '../../geometry/handles/lineUp';
import { Range2D } from '../../geometry/Range2D';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { QFButtons } from '../../protocol/modifiers';
import { HandleLook } from '../handles/HandleLook';

const rangeOf = ({ x1, y1, width, height }: SimpleRectangle) => new Range2D(x1, y1, x1 + width, y1 + height);

/**
 * Taken from the cursors' keys: a new key there adds a grip, and its letters decide where that
 * stands.
 */
type Grip = keyof typeof PreviewEditSection.gripCursors;

/**
 * Keeps no copy of the slide's frame or the shape's: drawing and presses both read them afresh
 * from `app.slidra`. Presses don't come to the section itself, which isn't interactable, but
 * through `previewPresses`, which hands out a `MouseDrag` for a grip or for the shape as a whole.
 */
export class PreviewEditSection extends CanvasSectionObject {
	static readonly gripCursors = {
		nw: 'nwse-resize',
		n: 'ns-resize',
		ne: 'nesw-resize',
		e: 'ew-resize',
		se: 'nwse-resize',
		s: 'ns-resize',
		sw: 'nesw-resize',
		w: 'ew-resize',
	};
	/** Core pixels within which a moved shape goes on to the edges and the middle of its slide. */
	static readonly snapTolerancePx = 8;

	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private constructor() {
		super(CSections.PreviewEdit.name, CSections.PreviewEdit);
	}

	/**
	 * The constructor is private, so this is the way in, and calling it again adds no second
	 * section.
	 */
	static ensure(): void {
		if (!app.sectionContainer.doesSectionExist(CSections.PreviewEdit.name)) {
			app.sectionContainer.addSection(new PreviewEditSection());
		}
	}

	override onInitialize(): void {
		pressTakers.add('previews', previewPresses, this.signal);
		app.map.on('previewshapeselection', () => this.containerObject?.requestReDraw(), this.signal);
	}

	override onDraw(): void {
		const { previewEditMode, previewShapeSelection: shape } = app.slidra;
		drawInTwips(this, (context) => {
			context.strokeStyle = HandleLook.outlineColour;
			context.lineWidth = 2 * app.roundedDpiScale * app.pixelsToTwips;
			const frames = [previewEditMode.rectangle, shape].filter((frame) => frame !== undefined);
			for (const { x1, y1, width, height } of frames) {
				context.strokeRect(x1, y1, width, height);
				// Set after the first stroke, so the slide's frame is two lines wide and the
				// shape's frame after it one.
				context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
			}
			for (const [, { x, y }] of shape ? gripsOf(shape) : []) {
				context.save();
				context.translate(x, y);
				// Back from twips to core pixels, in which the grip's look and its line are
				// measured. Without the save and restore around it, each grip would be shifted and
				// scaled by those before it.
				context.scale(app.pixelsToTwips, app.pixelsToTwips);
				context.lineWidth = app.roundedDpiScale;
				context.beginPath();
				context.fillStyle = HandleLook.lay(context, 'framing');
				context.fill();
				context.stroke();
				context.restore();
			}
		});
	}
}

/**
 * A name without w or e stands at the middle across, one without n or s at the middle down. For a
 * shape at 1000, 2000 that is 400 wide and 200 high, ne is at 1400, 2000 and s at 1200, 2200.
 */
function gripsOf(shape: SimpleRectangle): [Grip, SimplePoint][] {
	const { minX, minY, maxX, maxY, centerX, centerY } = rangeOf(shape);
	const names = Object.keys(PreviewEditSection.gripCursors) as Grip[];
	return names.map((name) => {
		const x = name.includes('w') ? minX : name.includes('e') ? maxX : centerX;
		const y = name.includes('n') ? minY : name.includes('s') ? maxY : centerY;
		return [name, new SimplePoint(x, y)];
	});
}

/**
 * The reach is a square around each grip, half its width and a little more. Where grips of a small
 * shape overlap, the first in the order of `gripCursors` wins.
 */
function gripAt({ x, y }: SimplePoint): [Grip, SimplePoint] | undefined {
	const shape = app.slidra.previewShapeSelection;
	const reach = (HandleLook.widthOf('framing') / 2 + app.dpiScale) * app.pixelsToTwips;
	return shape && gripsOf(shape).find(([, at]) => Math.abs(at.x - x) <= reach && Math.abs(at.y - y) <= reach);
}

const previewPresses: PressTaker = {
	/** A press beside the slide ends it, as the notice says. */
	click({ place: { x, y } }) {
		const { rectangle } = app.slidra.previewEditMode;
		if (!rectangle || rectangle.containsPoint([x, y])) return false;
		app.map.sendVyxCommand('.vyx:LeavePreviewEdit');
		return true;
	},

	carry({ place }) {
		// Grips go before the shape, as they also reach beyond its edge. Their drag gets no box,
		// so it isn't lined up with the slide.
		const grip = gripAt(place);
		if (grip) return new MouseDrag(place, grip[1]);
		const { previewShapeSelection: shape } = app.slidra;
		// In a text that is written, the mouse selects letters.
		if (!shape?.containsPoint([place.x, place.y]) || app.file.textCursor.visible) return undefined;
		return new MouseDrag(place, place, rangeOf(shape));
	},

	pointer({ place }) {
		const grip = gripAt(place);
		return grip && PreviewEditSection.gripCursors[grip[0]];
	},
};

/**
 * `last` also tells whether the button is down for the server: it is unset until the first move.
 */
class MouseDrag implements LocalDrag {
	readonly scrolls = true;
	private last?: SimplePoint;

	/** The server knows a grip by its own place. `moved` is the frame of what is carried as a whole. */
	constructor(
		private readonly pressed: SimplePoint,
		private readonly known: SimplePoint,
		private readonly moved?: Range2D,
	) {}

	moveTo(place: SimplePoint): LocalDrag {
		if (!this.last) this.post('buttondown', this.known);
		// The way counts from the press but is added to the known place. Pressed at 1010, 1005 on
		// a grip at 1000, 1000, a pointer at 1110, 1055 has gone 100, 50, and the server hears
		// 1100, 1050.
		const way = this.linedUp(place.x - this.pressed.x, place.y - this.pressed.y);
		this.last = new SimplePoint(this.known.x + way.x, this.known.y + way.y);
		this.post('move', this.last);
		pressTakers.first((taker) => taker.followDrag?.([way.x * app.twipsToPixels, way.y * app.twipsToPixels]));
		return this;
	}

	/**
	 * Each direction is lined up by itself and adds 0 where nothing is within reach. At 15 twips a
	 * pixel, the reach is 120 twips.
	 */
	private linedUp(x: number, y: number): { x: number; y: number } {
		const { rectangle } = app.slidra.previewEditMode;
		if (!this.moved || !rectangle) return { x, y };
		const { minX, minY, maxX, maxY } = this.moved;
		const box = new Range2D(minX + x, minY + y, maxX + x, maxY + y);
		const reach = PreviewEditSection.snapTolerancePx * app.pixelsToTwips;
		const [across, down] = [false, true].map(
			(isDown) => lineUp(box, new StandingBoxes([rangeOf(rectangle)], isDown), reach, isDown)?.by ?? 0,
		);
		return { x: x + across, y: y + down };
	}

	/** Called off, it goes back to where it began. */
	end(place?: SimplePoint): void {
		// Without a move no button went down, so none may come up.
		if (!this.last) return;
		if (!place) this.post('move', this.known);
		this.post('buttonup', place ? this.last : this.known);
		pressTakers.first((taker) => taker.followDrag?.());
	}

	private post(type: 'buttondown' | 'move' | 'buttonup', place: SimplePoint): void {
		app.activeDocument.mouseControl.postAt(type, place, 1, QFButtons.left, 0);
	}
}
