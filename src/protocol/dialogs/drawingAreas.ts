/** How controls are described that the engine paints, such as previews and the frame of a page of borders. */

import type { Scene } from '../vectors/primitives';
import type { WidgetJSON } from './widgets';

export interface DrawingAreaJSON extends WidgetJSON {
	/** The size of `image`, in its pixels. */
	imagewidth?: number;
	imageheight?: number;
	/** What the picture of a frame shows. */
	borders?: DrawnBorder[];
	/** What the picture shows, where that is a 3D scene. */
	scenePrimitive?: Scene;
	/** Where the lights of that scene can be dragged. */
	lightControl?: LightControl;
}

/** The engine writes some numbers as texts. */
type Numeric = number | string;

/** The light of a 3D object, as people see and drag it: spheres around the object, and a lamp for the selected light. */
export interface LightControl {
	/** Those that are on, in the order of the scene. */
	lights?: readonly { number?: Numeric; direction?: readonly Numeric[] }[];
	/** By its number. */
	selectedLight?: Numeric;
	/** The object is selected instead; also as a text. */
	geometrySelected?: boolean | string;
	/** Of the object, about x, y and z, in radians. */
	rotation?: readonly Numeric[];
	/** How far from the middle the spheres stand. */
	lampRadius?: Numeric;
	/** Pixels, squared: a drag that stays within is none. */
	startDistance?: Numeric;
}

export interface DrawnBorder {
	/** Which one it is: "left", "horizontal". */
	type: string;
	/** What people call it. */
	name?: string;
	show?: boolean;
	/** Only some of what is selected has it. */
	dontcare?: boolean;
	/** The keys are for it. */
	selected?: boolean;
}
