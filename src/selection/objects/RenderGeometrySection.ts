/**
 * Lies over a page that is drawn from its objects, and draws the outline of the one under the pointer. While it is there,
 * the client answers what is pressed. Embedding code finds all questions about the objects here; our own imports them.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { pressTakers } from '../../canvas/sections/pointer/presses';
import { textPresses } from '../../canvas/sections/vector/textPresses';
import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';
import { outlineOf as outlineOfSolid } from '../../geometry/scenes/outlines';
import { sceneOf } from '../../geometry/scenes/scenes';
import { reportMousePointer } from '../../protocol/objects/selection';
import { ObjectKind } from '../../protocol/vectors/pages';
import { outlineOf, pathOfUnitSquare } from '../../vector/hits/VectorHitTest';
import { Interaction } from '../Interaction';
import { objectPresses } from '../presses';
import { selection } from '../selection';
import { tablePresses } from '../tables/presses';
import { writtenText } from '../writtenText';
import * as boxes from './boxes';
import * as hits from './hits';
import * as nesting from './nesting';
import * as page from './page';
import * as pendingChanges from './pendingChanges';
import * as pressed from './pressed';

/** What a frame or a lasso has caught so far, while somebody draws it. */
export interface DragSelect {
	/**
	 * Gets the section itself, since onDraw hands over the whole drawing and adds no outline of
	 * its own.
	 */
	draw(section: CanvasSectionObject): void;
}

/** Core pixels: a dash and a gap. */
const hoverDashes = [3, 3];

export class RenderGeometrySection extends CanvasSectionObject {
	static {
		// Static methods exist before this block runs, so an export with the same name as one of
		// them, or as one from an earlier module, would replace it.
		Object.assign(RenderGeometrySection, boxes, hits, nesting, page, pendingChanges, pressed);
	}

	static readonly hoverDashes = hoverDashes;
	/**
	 * While this is set it wins over an interaction mode and over a drag in paintsSomething, but
	 * not over a zoom animation.
	 */
	static dragSelect?: DragSelect;

	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	/** What is outlined: the pointer moves on it without a redraw. */
	private drawnHit = '';

	constructor() {
		super(CSections.RenderGeometry.name, CSections.RenderGeometry);
	}

	static ofPage(): RenderGeometrySection | undefined {
		return app.sectionContainer?.getSectionWithName(CSections.RenderGeometry.name);
	}

	/** Whether the client knows what lies under the pointer. */
	static answersPointer(): boolean {
		return (
			RenderManager.drawsFromObjects() &&
			!app.file.fileBasedView &&
			RenderGeometrySection.ofPage() !== undefined
		);
	}

	static hoverColor(): string {
		// With `||` an empty colour falls back to the grey, too.
		return themeColor('--color-border-darker') || '#c0bfbc';
	}

	/**
	 * What is registered here hangs on the section's signal, so that nothing goes on answering for
	 * a section that is gone.
	 */
	override onInitialize(): void {
		const { signal } = this;
		pressTakers.add('objects', objectPresses, signal);
		pressTakers.add('tables', tablePresses, signal);
		const caretMoves = RenderManager.drawsSlidesFromVectors() && RenderManager.caretMoves();
		if (caretMoves) pressTakers.add('text', textPresses(writtenText(caretMoves)), signal);
		const onChange = () => {
			// Comes before the redraw: the last hit is kept by place, version and edited object,
			// and a pointer at rest could get the old answer after a change that leaves all of
			// these alike.
			hits.forgetTheLastHit();
			app.sectionContainer.requestReDraw();
		};
		vectorChanges.add(onChange);
		// The listener was added without the signal, so it has to be taken out by hand.
		signal.addEventListener('abort', () => vectorChanges.remove(onChange));
		app.events.on('pointeronthepage', () => this.redrawWhenHitMoved(), signal);
		this.containerObject?.canvas.addEventListener('mouseleave', () => this.redrawWhenHitMoved(), { signal });
		app.map.stateChangeHandler.follow(
			'.vyx:SwitchControlDesignMode',
			() => this.formControlModeChanged(),
			signal,
		);
		// The client works out the pointer's shape itself from now on, except in a spreadsheet.
		// onRemove asks the server for it again.
		if (!app.map._docLayer.isTavlo()) this.requestPointerFromServer(false);
	}

