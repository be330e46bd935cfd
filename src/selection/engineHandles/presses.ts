/** Presses on what is selected, where the server draws the page: the mouse carries it. All other presses are the server's. */

import type { DragDistance } from '../../canvas/CanvasSectionObject';
import type { LocalDrag, PressPlace, PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { SimplePoint } from '../../geometry/SimplePoint';
import { heldNow } from '../presses';
import { selection } from '../selection';
import { FollowedDrag, MoveDrag } from './drags';
import type { ShapeHandlesSection } from './ShapeHandlesSection';

export function selectionPresses(section: ShapeHandlesSection): PressTaker {
	const followed = new Followed(section);
	const carry = ({ place }: PressPlace) => {
		// What was typed has ended the selection by the time that the server would hear of the drag.
		const isLeft = app.map._docLayer.isPennar() && selection.textBeginsWith !== undefined;
		return !isLeft && mayDrag(section) && liesOn(section, place) ? new Carrying(section, place) : undefined;
	};
	return {
		carry,
		carryByFinger: carry,

		followDrag(distance) {
			if (distance) followed.moveBy(distance);
			else followed.end();
			return undefined;
		},
	};
}

/** While somebody writes or has selected cells, drags select more of them. */
function mayDrag({ info, showSection }: ShapeHandlesSection): boolean {
	const isWriting = app.file.textCursor.visible && !selection.inPlaceActive;
	const rows = app.map.stateChangeHandler.getItemValue('.vyx:DeleteRows');
	const hasCells = app.map._docLayer.isSlidra() && rows !== undefined && rows !== 'disabled';
	return (
		showSection && selection.mayChangeObjects() && info?.isDraggable !== false && !isWriting && !hasCells
	);
}

/** Between the objects, and beside one that is turned, may lie others. Only the server knows them. */
function liesOn({ frame, set }: ShapeHandlesSection, { x, y }: SimplePoint): boolean {
	const squares = set.squares.length ? set.squares : [Matrix2D.fromRange(frame)];
	return squares.some((square) => {
		const place = square.invert()?.apply(x, y);
		return place && place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
	});
}

/** What was pressed wasn't selected yet: the server carries it, and tells at the end where it has come to. */
class Followed {
	private drag?: FollowedDrag;

	constructor(private readonly section: ShapeHandlesSection) {}

	/** `distance` is from the press, in core pixels. */
	moveBy([across, down]: DragDistance): void {
		const { section } = this;
		const mouse = app.activeDocument.mouseControl;
		const { x, y } = mouse.toDocumentPoint(mouse.currentPosition);
		if (Number.isNaN(x) || Number.isNaN(y)) return;
		if (!this.drag) {
			const at = new SimplePoint(x - across * app.pixelsToTwips, y - down * app.pixelsToTwips);
			if (!mayDrag(section) || !liesOn(section, at)) return;
			this.drag = new FollowedDrag(at);
			section.beginInteraction(this.drag);
		}
		this.drag.move({ x, y });
		section.showInteraction();
	}

	end(): void {
		if (this.drag) this.section.finish(() => {});
		this.drag = undefined;
	}
}

class Carrying implements LocalDrag {
	readonly scrolls = true;
	private running?: MoveDrag;

	constructor(
		private readonly section: ShapeHandlesSection,
		private readonly at: SimplePoint,
	) {}

	moveTo(place: SimplePoint): LocalDrag {
		if (this.section.signal.aborted || Number.isNaN(place.x) || Number.isNaN(place.y)) return this;
		if (!this.running) {
			this.running = new MoveDrag(this.section.frame, this.at);
			this.section.beginInteraction(this.running);
		}
		this.running.move(place, heldNow());
		this.section.showInteraction();
		return this;
	}

	/** Somebody may have deleted what was carried. */
	end(place?: SimplePoint): void {
		const { running, section } = this;
		if (!running || section.signal.aborted) return;
		if (place && !Number.isNaN(place.x)) section.finish(() => running.finish(place, heldNow()));
		else section.endTheInteraction();
	}
}
