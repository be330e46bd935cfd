/*
 * Shows the glue points of an object as handles, and lets people move, add, delete and set them.
 * Each change goes out as a message through changeOutbox and isn't written into the object here.
 * Meanwhile HeldSteps keeps the place of a moved point, and the module's `openMenu` keeps what was
 * chosen in the menu. A handle knows its point only by the id in its name, from which the point is
 * looked up anew each time. When the objects change, followTheObjects brings the open menu into
 * line with them.
 */
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { GluePoint } from '../../../geometry/connectors/ConnectorRouting';
import { routeWithAGluePoint, tiedTo } from '../../../geometry/connectors/moving';
import { nodeOf, tiePoint } from '../../../geometry/connectors/ties';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import {
	deleteObjectGluePoint,
	insertObjectGluePoint,
	setObjectGluePoint,
	setObjectGluePointAnchor,
	setObjectGluePointWayOut,
} from '../../../protocol/objects/handles';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import { ShapingInteraction } from '../../drags/shaping';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { currentPart, transformOf } from '../../objects/page';
import { HandleGroup } from '../HandleGroup';
import { HandleLook } from '../HandleLook';
import { HeldSteps } from '../HeldSteps';
import { openAMenuAt, openAMenuBelow, updateTheMenu } from '../menus';
import type { SelectionHandle } from '../SelectionHandle';
import {
	entriesOf,
	entriesOfTheShape,
	MENU,
	type PointState,
	type Side,
	stateOf,
	switchedWay,
	waysOf,
} from './tiePointMenu';

const ADD_MENU = 'tie-point-add-menu';
/**
 * A handle's name is its kind, a dot and the id. held() reads what follows the first dot, so a
 * kind must not contain one.
 */
const OWN = 'GluePoint';
/** What an object without points has: nobody changes these. */
const FALLBACK = 'DefaultGluePoint';

/** Clockwise, with their directions on the page in radians. */
const sides: readonly [side: Side, direction: number][] = [
	['right', 0],
	['bottom', Math.PI / 2],
	['left', Math.PI],
	['top', (3 * Math.PI) / 2],
];

/** What was chosen in the open menu, ahead of the server. */
interface OpenMenu {
	objectId: number;
	glue: number;
	/** As the server has told it last. */
	shown: PointState;
	/** With all that was chosen since. */
	asked: PointState;
	/**
	 * Choices not yet answered. ask() adds one, and each report that changes the point takes one
	 * away.
	 */
	waiting: number;
}

let openMenu: OpenMenu | undefined;
/** By the ids of objects: several may be added before the first one comes back. */
const lastGlueSent = new Map<number, number>();

/** The points of the selected object to which connectors are tied. While they show, the frame's own handles are away. */
export class TiePointHandles extends HandleGroup {
	override readonly name = 'tiePoints';

	override isShown(): boolean {
		return this.selection.tiePointsAreShown();
	}

	override handles(): SelectionHandle[] {
		const { object } = this;
		const node = nodeOf(object);
		// An object with a `routing` of its own is offered no points.
		if (!object || !node || object.routing || !this.isShown()) return [];
		// Points lie on the object's unit square, and the transform brings them onto the page. One
		// without an id gets a name that held() reads as NaN, which equals no id: it is drawn, but
		// can't be moved or deleted.
		const own = node.gluePoints.map(({ id, x, y }, at): SelectionHandle => {
			const point = node.transform.apply(x, y);
			return {
				name: `${OWN}.${id ?? `without id ${at}`}`,
				kind: OWN,
				point: new SimplePoint(point.x, point.y),
				cursor: 'pointer',
			};
		});
		const fallbacks = [0, 1, 2, 3].map((at): SelectionHandle => {
			const { point } = tiePoint(node, { autoVertex: true }, at)!;
			const place = new SimplePoint(point.x, point.y);
			return { name: `${FALLBACK}.${at}`, kind: FALLBACK, point: place, deactivated: true };
		});
		// Only the object's own points can have been moved ahead of the server, so only they go
		// through HeldSteps.
		return [...fallbacks, ...HeldSteps.laidOn(object.id, own)];
	}

	/** A nose for each way out. */
	override shape(context: CanvasRenderingContext2D, handle: SelectionHandle, grown: number): string {
		// The outline is a circle of four quarters, each centred on its side. They join up because
		// `sides` runs clockwise. For a way out the arc has no length and only leads to the start
		// of the quarter; two lines then go over the tip to its end. The tip lies at √2 times the
		// radius, where the tangents at both ends meet: with radius 10, the right nose runs from
		// (7.1, -7.1) over (14.1, 0) to (7.1, 7.1).
		const radius = HandleLook.widthOf('tiePoint') / 2 + grown;
		const point = this.held(handle);
		const ways = waysOf(point?.wayOut);
		const quarter = Math.PI / 4;
		for (const [side, direction] of sides) {
			context.arc(0, 0, radius, direction - quarter, direction + (ways.includes(side) ? -quarter : quarter));
			if (!ways.includes(side)) continue;
			const reach = radius * Math.SQRT2;
			context.lineTo(reach * Math.cos(direction), reach * Math.sin(direction));
			context.lineTo(radius * Math.cos(direction + quarter), radius * Math.sin(direction + quarter));
		}
		context.closePath();
		const colour = HandleLook.colorOf('tiePoint');
		if (handle.kind !== OWN) return HandleLook.blended(colour, -0.35);
		return point?.keepsItsDistance ? HandleLook.blended(colour, 0.35) : colour;
	}

