/** What is selected among the drawing objects of a page: asked for by the client, and reported by the server. */

import { sentAs } from '../delivery';
import {
	flag,
	isPossible,
	jsonForm,
	MessageError,
	type MessageForm,
	number,
	payloadOf,
	readJson,
	textForm,
	tokenForm,
	word,
} from '../forms';
import { EMPTY, isRectangle, type RawRectangle } from '../rectangles';

/** Ids, in the order in which the objects were selected; there may be none. */
export const ids = {
	write: (values: readonly number[]) => values.join(','),
	read(list: string): number[] | undefined {
		const values = list ? list.split(',').map(Number) : [];
		return values.every((id) => Number.isSafeInteger(id) && id > 0) ? values : undefined;
	},
};

// --- ←

/** What the server tells of the selected objects beside where they lie. */
export interface SelectionInfo {
	id?: number | string;
	/** Every selected object. */
	uniqueIds: number[];
	/** What the server draws for people to take hold of, where it draws the page. */
	handles?: { kinds?: Record<string, Record<string, EngineHandle[]>> };
	GluePoints?: { shapes: { gluepoints: { point: { x: number; y: number } }[] }[] };
	/** x, y, width, height and the place in the order of the other objects, for drags to snap to. */
	ObjectRectangles?: number[][];
	OrdNum?: number;
	/** Where the server itself says how far the object is from its place on paper. */
	gridOffsetX?: number;
	gridOffsetY?: number;
	/** Left out, they are true. */
	isDraggable?: boolean;
	isResizable?: boolean;
	isRotatable?: boolean;
	isMathObject?: boolean;
	isTavloObject?: boolean;
	isChartPage?: boolean;
	isDiagram?: boolean;
	isCropMode?: boolean;
	/** A signature is being placed: it may be moved although the document is only read. */
	isSignature?: boolean;
	graphicExtension?: string;
	/** "ole2" is an embedded object. */
	typeString?: string;
	/** Of a video or a sound: what it is, and the addresses of it and of its subtitles. */
	mimeType?: string;
	url?: string;
	srt?: string;
	dragInfo?: {
		dragMethod?: string;
		initialOffset?: number;
		dragDirection?: [number, number] | { x: number; y: number };
		range2?: number;
	};
	svg?: unknown;
	/** Set by the client. */
	hasTableSelection?: boolean;
	handlesInTileTwips?: boolean;
}

export interface EngineHandle {
	id: number;
	kind: string;
	point: { x: number | string; y: number | string };
	objectIndex?: number;
	index?: number;
	/** Some are known to the server by a name instead of a number. */
	name?: string;
}

export type SelectionReport =
	| { state: 'none' }
	/** The object that was open in its place is left. */
	| { state: 'left' }
	/** An object is open in its place. Not every server says where. */
	| { state: 'inPlace'; rectangle?: RawRectangle; info?: SelectionInfo }
	/** The angle is in hundredths of a degree. */
	| { state: 'selected'; rectangle: RawRectangle; angle?: number; info?: SelectionInfo };

const IN_PLACE = 'INPLACE';
const LEFT = 'INPLACE EXIT';
const PREFIX = 'graphicselection:';

/**
 * ← This view's selected objects. One report answers each selection, and another one follows whenever something of it
 * has changed.
 */
export const graphicSelection: MessageForm<SelectionReport> = {
	prefix: PREFIX,
	write(report) {
		if (report.state === 'none') return `${PREFIX} ${EMPTY}`;
		if (report.state === 'left') return `${PREFIX} ${LEFT}`;
		const { rectangle, info } = report;
		if (!rectangle) return `${PREFIX} ${IN_PLACE}`;
		const fourth = report.state === 'inPlace' ? IN_PLACE : (report.angle ?? 0);
		const values = [...rectangle, fourth, ...(info ? [info] : [])];
		return `${PREFIX} ${values.map((value) => JSON.stringify(value)).join(', ')}`;
	},
	read(line) {
		const payload = payloadOf(line, PREFIX).trim();
		if (payload === EMPTY) return { state: 'none' };
		if (payload === LEFT) return { state: 'left' };
		if (payload === IN_PLACE) return { state: 'inPlace' };
		const values = readJson(`[${payload}]`, PREFIX) as unknown[];
		const rectangle = values.slice(0, 4);
		if (!isRectangle(rectangle)) throw new MessageError(`No place in "${payload.slice(0, 80)}"`);
		const info = readInfo(values[5]);
		if (values[4] === IN_PLACE) return { state: 'inPlace', rectangle, info };
		const angle = isPossible(values[4]) ? values[4] : 0;
		return { state: 'selected', rectangle, angle, info };
	},
};

function readInfo(record: unknown): SelectionInfo | undefined {
	if (!record || typeof record !== 'object') return undefined;
	const { uniqueIds } = record as { uniqueIds?: unknown };
	const known = Array.isArray(uniqueIds) ? uniqueIds.map(Number).filter(Number.isSafeInteger) : [];
	return { ...record, uniqueIds: known };
}

/** ← The picture that was asked for, as SVG. */
export const shapeSelectionContent = textForm('shapeselectioncontent:');

/** ← Where a handle would take an object: outlines of points "x,y", and the colour that fills each, or none. */
export const shapeDragPreview = jsonForm<{ polygons?: unknown; fills?: unknown }>('shapedragpreview:');

// --- →

/** → Selects exactly these objects; without any, nothing. */
export const selectObjects = sentAs('view', tokenForm('selectobjects', { ids }));

/** → Whether the server is to tell what the mouse pointer looks like; not where the client knows what lies below it. */
export const reportMousePointer = sentAs('request', tokenForm('reportmousepointer', { wanted: flag }));

/** → What the selected objects look like, to show them while they are dragged over tiles. */
export const renderShapeSelection = sentAs('question', tokenForm('rendershapeselection', { mimetype: word }));

/** → Gives the object that is open in its place another frame. */
export const inPlaceObjectArea = tokenForm('inplaceobjectarea', {
	x: number,
	y: number,
	width: number,
	height: number,
});
