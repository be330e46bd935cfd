/** Carries what is selected, by the mouse or by arrow keys: it shows at once, and the server hears where it lies in the end. */

import type { InputTicket } from '../../app/connection/InputSequence';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { XY } from '../../geometry/XY';
import { setObjectTransform } from '../../protocol/objects/changes';
import { framingBox } from '../handles/framing';
import { Interaction } from '../Interaction';
import { changeOutbox } from '../keys/ChangeOutbox';
import { boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { currentPart, transformOf } from '../objects/page';
import { changeObjects } from '../objects/pendingChanges';
import type { Held, SelectionInteraction } from './SelectionInteraction';
import { SelectionSnap } from './SelectionSnap';

/** Twips of an object that stay on the page: beyond its edge nobody finds it again. */
const LEAST_ON_PAGE = 567;

/** Has the objects put through a change. Nothing where none of them has a place of its own. */
export function transformObjects(objectIds: readonly number[], change: Matrix2D): InputTicket | undefined {
	const to = Interaction.context()
		.theOnesAChangeNames(objectIds)
		.flatMap((id) => {
			const transform = transformOf(id)?.then(change).toArray();
			return transform ? [{ id, transform }] : [];
		});
	if (!to.length) return undefined;
	const ids = to.map(({ id }) => id);
	const ticket = changeOutbox.send(setObjectTransform.write({ to }), ids);
	changeObjects(ids, change, ticket);
	return ticket;
}

/** How far they may go of a way, in whole twips. */
export function heldOnThePage(objectIds: readonly number[], way: XY): XY {
	const by = Interaction.context().heldToItsWay(objectIds, way);
	const page = currentPart();
	const box = boxOfAll(theOnesThatDraw(objectIds));
	return page && box ? heldInSight(box, by, page.slideWidth, page.slideHeight) : by;
}

/** How far a box may go of a way, on a page of that size. */
export function heldInSight(
	{ minX, minY, maxX, maxY }: Range2D,
	{ x, y }: XY,
	pageWidth: number,
	pageHeight: number,
): XY {
	const held = (by: number, start: number, end: number, length: number) => {
		const room = Math.min(LEAST_ON_PAGE, end - start);
		// What lies further out already only comes back.
		return Math.round(Math.max(Math.min(0, room - end), Math.min(by, Math.max(0, length - room - start))));
	};
	return { x: held(x, minX, maxX, pageWidth), y: held(y, minY, maxY, pageHeight) };
}

/** The mouse has taken hold of the selected objects. Each move counts from where they were then. */
export class MovingInteraction implements SelectionInteraction {
	private by: XY = { x: 0, y: 0 };
	readonly snap: SelectionSnap;
	/** Around the objects, before the drag. */
	private readonly box: Range2D | undefined;

	/** `at` is the place that was pressed. */
	constructor(
		private readonly objectIds: readonly number[],
		private readonly at: XY,
	) {
		this.snap = new SelectionSnap(objectIds);
		this.box = framingBox(objectIds);
	}

	move(to: XY, held: Held): void {
		const { box } = this;
		const [x, y] = [to.x - this.at.x, to.y - this.at.y];
		const further = box
			? this.snap.look(new Range2D(box.minX + x, box.minY + y, box.maxX + x, box.maxY + y), held)
			: { x: 0, y: 0 };
		this.by = heldOnThePage(this.objectIds, { x: x + further.x, y: y + further.y });
	}

	/** Nothing while they are where they were. */
	transformation(): Matrix2D | undefined {
		const { x, y } = this.by;
		return x || y ? new Matrix2D(1, 0, 0, 1, x, y) : undefined;
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		const change = this.transformation();
		if (change) transformObjects(this.objectIds, change);
	}
}
