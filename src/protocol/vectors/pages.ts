/**
 * Pages that the client draws itself. It asks for a page with its objects as drawing primitives, hears of each change
 * to it from then on, and fetches the pictures and fonts that they use.
 */

import type { ConnectorRouting, GluePoint } from '../../geometry/connectors/ConnectorRouting';
import type { CroppedGraphic } from '../../geometry/handles/cropping';
import type { MeasurementValues } from '../../geometry/measurements/layout';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import type { XY } from '../../geometry/XY';
import type { ShadowValues } from '../../vector/previews/ShadowLook';
import type { CaretPlace } from '../cursors';
import { jsonForm } from '../forms';
import type { Backdrop, LineValues, MatrixValues, Primitive } from './primitives';
import type { SceneView, SolidPrimitive, SpaceMatrixValues } from './scenes';

/** In which list of a presentation a page is. */
export const VectorMode = { Slides: 0, MasterPages: 1, NotesPages: 2 } as const;
export type VectorMode = (typeof VectorMode)[keyof typeof VectorMode];

/** What the engine calls the kinds of objects. */
export const ObjectKind = {
	shape: 1,
	line: 2,
	text: 3,
	group: 5,
	solid: 6,
	picture: 22,
	chart: 23,
	connector: 24,
	control: 32,
	media: 34,
	table: 35,
	scene: 202,
} as const;

/** An object of a page, or the page itself. Later features add their own fields. */
export interface VectorEntry extends Backdrop, CroppedGraphic {
	readonly id: number;
	/** Nothing for an object. "page" is the page and its background, "texteditoverlay" a text that a view writes in. */
	readonly kind?: 'page' | 'texteditoverlay';
	readonly objectKind?: number;
	/** The group or scene that holds it; of a text that is written in, its object. */
	readonly parent?: number;
	/** Who writes in it. */
	readonly viewId?: number;
	/** Some may be hidden. */
	readonly layer?: string | number;
	/** The box that it paints, in twips of the page. */
	x?: number;
	y?: number;
	width?: number;
	height?: number;
	/** The unit square onto the object. */
	transform?: MatrixValues;
	primitives?: readonly Primitive[];
	/** False for what pages of texts don't show. */
	printed?: boolean;
	/** For who edits: outlines of an empty placeholder, signs between the letters of a text. */
	aids?: readonly Primitive[];
	handles?: readonly ObjectHandle[];
	/** That people have given it. */
	readonly name?: string;
	/** Which of the shapes it is. */
	readonly shapeType?: string;
	/** What the handles of a ready-made shape have made of it. */
	readonly adjust?: readonly number[];
	/** Of a picture: what its graphic is known by. */
	graphicChecksum?: number;
	/** How the tail of a caption runs. */
	caption?: CaptionValues;
	/** Of a dimension line, which is laid out on its `transform`. */
	readonly measurement?: MeasurementValues;
	/** Where connectors can hold on to it, beside the middles of its sides. */
	gluePoints?: readonly GluePoint[];
	/** The middles of its sides on the unit square, where they don't lie on its box: top, right, bottom, left. */
	sideGluePoints?: readonly { readonly x: number; readonly y: number }[];
	/** Of a connector: what its run follows from, and the objects that its ends hold on to. */
	routing?: ConnectorRouting;
	tiedToAtStart?: number;
	tiedToAtEnd?: number;
	/** Of a plain fill and a plain line. */
	properties?: { readonly fillColor?: string; readonly lineColor?: string };
	/** How the line of a connector looks. */
	line?: LineValues;
	shadow?: ShadowValues;
	/** In the order in which they play. */
	motionPaths?: readonly MotionPath[];
	/** A group that is a diagram: whoever presses it is inside, at its first object, which spans it. */
	readonly isDiagram?: boolean;
	/** Who deletes it empties it. */
	readonly placeholder?: boolean;
	/** Nobody has written in it yet. */
	readonly emptyPlaceholder?: boolean;
	/** The page's copy of what the master page has: nobody selects it. */
	readonly masterContent?: boolean;
	/** A view writes in its text. */
	readonly textEdit?: boolean;
	/** Of what a chart consists of, while that is open in its place. */
	readonly chartPart?: ChartPart;
	readonly chartKeys?: ChartKeys;
	readonly cannotBeMoved?: boolean;
	readonly cannotBeResized?: boolean;
	/** Only in the same ratio of width to height. */
	readonly cannotBeResizedFreely?: boolean;
	readonly cannotBeSheared?: boolean;
	readonly cannotBeTurned?: boolean;
	/** It is what its own handles make of it, as a line is, and has no frame. */
	readonly handlesOfItsOwnOnly?: boolean;
	/** Of an object that is drawn by points, in twips of the page. */
	path?: readonly PathPolygon[];
	/** Of a 3D scene, unless it lies in another one. */
	scene3D?: SceneView;
	/** What lies in a scene, into the space of what holds it. */
	transform3D?: SpaceMatrixValues;
	/** Of an object in a scene. There is only one that counts, the first. */
	primitives3D?: readonly SolidPrimitive[];
}

