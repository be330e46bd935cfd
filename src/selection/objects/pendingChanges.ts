/**
 * Changes of objects that this view has made and the server hasn't answered. They are laid over the objects at once, so the
 * page, the frame around the selection and every press go by what people see. An answer takes the place of all that; what it
 * doesn't include yet is laid over it again.
 */

import type { InputTicket } from '../../app/connection/InputSequence';
import { RenderManager } from '../../app/tiles/RenderManager';
import { Matrix2D } from '../../geometry/Matrix2D';
import { mapped } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { MatrixValues, Primitive, RunPrimitive, Transform } from '../../protocol/vectors/primitives';
import { layAnew } from '../../vector/previews/CaptionTail';
import { TextRun } from '../../vector/typing/TextRun';
import { selection } from '../selection';
import { boxOfTheObject, boxTurnedWith } from './boxes';
import { forgetTheConnectors, layTheConnectors, movedConnector } from './followingConnectors';
import { currentPart, entriesOf } from './page';

/** In twips: the server may round what it was told. */
const TOLERANCE = 1;
const TAIL_END_HANDLE = 9;

/** How an object looks after a change of the page. */
type Lay = (object: VectorEntry, change: Matrix2D) => VectorEntry;

export class PendingChange {
	private constructor(
		/** On the page. It acts after the object's own mapping. */
		public change: Matrix2D,
		readonly ticket: InputTicket | undefined,
		private mapping: Matrix2D,
		private box: Range2D | undefined,
		public lay: Lay,
	) {}

	/** Right after it was laid over the object. Nothing for one that no answer could be held against. */
	static leftOn(
		change: Matrix2D,
		object: VectorEntry,
		ticket?: InputTicket,
		lay: Lay = layOverTheObject,
	): PendingChange | undefined {
		const mapping = mappingOf(object);
		return mapping && new PendingChange(change, ticket, mapping, boxOfTheObject(object), lay);
	}

	/** Whether an answer that names this number as the newest input includes it. One without a ticket is in the next. */
	appliedBy(inputSequence: number): boolean {
		return this.ticket ? this.ticket.appliedBy(inputSequence) : true;
	}

	answeredBy(answer: Matrix2D): boolean {
		return answer.equals(this.mapping, TOLERANCE);
	}

	answeredInTheBox(object: VectorEntry): boolean {
		const [box, answer] = [this.box, boxOfTheObject(object)];
		if (!box || !answer) return false;
		const edges = ['minX', 'minY', 'maxX', 'maxY'] as const;
		return edges.every((edge) => Math.abs(box[edge] - answer[edge]) < TOLERANCE);
	}

	laidAgainOn(object: VectorEntry): void {
		this.mapping = mappingOf(object) ?? this.mapping;
		this.box = boxOfTheObject(object);
	}

	/** While a key is held its message grows, and there is one change for all of it. */
	growBy(change: Matrix2D, object: VectorEntry, lay: Lay): void {
		this.change = this.change.then(change);
		this.lay = lay;
		this.laidAgainOn(object);
	}
}

/** What lies in a 3D scene has no place of its own on the page. */
const mappingOf = ({ transform, transform3D }: VectorEntry): Matrix2D | undefined =>
	Matrix2D.fromArray(transform) ?? (transform3D && Matrix2D.IDENTITY);

interface Changed {
	changes: PendingChange[];
	/** As the server has sent it, and as it lies on the page. */
	sent: VectorEntry;
	laid: VectorEntry;
}

const pending = new Map<number, Changed>();

export const awaitsAnAnswer = (objectId: number): boolean => pending.has(objectId);

/** The message with the ticket tells the server of it. What somebody writes in an object goes along. */
export function changeObjects(
	objectIds: readonly number[],
	change: Matrix2D,
	ticket?: InputTicket,
	lay: Lay = layOverTheObject,
): void {
	const data = currentPart();
	if (!data) return;
	const ids = withTheirTexts(objectIds);
	if (!ids.length) return;
	RenderManager.changeBelowTyping(() => {
		const before = ids.map((id) => data.objects.get(id)!);
		for (const object of before) data.objects.set(object.id, lay(object, change));
		layTheConnectors(data, ids);
		for (const object of before) keep(object, data.objects.get(object.id)!, change, ticket, lay);
	});
	RenderManager.changedHere();
}

/** The objects that the page holds, each with the texts that are being written in it. */
export function withTheirTexts(objectIds: readonly number[]): number[] {
	const data = currentPart();
	const ids = new Set(objectIds);
	const isMeant = ({ id, kind, parent }: VectorEntry) =>
		ids.has(id) || (kind === 'texteditoverlay' && ids.has(parent!));
	return data
		? entriesOf(data)
				.filter(isMeant)
				.map(({ id }) => id)
		: [];
}

