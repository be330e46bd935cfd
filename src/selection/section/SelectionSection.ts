/**
 * Draws what is selected, over a page that is drawn from its objects: a frame around it, and a band around each group that
 * people are in.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { app } from '../../core/app';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import * as VectorOutline from '../../vector/hits/VectorOutline';
import { Interaction } from '../Interaction';
import { changeOutbox } from '../keys/ChangeOutbox';
import { boxOfAll } from '../objects/boxes';
import { connectorsOf, connectorsWhileMoved } from '../objects/followingConnectors';
import { standingFor, theOnesThatDraw } from '../objects/nesting';
import { currentPart } from '../objects/page';
import { withTheirTexts } from '../objects/pendingChanges';
import { HandleLook } from './HandleLook';
import type { MovingInteraction } from './moving';

/** Core pixels between a group and the band around it. */
const BAND = 6;

export abstract class SelectionSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private bands: Range2D[] = [];
	/** While the mouse carries the objects. */
	private interaction?: MovingInteraction;
	/** A key or a drag waits until an undo is answered. */
	private isHeldBack = false;
	/** The keyboard's way over the handles. */
	readonly travel?: { leave(): void };
	/** The points of the one path that is selected. */
	readonly pathGroup?: { canBeClosedOrOpened(): boolean; isClosed(): boolean };

	constructor(
		name: string,
		protected objectIds: readonly number[],
	) {
		super(name, CSections.SelectionRectangle);
	}

	/** In twips, as hairlines. Without dashes they are whole. */
	static strokeOutline(
		context: CanvasRenderingContext2D,
		outlines: readonly PathPolygon[],
		colour: string,
		dashes: readonly number[] = [],
	): void {
		context.strokeStyle = colour;
		context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
		context.setLineDash(dashes.map((length) => length * app.pixelsToTwips));
		context.stroke(VectorOutline.pathOf(outlines));
	}

	setObjects(ids: readonly number[]): void {
		this.objectIds = ids;
	}

	selectedObjects(): readonly number[] {
		return this.objectIds;
	}

	/** The selected objects, or what is known of them, are others now. */
	refresh(): void {
		const groups = Interaction.context().showsGroupBands() ? Interaction.groupsAbove(this.objectIds) : [];
		this.bands = groups.flatMap((group) => boxOfAll(theOnesThatDraw([group])) ?? []);
	}

	/** What is drawn around the selected objects. */
	protected abstract outlines(): PathPolygon[];

	override onDraw(): void {
		const band = BAND * app.dpiScale * app.pixelsToTwips;
		const data = currentPart();
		const change = this.interaction?.transformation();
		drawInTwips(this, (context) => {
			if (data && change) {
				const { objects, connectors } = this.drawnHere();
				RenderManager.renderPrimitives(context, data, connectorsWhileMoved(data, objects, change));
				const others = objects.filter((id) => !connectors.includes(id));
				RenderManager.renderObjectsWith(context, data, others, change);
				change.applyTo(context);
			}
			const bands = this.bands.map((box, depth) =>
				outlineOf(box.expand(band * (depth + 1), band * (depth + 1))),
			);
			SelectionSection.strokeOutline(context, bands, HandleLook.outlineColour, [4, 3]);
			const dashes = this.isHeldBack ? [2, 2] : [];
			SelectionSection.strokeOutline(context, this.outlines(), HandleLook.outlineColour, dashes);
		});
	}

	// --- The mouse carries them. The page leaves them out meanwhile, and this draws them.

	isDragged(): boolean {
		return this.interaction !== undefined;
	}

	beginInteraction(interaction: MovingInteraction): void {
		this.interaction = interaction;
	}

	showInteraction(): void {
		const { objects, connectors } = this.drawnHere();
		RenderManager.drawnElsewhere(this.interaction?.transformation() ? [...objects, ...connectors] : []);
		this.containerObject?.requestReDraw();
	}

	endTheInteraction(): void {
		this.interaction = undefined;
		this.showInteraction();
	}

	/** What is carried, and the connectors that follow; one that is carried itself is among both. */
	private drawnHere(): { objects: number[]; connectors: number[] } {
		const data = currentPart();
		const objects = withTheirTexts(theOnesThatDraw(standingFor(this.objectIds)));
		return { objects, connectors: data ? connectorsOf(data, objects) : [] };
	}

	/** Whoever would change the objects waits for the answer to an undo. */
	showTheHoldBack(): void {
		if (this.isHeldBack) return;
		this.isHeldBack = true;
		this.containerObject?.requestReDraw();
		changeOutbox.whenTheUndosAreIn(() => {
			this.isHeldBack = false;
			this.containerObject?.requestReDraw();
		});
	}

	/** Shift, Alt or Ctrl goes down or comes up. True when the drag that runs has used it. */
	keysChanged(_event: KeyboardEvent, _modifier: number): boolean {
		return false;
	}

	/** Whatever waits for an answer about this object, or about any, has it. */
	theEngineAnswered(_objectId?: number): void {}

	/** The objects lie elsewhere than was thought. */
	forgetTheSquare(): void {}
}

export function outlineOf({ minX, minY, maxX, maxY }: Range2D): PathPolygon {
	const corners = [
		[minX, minY],
		[maxX, minY],
		[maxX, maxY],
		[minX, maxY],
	];
	return { closed: true, points: corners.map(([x, y]) => ({ x, y })) };
}
