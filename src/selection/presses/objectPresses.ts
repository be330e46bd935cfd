/** Presses on drawing objects: they are selected, opened and carried, or a frame or a lasso is drawn around them. */

import type { LocalDrag, PressPlace, PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { Cursor } from '../../layer/marker/Cursor';
import { VYXModifier } from '../../protocol/modifiers';
import { GraphicSelection } from '../GraphicSelection';
import type { DragSelect, ObjectClasses, SelectionSection } from '../ObjectClasses';

const pointOf = ({ x, y }: SimplePoint) => new Point(x, y);

export function objectPresses(objects: ObjectClasses): PressTaker {
	const { RenderGeometrySection: geometry, Interaction, ChangeOutbox, FrameSelect, LassoSelect } = objects;
	// A click ends the text that is written, which is the server's to do.
	const isFree = () => geometry.answersPointer() && !app.file.textCursor.visible;
	// Hands the answer through unchanged, and updates the selection section only for a press that
	// was taken.
	const shown = (taken: boolean) => {
		if (taken) GraphicSelection.updateSelectionSection();
		return taken;
	};

	// Undefined leaves the press uncarried: while text is being written, where no object lies, or
	// where the context takes no hold. The context may name another object than the one hit. That
	// one is selected first, since the section that carries it is read only after the update.
	const carry = (press: PressPlace, modifier: number): LocalDrag | undefined => {
		if (!isFree()) return undefined;
		const hit = geometry.objectIdAt(press.place.x, press.place.y);
		if (hit === undefined) return undefined;
		GraphicSelection.pressedAt = pointOf(press.place);
		const carried = Interaction.context().takesHoldFor(hit, modifier);
		if (carried === undefined) return undefined;
		// Asked only once something would be carried, and before anything is selected.
		if (ChangeOutbox.undoOnItsWay()) return heldBack(press, modifier);
		GraphicSelection.selectObjects([carried]);
		GraphicSelection.updateSelectionSection();
		const section = GraphicSelection.selectionSection;
		return section && carrying(section, press);
	};

	/** Until an undo has been answered, nobody knows where the object stands. */
	const heldBack = (press: PressPlace, modifier: number): LocalDrag => ({
		scrolls: false,
		moveTo(place) {
			// The first move after the answer runs all of `carry` again from the original press,
			// so the hit test meets the objects as they stand by then. The same move goes straight
			// to the new drag, which is returned in place of this one. If nothing can be carried
			// there any more, the result is undefined.
			if (!ChangeOutbox.undoOnItsWay()) return carry(press, modifier)?.moveTo(place);
			GraphicSelection.selectionSection?.showTheHoldBack();
			return this;
		},
		end() {},
	});

	/** A frame or a lasso. The section that shows the objects draws it. */
	const drawn = (shape: DragSelect): LocalDrag => {
		// Shared with `pointer`, which keeps the lasso's cursor for as long as a lasso is set
		// here; `end` clears it.
		geometry.dragSelect = shape;
		return {
			scrolls: true,
			moveTo(place) {
				shape.dragTo(pointOf(place));
				app.sectionContainer.requestReDraw();
				return this;
			},
			end(place) {
				geometry.dragSelect = undefined;
				app.sectionContainer.requestReDraw();
				// An end without a place selects nothing, and the earlier selection stays. The
				// shape has been taken away by then in either case.
				const selected = place && shape.selects();
				if (!selected) return;
				GraphicSelection.selectObjects(selected);
				GraphicSelection.updateSelectionSection();
			},
		};
	};

	return {
		click({ place: { x, y }, modifier }) {
			if (!isFree()) return false;
			GraphicSelection.pressedAt = new Point(x, y);
			return shown(Interaction.context().press(geometry.objectIdAt(x, y), modifier));
		},
		altClick({ place: { x, y }, modifier }) {
			if (!isFree()) return false;
			GraphicSelection.pressedAt = new Point(x, y);
			const backwards = (modifier & VYXModifier.SHIFT) !== 0;
			// Takes every object at the place, not just one as `click` does; Shift reverses the
			// direction.
			return shown(Interaction.context().altPress(geometry.objectIdsAt(x, y), backwards));
		},
		clicks({ place: { x, y } }, count) {
			// Counts other than two answer false, so a third press in a row opens nothing.
			return count === 2 && isFree() && Interaction.context().doublePress(geometry.objectIdAt(x, y));
		},
		carry,
		pointer({ place: { x, y }, modifier }) {
			// Doesn't ask `isFree`: the cursor still answers to objects while text is being
			// written.
			if (!geometry.answersPointer()) return undefined;
			// Between the objects of a sheet are its cells.
			if (app.map._docLayer.isTavlo() && geometry.objectIdAt(x, y) === undefined) return undefined;
			if (geometry.dragSelect instanceof LassoSelect) return LassoSelect.pointer();
			const pointer = geometry.pointerAt(x, y);
			const beginsLasso =
				pointer === 'default' &&
				LassoSelect.drawnWith(modifier) &&
				!app.sectionContainer.isDraggingSomething() &&
				LassoSelect.mayBeginAt(new Point(x, y));
			return beginsLasso ? LassoSelect.pointer() : (Cursor.getCustomCursor(pointer) ?? pointer);
		},
		select({ place, modifier }) {
			const press = pointOf(place);
			// The lasso is asked only where no frame begins.
			const shape = FrameSelect.begins(press, modifier) ?? LassoSelect.begins(press, modifier);
			return shape && drawn(shape);
		},
	};
}

function carrying(section: SelectionSection, { place }: PressPlace): LocalDrag {
	section.beginCarrying(pointOf(place));
	return {
		scrolls: false,
		moveTo(place) {
			section.carryTo(pointOf(place));
			return this;
		},
		end(place) {
			// Ending without a place calls the carrying off instead of finishing it.
			if (place) section.finishCarrying(pointOf(place));
			else section.cancelCarrying();
		},
	};
}
