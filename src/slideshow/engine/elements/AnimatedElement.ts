/**
 * An object, or one paragraph of its text, that effects of a slide change. Who draws the slide asks how it looks now, and
 * draws it as it stands in the document as long as it isn't valid. How it is drawn is told by the classes below this one.
 */

import { Matrix2D } from '../../../geometry/Matrix2D';
import type { XY } from '../../../geometry/XY';
import type { LayerOfTarget, TargetColors } from '../../../protocol/slides/show';
import type { ColorMap, LayerRenderer, RenderProperties } from '../../layers/LayerRenderer';
import type { DrawState } from '../../presentation/DrawState';
import { ShapeTransitionMask } from '../../transition/masks/ShapeTransitionMask';
import type { SlideShowContext } from '../SlideShowContext';
import { colorParser, HSLColor, RGBColor } from './colors';
import { atRest, type ElementState, type FontLook } from './ElementState';

export interface Box {
	x: number;
	y: number;
	width: number;
	height: number;
}

export function isIn({ x, y, width, height }: Box, point: XY): boolean {
	return point.x >= x && point.y >= y && point.x <= x + width && point.y <= y + height;
}

/** As it stands in the document. Lengths are twips. */
export interface ElementLook {
	box: Box;
	fillColor?: RGBColor;
	lineColor?: RGBColor;
	fontColor?: RGBColor;
}

/** What an element is made from. */
export interface ElementPlace {
	/** An object's id, and for a paragraph "_" and its number. */
	id: string;
	slideHash: string;
	/** What people call it. */
	title: string;
	slideWidth: number;
	slideHeight: number;
}

export abstract class AnimatedElement {
	state = atRest;
	protected look?: ElementLook;
	private startsVisible?: boolean;
	/** What was there before each effect, the oldest first. */
	private readonly savedStates: { effect: number; state: ElementState }[] = [];
	private runningAnimations = 0;

	constructor(
		readonly place: ElementPlace,
		private readonly context: SlideShowContext,
	) {}

	get isTextElement(): boolean {
		return this.place.id.includes('_');
	}

	/** What it looks like in the document is known. */
	isValid(): boolean {
		return this.look !== undefined;
	}

	/** What it is about may have changed on the slide. */
	abstract refreshContent(): void;

	/** The server has drawn it. */
	updateAnimationInfo(_layer: LayerOfTarget): void {}

	/** Draws it among the other pictures of the slide. */
	renderLayer(_renderer: LayerRenderer): void {}

	protected lookLike(box: Box, { fillColor, lineColor, fontColor }: TargetColors = {}): void {
		this.look = {
			box,
			fillColor: readColor(fillColor),
			lineColor: readColor(lineColor),
			fontColor: readColor(fontColor),
		};
	}

	get box(): Box {
		return this.look?.box ?? { x: 0, y: 0, width: 0, height: 0 };
	}

	/** Of its own, or as effects have made it. */
	colorOf(part: 'fillColor' | 'lineColor' | 'fontColor'): RGBColor {
		return this.state[part] ?? this.look?.[part] ?? RGBColor.black;
	}

	/** What the first effect that shows or hides it does. Who comes with an effect isn't there before. */
	expectVisibility(isShownByEffect: boolean): void {
		this.startsVisible ??= !isShownByEffect;
	}

	/** As it is before all effects. */
	resetProperties(): void {
		this.state = { ...atRest, isVisible: this.startsVisible ?? true };
		this.savedStates.length = 0;
		if (this.runningAnimations) this.context.getRenderer()?.notifyAnimationEnded(this.place.id);
		this.runningAnimations = 0;
	}

	change(changes: Partial<ElementState>): void {
		this.state = { ...this.state, ...changes };
	}

	// --- While effects are at work

	notifyAnimationStart(): void {
		if (this.runningAnimations++ === 0) this.context.getRenderer()?.notifyAnimationStarted(this.place.id);
	}

	notifyAnimationEnd(): void {
		if (this.runningAnimations === 0) return;
		if (--this.runningAnimations === 0) this.context.getRenderer()?.notifyAnimationEnded(this.place.id);
	}

	saveState(effect: number): void {
		if (this.savedStates.some((saved) => saved.effect === effect)) return;
		this.savedStates.push({ effect, state: this.state });
	}

	/** The effect is taken back. Who came after it stays, as if it had come first. */
	restoreState(effect: number): void {
		const at = this.savedStates.findIndex((saved) => saved.effect === effect);
		if (at < 0) return;
		const [{ state }] = this.savedStates.splice(at, 1);
		const next = this.savedStates[at];
		if (next) next.state = state;
		else this.state = state;
		// One frame shows it.
		this.notifyAnimationStart();
		this.notifyAnimationEnd();
	}