export function changeObject(objectId: number, change: Matrix2D, ticket?: InputTicket): void {
	changeObjects([objectId], change, ticket);
}

/** By more than a mapping of the page. It is asked again about what the server has made of the object meanwhile. */
export function changeObjectBy(
	objectId: number,
	lay: (object: VectorEntry) => VectorEntry,
	ticket: InputTicket,
): void {
	const layOnIt: Lay = (object) => (object.id === objectId ? lay(object) : object);
	changeObjects([objectId], Matrix2D.IDENTITY, ticket, layOnIt);
}

function keep(
	before: VectorEntry,
	laid: VectorEntry,
	change: Matrix2D,
	ticket: InputTicket | undefined,
	lay: Lay,
): void {
	const { id } = before;
	const known = pending.get(id);
	const latest = known?.changes.at(-1);
	if (latest && ticket && latest.ticket === ticket) {
		latest.growBy(change, laid, lay);
		known!.laid = laid;
		return;
	}
	const made = PendingChange.leftOn(change, laid, ticket, lay);
	if (!made) return;
	pending.set(id, { sent: known?.sent ?? before, laid, changes: [...(known?.changes ?? []), made] });
}

/** Ids without a list: anything may have changed. `inputSequence` is this view's newest input that the answer includes. */
export function takeUpTheAnswers(answered?: readonly number[], inputSequence?: number): void {
	// A change that no answer has brought.
	if (answered && !answered.length) return;
	const changedElsewhere = (answered ?? []).filter((id) => !pending.has(id));
	const unforeseen = [...changedElsewhere, ...(pending.size ? reconcileAll(inputSequence) : [])];
	if (unforeseen.length) selection.unpredictedAnswer(unforeseen);
}

/** Gives those that the server has elsewhere than was foreseen here. */
function reconcileAll(inputSequence: number | undefined): number[] {
	const unforeseen: number[] = [];
	RenderManager.changeBelowTyping(() => {
		for (const id of [...pending.keys()]) if (!reconcile(id, inputSequence)) unforeseen.push(id);
		const data = currentPart();
		if (data) layTheConnectors(data, [...pending.keys()]);
		for (const [id, known] of pending) known.laid = data?.objects.get(id) ?? known.laid;
		if (!pending.size) forgetTheConnectors();
	});
	return unforeseen;
}

/** False where the server has the object elsewhere than was foreseen here. */
function reconcile(id: number, inputSequence: number | undefined): boolean {
	const known = pending.get(id)!;
	const data = currentPart();
	const object = data?.objects.get(id);
	const answer = object && mappingOf(object);
	if (!data || !object || !answer) {
		pending.delete(id);
		return true;
	}
	// The answer was about others, and all of it lies here still.
	if (object === known.laid) return true;
	const { rest, foreseen } =
		inputSequence === undefined
			? heldAgainstThePlace(known.changes, object, answer)
			: heldAgainstTheNumber(known.changes, inputSequence, object, answer);
	let laid = object;
	for (const each of rest) {
		laid = each.lay(laid, each.change);
		each.laidAgainOn(laid);
	}
	data.objects.set(id, laid);
	if (rest.length) pending.set(id, { changes: rest, sent: object, laid });
	else pending.delete(id);
	return foreseen;
}

interface Held {
	/** Still to be laid on. */
	rest: PendingChange[];
	foreseen: boolean;
}

export function heldAgainstTheNumber(
	laid: readonly PendingChange[],
	inputSequence: number,
	object: VectorEntry,
	answer: Matrix2D,
): Held {
	const newest = laid.findLast((change) => change.appliedBy(inputSequence));
	return {
		rest: laid.filter((change) => !change.appliedBy(inputSequence)),
		foreseen: !newest || newest.answeredBy(answer) || newest.answeredInTheBox(object),
	};
}

export function heldAgainstThePlace(
	laid: readonly PendingChange[],
	object: VectorEntry,
	answer: Matrix2D,
): Held {
	const exact = laid.findIndex((change) => change.answeredBy(answer));
	const at = exact < 0 ? laid.findIndex((change) => change.answeredInTheBox(object)) : exact;
	return { rest: at < 0 ? [] : laid.slice(at + 1), foreseen: at >= 0 };
}

/** Nobody will answer them any more: the objects are where the server last had them. */
export function forgetTheChanges(): void {
	const data = currentPart();
	RenderManager.changeBelowTyping(() => {
		for (const [id, { sent, laid }] of pending)
			if (data?.objects.get(id) === laid) data.objects.set(id, sent);
		pending.clear();
		forgetTheConnectors(data);
	});
	RenderManager.changedHere();
}

