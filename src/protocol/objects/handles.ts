/** What people do to an object by its handles. Each is answered with the page's change, which names the input. Lengths are twips. */

import { number, optional, type TokenType, tokenForm, word } from '../forms';
import type { SpaceMatrixValues } from '../vectors/scenes';
import { matrices } from './changes';
import { pathChanges, pathText } from './paths';

/** Four decimals: places on an object's unit square. */
const share: TokenType<number> = { write: (value) => value.toFixed(4), read: number.read };

/** → A handle that the object carries was taken there. What that means, the server knows. */
export const setObjectHandle = tokenForm('setobjecthandle', {
	id: number,
	kind: number,
	polygon: number,
	point: number,
	at: number,
	x: number,
	y: number,
	/** 1 with Shift. */
	ortho: optional(number),
	sequence: optional(number),
});

/** → An end of a connector lies there: `start` is 1 or 0, and 0 and -1 tie it to nothing. */
export const setConnectorEnd = tokenForm('setconnectorend', {
	id: number,
	start: number,
	x: number,
	y: number,
	tiedto: number,
	gluepoint: number,
	sequence: optional(number),
});

/** → A point that bends a ready-made shape. */
export const setObjectControlPoint = tokenForm('setobjectcontrolpoint', {
	id: number,
	at: number,
	x: number,
	y: number,
	withtheshape: number,
	sequence: optional(number),
});

// --- → Points to which connectors are tied, on the object's unit square

const gluePlace = { id: number, glue: number, x: share, y: share, sequence: optional(number) };
export const insertObjectGluePoint = tokenForm('insertobjectgluepoint', gluePlace);
export const setObjectGluePoint = tokenForm('setobjectgluepoint', gluePlace);
export const setObjectGluePointAnchor = tokenForm('setobjectgluepointanchor', {
	id: number,
	glue: number,
	anchor: word,
	sequence: optional(number),
});
export const setObjectGluePointWayOut = tokenForm('setobjectgluepointwayout', {
	id: number,
	glue: number,
	way: word,
	sequence: optional(number),
});
export const deleteObjectGluePoint = tokenForm('deleteobjectgluepoint', {
	id: number,
	glue: number,
	sequence: optional(number),
});

// --- → Paths

/** → Points are moved, added and taken out, by their places in the path. */
export const setObjectPoints = tokenForm('setobjectpoints', {
	id: number,
	changes: pathChanges,
	/** Of the page that the person sees: others may have changed the path since. */
	version: optional(number),
	sequence: optional(number),
});

/** → The whole path is another one. */
export const setObjectPath = tokenForm('setobjectpath', {
	id: number,
	path: pathText,
	sequence: optional(number),
});

/** → What shows of a picture: two corners. */
export const cropObject = tokenForm('cropobject', {
	id: number,
	x1: number,
	y1: number,
	x2: number,
	y2: number,
	sequence: optional(number),
});

export interface ObjectInSpace {
	id: number;
	/** Of what lies in a scene into its holder; of the scene, into the world. */
	transform: SpaceMatrixValues;
}

/** → The scene itself, or what lies in it. */
export const setObject3D = tokenForm('setobject3d', {
	scene: number,
	to: matrices(16),
	sequence: optional(number),
});
