/**
 * The editor of one path, of an object or of an animation: which handles its points have, and what becomes of it by them. What
 * people have done goes to a sink. Places are twips of the page.
 */

import { app } from '../../../core/app';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import {
	type Continuity,
	changedPath,
	type PathChange,
	type PointPlace,
	type Weight,
} from '../../../geometry/paths/pathChanges';
import * as edits from '../../../geometry/paths/pathEdits';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import { HandleLook } from '../HandleLook';
import type { SelectionHandle } from '../SelectionHandle';
import { paintPartNumbers, paintWeightLines } from './paint';

type Path = readonly PathPolygon[];

export interface PathSink {
	changePoints(changes: readonly PathChange[]): void;
	/** All of it is another one. */
	replacePath(path: Path): void;
	/** Nothing that shows would be left. Without it the path shows nothing itself, and keeps all points that nobody deletes. */
	deleteObject?(): void;
}

/** The kinds of their handles. */
export const POINT = '9';
export const WEIGHT = '10';

/** How far a line may be from straight, in twips. */
const FLAT = 15;

export const pointName = (polygon: number, point: number): string => `${POINT}.${polygon}.${point}`;

/** Which point it is, or whose weight. */
export function named(name: string): { polygon: number; point: number; weight?: Weight } {
	const [, polygon, point, weight] = name.split('.');
	return { polygon: Number(polygon), point: Number(point), weight: weight as Weight | undefined };
}

export const namesAPoint = (name: string): boolean => name.startsWith(`${POINT}.`);

/** How near to a line it is taken hold of. */
export const lineReach = (): number => (HandleLook.widthOf('framing') / 2) * app.pixelsToTwips;

export class PathEditing {
	/** Points that are dropped on the line between their neighbours go. For all paths. */
	static eliminatesPoints = false;

	/** As it was when the handles got their names. Others may change it during a drag, or under an open menu. */
	private readonly pathOfTheNames: Path;

	constructor(
		private readonly pathOf: () => Path | undefined,
		private readonly sink: PathSink,
	) {
		this.pathOfTheNames = this.path();
	}

	path(): Path {
		return this.pathOf() ?? [];
	}

	/** Nothing where the point is gone. */
	private placeOf(name: string): PointPlace | undefined {
		return edits.placeAfter(this.pathOfTheNames, this.path(), named(name));
	}

	nameNow(name: string): string | undefined {
		const place = this.placeOf(name);
		const { weight } = named(name);
		if (!place || !weight) return place && pointName(place.polygon, place.point);
		return `${WEIGHT}.${place.polygon}.${place.point}.${weight}`;
	}

	handles(path = this.path()): SelectionHandle[] {
		return path.flatMap((polygon, part) =>
			polygon.points.flatMap(({ x, y }, at): SelectionHandle[] => {
				const weights = Object.entries(edits.weightsOf(polygon, at)).flatMap(([weight, place]) =>
					place ? [{ name: `${WEIGHT}.${part}.${at}.${weight}`, kind: WEIGHT, place }] : [],
				);
				return [{ name: pointName(part, at), kind: POINT, place: { x, y } }, ...weights].map(
					({ place, ...handle }) => ({
						...handle,
						point: new SimplePoint(place.x, place.y),
						cursor: 'move',
					}),
				);
			}),
		);
	}

	/** All of them while one is dragged. */
	handlesDuring(name: string, at: XY): SelectionHandle[] {
		const handles = this.handles(this.pathFor(name, at));
		const goes = this.removalAt(name, at) !== undefined;
		return goes ? handles.map((handle) => (handle.name === name ? { ...handle, goes } : handle)) : handles;
	}

	/** With that point or weight at the place. */
	pathFor(name: string, at: XY): PathPolygon[] {
		return changedPath(this.path(), this.movesOf(name, at));
	}