	override reachOf(usual: number): number {
		return 2 * usual;
	}

	/**
	 * The kind must be asked as well as the id: the fallback "DefaultGluePoint.2" would otherwise
	 * pass for the object's own point 2. Fallbacks give undefined, which keeps them from being
	 * moved, deleted or given a menu.
	 */
	private held({ kind, name }: SelectionHandle): GluePoint | undefined {
		const id = Number(name.split('.')[1]);
		return kind === OWN ? this.object?.gluePoints?.find((point) => point.id === id) : undefined;
	}

	private canBeMoved(handle: SelectionHandle): boolean {
		const point = this.held(handle);
		return point !== undefined && !point.fromTheShape;
	}

	// --- Moving one. It stays on its object.

	override interactionFor(handle: SelectionHandle): SelectionInteraction | undefined {
		return this.canBeMoved(handle) ? new ShapingInteraction(this, handle) : undefined;
	}

	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY | undefined {
		if (!this.canBeMoved(handle)) return undefined;
		// The step is held on the object before it is sent, so keys can't push a point over the
		// edge.
		const { x, y } = this.holdInside(handle, HandleGroup.steppedBy(handle, towards, event));
		const to = new SimplePoint(x, y);
		this.handOver(handle, to);
		return to;
	}

	/**
	 * Limits apply on the unit square and not on the page, so they also fit a turned object. A
	 * share of (1.3, 0.4) becomes (1, 0.4) and is then taken back to the page. Without a transform
	 * that can be inverted, the place stays as asked.
	 */
	override holdInside(_handle: SelectionHandle, at: XY): XY {
		const share = this.shareAt(at);
		const held = (value: number) => Math.min(1, Math.max(0, value));
		return share ? transformOf(this.objectIds[0])!.apply(held(share.x), held(share.y)) : at;
	}

	/** On the object's unit square. */
	private shareAt({ x, y }: XY): XY | undefined {
		return this.object && transformOf(this.object.id)?.invert()?.apply(x, y);
	}

	/** The connectors that hold on to it, as they will run. */
	override ghost(handle: SelectionHandle, at: SimplePoint): PathPolygon[] | undefined {
		const { object } = this;
		const data = currentPart();
		const share = this.shareAt(at);
		// The route wants the place in the list and not the id. A handle without a point gives -1
		// and no ghost.
		const index = object?.gluePoints?.indexOf(this.held(handle)!) ?? -1;
		if (!object || !data || !share || index < 0) return undefined;
		return tiedTo(data, [object.id]).flatMap((id) => {
			const run = routeWithAGluePoint(data, data.objects.get(id)!, object.id, index, share);
			return run ? [{ points: run }] : [];
		});
	}

	override handOver(handle: SelectionHandle, to: SimplePoint): void {
		const { object } = this;
		// Compared with undefined below, since 0 would be an id like others.
		const glue = this.held(handle)?.id;
		const share = this.shareAt(to);
		if (!object || glue === undefined || !share) return;
		const message = setObjectGluePoint.write({ id: object.id, glue, x: share.x, y: share.y });
		const ticket = changeOutbox.send(message, [object.id, glue]);
		this.selection.travel.goAlong(handle.name, () => {
			// The ticket links the place held here to the message just sent.
			HeldSteps.hold(object.id, handle, to, ticket);
			this.selection.refresh();
		});
		this.selection.redraw();
	}

	// --- Menus

	override letGoWhereItWasPressed(handle: SelectionHandle): void {
		const { object } = this;
		const point = this.held(handle);
		if (!object || !point) return;
		// Whoever presses Delete next means this point, and not the object.
		this.selection.travel.goTo(handle.name);
		const below = HandleLook.widthOf('tiePoint') / 2;
		if (point.fromTheShape) {
			openAMenuBelow(handle, below, MENU, entriesOfTheShape, () => false);
		} else if (point.id !== undefined) {
			// Both states start out the same; `asked` runs ahead with each choice.
			const shown = stateOf(point);
			openMenu = { objectId: object.id, glue: point.id, shown, asked: shown, waiting: 0 };
			openAMenuBelow(handle, below, MENU, entriesOf(shown), (id) => this.choose(id));
		}
	}

