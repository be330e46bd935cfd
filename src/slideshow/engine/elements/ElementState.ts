import type { RGBColor } from './colors';
import type { ShapeTransition } from './ShapeTransition';

/** How the letters of a text differ from how they stand in the document. */
export interface FontLook {
	scale: number;
	weight: string;
	posture: string;
	underline: string;
	name: string;
}

/** What effects have made of an object. It never changes in place: one that was kept can be put back. */
export interface ElementState {
	/** How far it is from its place, in twips. */
	readonly moveX: number;
	readonly moveY: number;
	readonly scaleX: number;
	readonly scaleY: number;
	/** Degrees, clockwise. */
	readonly rotation: number;
	/** How far it leans, for each unit across. */
	readonly skewX: number;
	readonly skewY: number;
	/** 0 to 1. */
	readonly opacity: number;
	readonly isVisible: boolean;
	/** Without a colour, it has its own. */
	readonly fillColor?: RGBColor;
	readonly lineColor?: RGBColor;
	readonly fontColor?: RGBColor;
	readonly font: FontLook;
	/** It comes, or goes. */
	readonly transition?: ShapeTransition;
}

export const atRest: ElementState = {
	moveX: 0,
	moveY: 0,
	scaleX: 1,
	scaleY: 1,
	rotation: 0,
	skewX: 0,
	skewY: 0,
	opacity: 1,
	isVisible: true,
	font: { scale: 1, weight: '', posture: '', underline: '', name: '' },
};