/** What people take hold of to change an object, in twips of the page. */
export interface ObjectHandle {
	kind: number;
	x: number;
	y: number;
	/** In which polygon of its path, and which point of that. */
	polygon?: number;
	point?: number;
	/** Tells apart those that have all that in common. */
	at?: number;
	rails?: HandleRails;
	larger?: boolean;
}

/** How far a handle may go, by places on its object's unit square. */
export interface HandleRails {
	movesAcross?: boolean;
	movesDown?: boolean;
	/** It turns about a point instead: `around`, or the middle. */
	movesAround?: boolean;
	leastAcross?: XY;
	mostAcross?: XY;
	leastDown?: XY;
	mostDown?: XY;
	around?: XY;
	nearest?: XY;
	furthest?: XY;
	/** A length that stays as it is when the object is scaled: a corner's radius. */
	keepsItsLength?: boolean;
}

export interface CaptionValues {
	/** 1: straight, beside the box. 2: straight to the box. Others are bent once. */
	type?: number;
	/** By which sides the tail leaves the box. 0: left and right. 2: whichever fits best. Others: top and bottom. */
	escapeDirection?: number;
	/** Where along the side, in ten-thousandths of its length; counts before `escapeAbsolute`, which is in twips. */
	escapeRelative?: number;
	escapeAbsolute?: number;
	/** Between the box and its tail. */
	gap?: number;
	/** From the box to the bend, unless `fitLineLength` has the bend halfway. */
	lineLength?: number;
	fitLineLength?: boolean;
}

/** Along which an animation moves the object, or a paragraph of its text, from the middle of what it moves. */
export interface MotionPath {
	path: readonly PathPolygon[];
	paragraph?: number;
}

export interface ChartPart {
	/** A press takes what holds it. */
	pressTakesHolder?: boolean;
	/** The first press takes what holds it, the second one this. */
	multiClick?: boolean;
	/** It goes out along one way: how far across and down that leads, and where on it the part stands, from 0 to 1. */
	dragAlong?: readonly [across: number, down: number, at: number];
	draggable?: boolean;
	resizable?: boolean;
}

/** Where keys lead from a part of a chart, by the ids of other parts; and what is said of it. */
export interface ChartKeys {
	first?: number;
	next?: number;
	previous?: number;
	outside?: number;
	inside?: number;
	text?: string;
}

// --- → Asking for a page

export const PRIMITIVES_COMMAND = '.vyx:VectorPrimitives';

/** The server gives no more for one request. */
export const MOST_BLOCKS = 64;

export interface PartRequest {
	/** Its id, or its place in the list while that isn't known. */
	partId: string;
	mode: number;
	requestId?: number;
	/** Of a sheet, `MOST_BLOCKS` at the most. */
	blocks?: readonly string[];
	/** What is held already: the server may answer with the changes since then. */
	since?: number;
	epoch?: number;
	drawsScenes?: boolean;
}

