/**
 * 3D scenes, as the engine describes them: the scene with the view through which it is seen, and the objects in it. Any
 * field may be missing. Space is measured in hundredths of a millimetre, the page in twips.
 */

import type { Gradient, GraphicFill, Hatch, LineValues, MatrixValues } from './primitives';

/** Sixteen numbers, row by row; a point is the column (x, y, z, 1). */
export type SpaceMatrixValues = readonly number[];

/** Of a scene that lies in no other one. */
export interface SceneView {
	/** The scene into the world. */
	transformation?: SpaceMatrixValues;
	/** The world as the camera sees it, which looks along minus z. */
	orientation?: SpaceMatrixValues;
	/** That onto the cube from -1 to 1. */
	projection?: SpaceMatrixValues;
	/** The cube onto the unit square, with a depth from 0 at the front to 1. */
	deviceToView?: SpaceMatrixValues;
	/** The unit square onto the page. */
	placement?: MatrixValues;
	/** Whether the projection is one. */
	perspective?: boolean;
	/** 0: flat. 1: Phong. 2: smooth. 3: draft. */
	shadeMode?: number;
	lights?: readonly SceneLight[];
	ambientLight?: string;
	/** Whether faces are lit from behind too. */
	twoSidedLighting?: boolean;
}

export interface SceneLight {
	direction?: readonly number[];
	color?: string;
	specular?: boolean;
}

/** A body, or a face, in a space of its own. Which fields count depends on the type. */
export interface SolidPrimitive {
	/** "cube", "sphere", "polyPolygon", "extrude", "lathe"; others only the engine can draw. */
	readonly type: string;
	/** Its own space onto the object. */
	transform?: SpaceMatrixValues;
	fill?: SolidFill;
	line?: LineValues;
	surface?: SolidSurface;
	/** Width and height. */
	textureSize?: readonly number[];

	/** The pieces of a sphere around, or the steps in which a body is turned. */
	horizontalSegments?: number;
	/** The pieces of a sphere from top to bottom. */
	verticalSegments?: number;

	/** "polyPolygon": an outline and its holes. */
	polygons?: readonly SolidPolygon[];

	/** "extrude", "lathe": what is drawn out along z, or turned about the y axis. */
	outline?: readonly FlatPolygon[];
	depth?: number;
	/** Radians. */
	rotation?: number;
	/** The size of one end against the other. */
	backScale?: number;
	/** The size of the bevel at closed ends, as a share. */
	diagonal?: number;
	/** Letters keep their narrow strokes in a bevel. */
	characterMode?: boolean;
	closeFront?: boolean;
	closeBack?: boolean;
	smoothNormals?: boolean;
	smoothLids?: boolean;
}

/** In a scene that comes as one drawing: its objects have no entries of their own. */
export interface PlacedSolid extends SolidPrimitive {
	toScene?: SpaceMatrixValues;
}

export interface FlatPolygon {
	/** The coordinates of each point, one after another. */
	points?: readonly number[];
	/** True when missing. */
	closed?: boolean;
}

/** With three values for each point, and two. */
export interface SolidPolygon extends FlatPolygon {
	normals?: readonly number[];
	textureCoordinates?: readonly number[];
}

export interface SolidFill {
	color?: string;
	transparence?: number;
	gradient?: Gradient;
	hatch?: Hatch;
	fillGraphic?: GraphicFill;
	alphaGradient?: Gradient;
}

export interface SolidSurface {
	/** 0: the object's own. 1: none, so that each face is flat. 2: from the middle of the object. */
	normalsKind?: number;
	normalsInvert?: boolean;
	/** 0: the object's own. 1: parallel. 2: around the middle. */
	textureProjectionX?: number;
	textureProjectionY?: number;
	textureMode?: number;
	textureKind?: number;
	textureFilter?: number;
	material?: SolidMaterial;
	doubleSided?: boolean;
}

export interface SolidMaterial {
	color?: string;
	specular?: string;
	emission?: string;
	specularIntensity?: number;
}