	override onRemove(): void {
		this.requestPointerFromServer(true);
	}

	private requestPointerFromServer(wanted: boolean): void {
		app.socket.sendMessage(reportMousePointer.write({ wanted }));
	}

	/** Controls of forms are objects only while the form is designed. */
	private formControlModeChanged(): void {
		// Whether a control can be hit depends on the design mode, which isn't part of the key of
		// the last hit.
		hits.forgetTheLastHit();
		const { selectedObjectIDs: selected } = selection;
		const selectable = page.theSelectable(selected);
		// A shorter list means that controls were selected: of [3, 8] with the control 8, [3]
		// stays. With equal lengths the selection is left alone.
		if (selectable.length < selected.length) {
			selection.selectObjects(selectable);
			selection.updateSelectionSection();
		}
		app.sectionContainer.requestReDraw();
	}

	private hitUnderMouse(): hits.ObjectHit | undefined {
		const place = app.activeDocument.mouseControl.placeUnderPointer();
		return place && hits.hitObjectInDocument(place.x, place.y);
	}

	private redrawWhenHitMoved(): void {
		// Nothing is outlined meanwhile.
		if (selection.selectionSection?.isDragged()) return;
		const met = this.hitUnderMouse();
		// Has to be put together just as outlineHitUnderMouse does it, or each move would redraw.
		// From '12:fill' to '12:text' counts as a change, a move within the same fill doesn't.
		if ((met ? `${met.id}:${met.hit.kind}` : '') !== this.drawnHit) app.sectionContainer.requestReDraw();
	}

	override paintsSomething(): boolean {
		if (app.sectionContainer.isInZoomAnimation()) return false;
		if (RenderGeometrySection.dragSelect) return true;
		return !Interaction.modeOn() && !selection.selectionSection?.isDragged();
	}

	override onDraw(): void {
		const { dragSelect } = RenderGeometrySection;
		if (dragSelect) dragSelect.draw(this);
		else this.outlineHitUnderMouse();
	}

	private outlineHitUnderMouse(): void {
		const met = this.hitUnderMouse();
		// Noted before the early returns below: an object that gets no outline, such as a selected
		// one, also counts as drawn, and moving on it asks for no further redraws.
		this.drawnHit = met ? `${met.id}:${met.hit.kind}` : '';
		const data = page.currentPart();
		if (!met || !data) return;
		// The outline shows what a press would take, which can be another object than the one that
		// was hit.
		const taken = pressed.whatAPressTakes(met.id);
		if (selection.selectedObjectIDs.includes(taken) || pendingChanges.awaitsAnAnswer(taken)) return;
		const square = pathOfUnitSquare(page.transformOf(taken));
		// A chart that isn't open in its place is outlined as one box, without going into its
		// parts.
		const isClosedObject =
			page.objectOf(taken)?.objectKind === ObjectKind.chart && taken !== selection.inPlaceObject;
		const outlines = isClosedObject
			? []
			: nesting
					.theOnesThatDraw([taken])
					.flatMap((id) =>
						sceneOf(data, id) === undefined
							? (outlineOf(data.objects.get(id)?.primitives) ?? [])
							: (outlineOfSolid(data, id) ?? []),
					);
		// With no outline of its own, the object gets the path that was hit, then its square. If
		// neither is known, the list is empty and nothing is stroked.
		const path = outlines.length ? outlines : [met.hit.path ?? square].filter((known) => known !== undefined);
		drawInTwips(this, (context) => {
			context.strokeStyle = RenderGeometrySection.hoverColor();
			context.lineWidth = app.pixelsToTwips;
			// The context measures in twips, so pixels are converted: at 15 twips to a pixel the
			// line is 15 wide and each dash 45 long, which is 3 pixels at any zoom.
			context.setLineDash(hoverDashes.map((length) => length * app.pixelsToTwips));
			for (const outline of isClosedObject && square ? [square] : path) context.stroke(outline);
		});
	}
}