// --- How an object looks after a change

/** A new record: others may still hold the one from before, and know by it what has changed. */
export function layOverTheObject(object: VectorEntry, change: Matrix2D): VectorEntry {
	if (object.routing) return movedConnector(object, change);
	const { x, y, caption, handles, path } = object;
	const before = Matrix2D.fromArray(object.transform);
	const laid: VectorEntry = { ...object, primitives: wrapped(object.primitives, change) };
	if (before) laid.transform = before.then(change).toArray();
	const placement = Matrix2D.fromArray(object.scene3D?.placement);
	if (placement) laid.scene3D = { ...object.scene3D!, placement: placement.then(change).toArray() };

	if (x !== undefined && y !== undefined) {
		const box = boxOfTheObject(object)!;
		const isTurned = Math.abs(change.b) > 1e-9 || Math.abs(change.c) > 1e-9;
		const { minX, minY, width, height } =
			before && isTurned ? boxTurnedWith(box, before, change) : box.transform(change);
		Object.assign(laid, { x: minX, y: minY, width, height });
	}
	const moved = <Place extends { x: number; y: number }>(place: Place): Place => {
		const to = change.apply(place.x, place.y);
		return { ...place, x: to.x, y: to.y };
	};
	// The tail of a caption ends where it did.
	const staysBehind = ({ kind }: { kind: number }) => caption !== undefined && kind === TAIL_END_HANDLE;
	if (handles) laid.handles = handles.map((handle) => (staysBehind(handle) ? handle : moved(handle)));
	if (path) laid.path = path.map((polygon) => mapped(polygon, change));
	layAnew(laid);
	return laid;
}

/** However many changes there are, one transform holds them all. */
function wrapped(
	primitives: readonly Primitive[] | undefined,
	change: Matrix2D,
): readonly Primitive[] | undefined {
	if (!primitives?.length) return primitives;
	const [only, ...others]: readonly Transform[] = primitives as Transform[];
	const wrap = !others.length && only.type === 'transform' ? Matrix2D.fromArray(only.matrix) : undefined;
	const [before, after] = wrap ? [wrap, wrap.then(change)] : [Matrix2D.IDENTITY, change];
	const children = keepTheTextAsLaidOut((wrap ? only.children : primitives) ?? [], change, before, after);
	return [{ ...(wrap ? only : { type: 'transform' }), matrix: after.toArray(), children } as Transform];
}

/**
 * Letters keep their size, and are turned but never mirrored: the server lays the text out anew when it answers. The wraps
 * are what lies around the list before and after the change; `inside` is what lies between.
 */
export function keepTheTextAsLaidOut(
	primitives: readonly Primitive[],
	change: Matrix2D,
	wrapBefore: Matrix2D,
	wrapAfter: Matrix2D,
	inside = Matrix2D.IDENTITY,
): readonly Primitive[] {
	const { a, b, c, d } = change;
	// What only moves takes its letters along.
	if (a === 1 && b === 0 && c === 0 && d === 1) return primitives;
	return primitives.map((primitive) => {
		if (TextRun.isTextRun(primitive)) return placedAnew(primitive, change, wrapBefore, wrapAfter, inside);
		const { children } = primitive;
		if (!children) return primitive;
		const within = TextRun.childMatrix(primitive, inside);
		return { ...primitive, children: keepTheTextAsLaidOut(children, change, wrapBefore, wrapAfter, within) };
	});
}

/** Above the baseline, in font sizes: the middle of small letters. */
const MIDDLE_OF_LETTERS = 0.35;

function placedAnew(
	run: RunPrimitive,
	change: Matrix2D,
	wrapBefore: Matrix2D,
	wrapAfter: Matrix2D,
	inside: Matrix2D,
): RunPrimitive {
	const own = Matrix2D.fromArray(run.matrix);
	const outwards = inside.then(wrapAfter).invert();
	if (!own || !outwards) return run;
	const { a, b, c, d } = change;
	const turn = a * d - b * c > 0 ? Math.atan2(b - c, a + d) : 0;
	const { fontSize = 12, advances, text = '', textLength = text.length } = run;
	const length = advances?.length
		? advances.reduce((sum, advance) => sum + advance, 0)
		: textLength * fontSize * 0.5;
	const place = own.then(inside).then(wrapBefore);
	const middle = place.apply(length / 2 / fontSize, -MIDDLE_OF_LETTERS);
	const to = change.apply(middle.x, middle.y);
	const moved = place
		.rotateAround(middle.x, middle.y, turn)
		.translate(to.x - middle.x, to.y - middle.y)
		.then(outwards);
	return { ...run, matrix: moved.toArray() as MatrixValues };
}