	private movesOf(name: string, at: XY): PathChange[] {
		const place = this.placeOf(name);
		if (!place) return [];
		const { weight } = named(name);
		return weight
			? edits.moveOfAWeight(this.path(), place, weight, at)
			: edits.moveOf(this.path(), place, at);
	}

	/** Where a point is dropped on the line between its neighbours, and is to go then. */
	private removalAt(name: string, at: XY): PathChange[] | undefined {
		if (!PathEditing.eliminatesPoints || !this.sink.deleteObject || !namesAPoint(name)) return undefined;
		const place = this.placeOf(name);
		return place && edits.liesOnALine(this.pathFor(name, at), place, lineReach())
			? edits.removalOf(this.path(), place)
			: undefined;
	}

	/** The one whose line runs there. */
	polygonAt(at: XY, reach = lineReach()): number | undefined {
		return edits.nearestEdge(this.path(), at, reach)?.polygon;
	}

	factsAt(name: string): edits.PointFacts | undefined {
		const place = namesAPoint(name) ? this.placeOf(name) : undefined;
		return place && edits.factsAt(this.path(), place);
	}

	// --- What people do

	moveTo(name: string, to: XY): void {
		this.change(this.removalAt(name, to) ?? this.movesOf(name, to));
	}

	movePolygon(polygon: number, by: XY): void {
		this.change(edits.moveOfAPolygon(this.path(), polygon, by));
	}

	/** Where a new point would be, for who presses there. */
	additionAt(at: XY, reach = lineReach()): ReturnType<typeof edits.additionAt> {
		return edits.additionAt(this.path(), at, reach);
	}

	insertPointAt(at: XY, reach?: number): void {
		const addition = this.additionAt(at, reach);
		if (addition) this.change([addition]);
	}

	deletePoint(name: string): void {
		const place = namesAPoint(name) ? this.placeOf(name) : undefined;
		if (!place) return;
		this.change(
			this.sink.deleteObject ? edits.removalOf(this.path(), place) : [{ ...place, does: 'remove' }],
		);
	}

	/** The edge behind the point. */
	setSegmentCurved(name: string, curved: boolean): void {
		const place = this.placeOf(name);
		if (place) this.change(edits.curving(this.path(), place, curved));
	}

	setContinuity(name: string, continuity: Continuity): void {
		const place = this.placeOf(name);
		if (place) this.change(edits.continuing(this.path(), place, continuity));
	}

	change(changes: readonly PathChange[]): void {
		if (!changes.length) return;
		if (changedPath(this.path(), changes).length) this.sink.changePoints(changes);
		else this.sink.deleteObject?.();
	}

	split(name: string): void {
		const place = this.placeOf(name);
		const path = place && edits.splitAt(this.path(), place);
		if (path) this.sink.replacePath(path);
	}

	canBeClosedOrOpened(): boolean {
		return edits.canBeClosedOrOpened(this.path());
	}

	switchClosed(): void {
		if (this.canBeClosedOrOpened()) this.sink.replacePath(edits.closedOrOpened(this.path()));
	}

	simplify(pointsOnALine: boolean): void {
		this.sink.replacePath(edits.simplified(this.path(), pointsOnALine, FLAT));
	}

	// --- Drawing

	/** Beneath its handles. */
	paint(
		context: CanvasRenderingContext2D,
		shown: readonly SelectionHandle[],
		colour = HandleLook.colorOf('pathPoint'),
	): void {
		const points = new Map(shown.map(({ name, point }) => [name, point]));
		const starts = shown.filter(({ name, kind }) => kind === POINT && named(name).point === 0);
		paintPartNumbers(
			context,
			starts.map(({ point }) => point),
			colour,
		);
		const lines = shown.flatMap(({ name, kind, point: weight }) => {
			const { polygon, point } = named(name);
			const from = kind === WEIGHT ? points.get(pointName(polygon, point)) : undefined;
			return from ? [[from, weight] as const] : [];
		});
		if (lines.length) paintWeightLines(context, lines);
	}
}