export function vectorPrimitivesRequest(request: PartRequest): string {
	const { partId, mode, requestId, blocks, since, epoch, drawsScenes } = request;
	const fields = [`partid=${partId}`, `mode=${mode}`];
	if (requestId !== undefined) fields.push(`requestid=${requestId}`);
	if (blocks?.length) fields.push(`blocks=${blocks.join(',')}`);
	if (epoch !== undefined) {
		if (since !== undefined) fields.push(`since=${since}`);
		fields.push(`epoch=${epoch}`);
	}
	if (drawsScenes) fields.push('drawsscenes=1');
	return `commandvalues command=${PRIMITIVES_COMMAND}?${fields.join('&')}`;
}

/** What stands behind the "?" of the command. */
export function readPartRequest(query: string): PartRequest {
	const fields = new URLSearchParams(query);
	const number = (name: string) => (fields.has(name) ? Number(fields.get(name)) || 0 : undefined);
	return {
		partId: fields.get('partid') ?? '',
		mode: number('mode') ?? VectorMode.Slides,
		requestId: number('requestid'),
		blocks: fields.get('blocks')?.split(','),
		since: number('since'),
		epoch: number('epoch'),
		drawsScenes: fields.get('drawsscenes') === '1',
	};
}

/** → The view draws from tiles again, and needs no more changes. */
export const TILES_COMMAND = '.vyx:DrawFromTiles';

// --- ← The answers, in the record of "commandvalues:". Its head names the newest input that they include, 0 for none.

interface AnswerHead {
	/** What the page or sheet is known by, wherever it is moved. */
	partId: string;
	mode: number;
	/** Begins anew with the server; versions count within it. */
	epoch: number;
	version: number;
	inputSequence?: number;
}

/** What was asked for. */
export interface PrimitivesHead extends AnswerHead {
	type: 'vectorprimitives';
	requestId?: number;
}

/** What has changed since a version, to each view that has asked for the page or sheet. */
export interface DeltaHead extends AnswerHead {
	type: 'vectorprimitivesdelta';
	since: number;
}

/** A whole page, its objects from back to front. */
export interface VectorPrimitives extends PrimitivesHead {
	slideWidth: number;
	slideHeight: number;
	/** The page that is drawn below it. */
	masterPartId?: string;
	/** By their names: nothing on them shows. */
	hiddenLayers?: string[];
	objects: VectorEntry[];
	/** Of this view, at the moment of the answer. */
	caret?: CaretPlace;
}

export interface VectorPrimitivesDelta extends DeltaHead {
	objects: VectorEntry[];
	removed: number[];
	/** Where it is another one. */
	order?: number[];
	/** Of this view, at the moment of the change. */
	caret?: CaretPlace;
}

// --- Pictures and fonts

export const GRAPHICS_COMMAND = '.vyx:VectorRenderingGraphics';

/** → */
export const pictureRequest = (checksum: number) =>
	`commandvalues command=${GRAPHICS_COMMAND}?checksum=${checksum}`;
export const fontRequest = (fontId: string) =>
	`commandvalues command=${GRAPHICS_COMMAND}?fontid=${encodeURIComponent(fontId)}`;

/** The picture of a 3D scene by the key that came with it. `place` is the part of it: left, top, right and bottom. */
export function scenePictureRequest(
	picture: string | number,
	[width, height]: readonly number[],
	place?: readonly number[],
): string {
	const part = ['left', 'top', 'right', 'bottom'].map((side, at) => `&${side}=${place?.[at]}`);
	const size = `picture=${picture}&width=${width}&height=${height}`;
	return `commandvalues command=${GRAPHICS_COMMAND}?${size}${place ? part.join('') : ''}`;
}

export interface VectorGraphics {
	checksum?: number;
	fontId?: string;
	/** Of a 3D scene. Without `mime` there is no such scene. */
	picture?: string | number;
	/** The part of the scene that it shows, all of it when missing. */
	place?: readonly number[];
	width?: number;
	height?: number;
	/** Milliseconds for which the server drew it. */
	ms?: number;
	mime?: string;
}

/** ← Its bytes follow in the same frame; there are none when the server lacks it. */
export const vectorGraphics = jsonForm<VectorGraphics>('vectorgraphics:');