	// --- How it looks now

	/** Over the slide. None when it is where it stands in the document. */
	private transform(): Matrix2D | undefined {
		const { moveX, moveY, scaleX, scaleY, rotation, skewX, skewY } = this.state;
		const isMoved = moveX || moveY || rotation || skewX || skewY || scaleX !== 1 || scaleY !== 1;
		if (!isMoved) return undefined;
		const { x, y, width, height } = this.box;
		const [middleX, middleY] = [x + width / 2, y + height / 2];
		return Matrix2D.IDENTITY.translate(-middleX, -middleY)
			.then(new Matrix2D(1, 0, skewX, 1, 0, 0))
			.then(new Matrix2D(1, skewY, 0, 1, 0, 0))
			.scale(scaleX, scaleY)
			.rotateAround(0, 0, (rotation * Math.PI) / 180)
			.translate(middleX + moveX, middleY + moveY);
	}

	/** For who draws it from its lines. What is as in the document is left out. */
	getDrawState(): DrawState {
		const { isVisible, opacity, transition } = this.state;
		if (!isVisible) return { hidden: true };
		const state: DrawState = {};
		const transform = this.transform()?.toArray();
		if (transform) state.transform = transform;
		const mask = transition && new ShapeTransitionMask(transition.info);
		const clip = mask?.clipAt(transition!.time, this.box);
		if (clip) state.clip = clip;
		const alpha = mask && !mask.hasArea() ? opacity * mask.fadeAt(transition!.time) : opacity;
		if (alpha < 1) state.alpha = alpha;
		const colorOverride = this.colorOverride();
		if (colorOverride) state.colorOverride = colorOverride;
		const textOverride = textOverrideOf(this.state.font);
		if (textOverride) state.textOverride = textOverride;
		return state;
	}

	private colorOverride(): DrawState['colorOverride'] {
		const { fillColor, lineColor, fontColor } = this.state;
		if (this.isTextElement) return fontColor && { text: String(fontColor) };
		if (!fillColor && !lineColor && !fontColor) return undefined;
		return {
			...(fillColor && { fill: String(fillColor) }),
			...(lineColor && { stroke: String(lineColor) }),
			...(fontColor && { text: String(fontColor) }),
		};
	}

	/** For who draws it from a picture that covers so much of the slide. */
	getRenderProperties(picture: Box = this.box): RenderProperties {
		const { x, y, width, height } = picture;
		const { slideWidth, slideHeight } = this.place;
		const transform = this.transform() ?? Matrix2D.IDENTITY;
		const corner = (cornerX: number, cornerY: number): XY => {
			const point = transform.apply(cornerX, cornerY);
			return { x: point.x / slideWidth, y: point.y / slideHeight };
		};
		const [right, bottom] = [x + width, y + height];
		return {
			bounds: [corner(x, bottom), corner(right, bottom), corner(x, y), corner(right, y)],
			alpha: this.state.opacity,
			colorMap: this.colorMap(),
		};
	}

	/** Which colours of the picture turn into which. */
	private colorMap(): ColorMap {
		const { state, look } = this;
		if (this.isTextElement) return { fromFillColor: look?.fontColor, toFillColor: state.fontColor };
		if (!state.fillColor && !state.lineColor) return {};
		return {
			fromFillColor: look?.fillColor,
			toFillColor: this.colorOf('fillColor'),
			fromLineColor: look?.lineColor,
			toLineColor: this.colorOf('lineColor'),
		};
	}

	/** Whether a place on the slide lies on it, where it shows now. */
	covers(point: XY): boolean {
		const { isVisible, opacity } = this.state;
		const back = (this.transform() ?? Matrix2D.IDENTITY).invert();
		if (!isVisible || opacity === 0 || !back) return false;
		return isIn(this.box, back.apply(point.x, point.y));
	}
}

function textOverrideOf(font: FontLook): DrawState['textOverride'] {
	const { scale, weight, posture, underline, name } = font;
	const override: DrawState['textOverride'] = {};
	if (scale !== 1) override.sizeScale = scale;
	if (weight && Number.isFinite(Number(weight))) override.weight = Number(weight);
	if (posture) override.italic = posture !== 'normal';
	if (underline) override.underline = underline !== 'none';
	if (name) override.family = name;
	return Object.keys(override).length ? override : undefined;
}

function readColor(text = ''): RGBColor | undefined {
	const color = colorParser(text);
	return color instanceof HSLColor ? color.convertToRGB() : color;
}