	override pressByKey(handle: SelectionHandle, event: KeyboardEvent): boolean {
		return this.pressLikeAClick(handle, event);
	}

	/** True where the menu stays open: more may be chosen. */
	private choose(id: string): boolean {
		if (!openMenu) return false;
		// Choices build on `asked` and not on what the server told last. Left and then right
		// quickly after it give "horizontal", even if the first hasn't been answered yet.
		const { objectId, glue, asked } = openMenu;
		const which = { id: objectId, glue };
		if (id === 'delete') {
			this.delete(which);
			return false;
		}
		if (id.startsWith('anchor-')) {
			const anchor = id.slice('anchor-'.length);
			// Choosing the anchor that is already set sends nothing, so no answer is waited for,
			// but the menu stays open.
			if (anchor !== asked.anchor) {
				changeOutbox.send(setObjectGluePointAnchor.write({ ...which, anchor }), [objectId, glue]);
				this.ask({ ...asked, anchor });
			}
			return true;
		}
		if (!sides.some(([side]) => side === id)) return false;
		const way = switchedWay(waysOf(asked.wayOut), id as Side);
		changeOutbox.send(setObjectGluePointWayOut.write({ ...which, way }), [objectId, glue]);
		// "smart" is kept as undefined, because waysOf() would take the word for the name of a
		// side.
		this.ask({ ...asked, wayOut: way === 'smart' ? undefined : way });
		return true;
	}

	/**
	 * Needs an open menu, which choose() has made sure of. The entries are built anew so that the
	 * check marks follow at once.
	 */
	private ask(asked: PointState): void {
		openMenu = { ...openMenu!, asked, waiting: openMenu!.waiting + 1 };
		updateTheMenu(MENU, entriesOf(asked), (id) => this.choose(id));
	}

	/** The menu says what holds, also when somebody else has changed the point. */
	override followTheObjects(): void {
		const { object } = this;
		if (!openMenu || !object || object.id !== openMenu.objectId) return;
		const point = object.gluePoints?.find(({ id }) => id === openMenu!.glue);
		if (!point) {
			openMenu = undefined;
			app.map.jsdialog?.closeAllDropdowns();
			return;
		}
		const now = stateOf(point);
		const { shown } = openMenu;
		// A report that leaves both values as they were is no answer and isn't counted.
		if (now.wayOut === shown.wayOut && now.anchor === shown.anchor) return;
		// After two quick choices `waiting` is 2. The first changed report makes it 1 and the menu
		// keeps showing what was asked; the second makes it 0 and the server's state holds again.
		// If nothing was waiting, the change came from elsewhere and is shown at once.
		const waiting = Math.max(0, openMenu.waiting - 1);
		openMenu = { ...openMenu, shown: now, waiting, asked: waiting ? openMenu.asked : now };
		updateTheMenu(MENU, entriesOf(openMenu.asked), (id) => this.choose(id));
	}

	override opensItsMenu(handle: SelectionHandle): boolean {
		this.letGoWhereItWasPressed(handle);
		return true;
	}

	/** Beside its points people are offered a new one. */
	override opensAMenuAt(at: XY): boolean {
		const share = this.shareAt(at);
		// The menu opens beside the object too, but its entry is then disabled.
		const isOnTheObject = share && [share.x, share.y].every((value) => value >= 0 && value <= 1);
		const entry = {
			id: 'add',
			type: 'action',
			text: _('Add Point'),
			img: 'bezierinsert',
			enabled: Boolean(isOnTheObject),
		};
		openAMenuAt(at, 0, ADD_MENU, [entry], () => {
			if (isOnTheObject) this.addAt(share);
		});
		return true;
	}

	private addAt({ x, y }: XY): void {
		const { id, gluePoints = [] } = this.object!;
		// The new id is chosen here, one above the highest known or sent. With points 1 and 3 the
		// next is 4, and another added before that one comes back is 5. An object without points
		// starts at 1.
		const glue = Math.max(0, lastGlueSent.get(id) ?? 0, ...gluePoints.map((point) => point.id ?? 0)) + 1;
		lastGlueSent.set(id, glue);
		changeOutbox.send(insertObjectGluePoint.write({ id, glue, x, y }), [id, glue]);
	}

	/** False where the handle is none of the object's points. */
	override deleteThePoint(handle: SelectionHandle): boolean {
		const { object } = this;
		const point = this.held(handle);
		if (!object || !point) return false;
		// Points from the shape stay, yet the answer is true, as the handle did stand for a point.
		if (!point.fromTheShape) this.delete({ id: object.id, glue: point.id! });
		return true;
	}

	private delete(which: { id: number; glue: number }): void {
		// Or whatever menu is open at the answer would be closed with its own.
		openMenu = undefined;
		// Those behind it move up one place.
		this.selection.travel.leave();
		changeOutbox.send(deleteObjectGluePoint.write(which), [which.id, which.glue]);
	}
}
