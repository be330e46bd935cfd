/** Brings slides on the screen, at once or by their transitions. The navigator says which. */

import { app } from '../../core/app';
import type { Texture } from '../context/RenderContext';
import type { MetaPresentation } from '../presentation/MetaPresentation';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionSubType, TransitionType } from '../transition/types';
import type { SlideShowNavigator } from './SlideShowNavigator';
import { TransitionActivity } from './TransitionActivity';

const { MISCSHAPEWIPE } = TransitionType;
const {
	ACROSS,
	AIRPLANE,
	BOTTOMLEFT,
	BOTTOMRIGHT,
	CIRCLE,
	CORNERSIN,
	CORNERSOUT,
	DIAMOND,
	DRAPE,
	FANOUTHORIZONTAL,
	HEART,
	LEFTTORIGHT,
	TOPCENTER,
	TOPLEFT,
	TOPTOBOTTOM,
} = TransitionSubType;

/** These show slides small, or from the side. */
const transitionsWithMipMapEnabled = new Set<TransitionSubType>([
	...[CORNERSOUT, TOPTOBOTTOM, LEFTTORIGHT, BOTTOMRIGHT, BOTTOMLEFT, TOPCENTER, CORNERSIN, TOPLEFT],
	...[CIRCLE, FANOUTHORIZONTAL, ACROSS, DIAMOND, HEART, AIRPLANE, DRAPE],
]);

export class SlideShowHandler {
	/** The first slide of a show is being brought on. */
	isStarting = false;
	private theMetaPres?: MetaPresentation;
	private slideShowNavigator?: SlideShowNavigator;
	/** Stays for the slide itself when the transition has ended. */
	private enteringSlideTexture: Texture | null = null;
	private activity?: TransitionActivity;
	private bIsRewinding = false;

	constructor(private readonly presenter: SlideShowPresenter) {}

	setNavigator(navigator: SlideShowNavigator): void {
		this.slideShowNavigator = navigator;
	}

	setMetaPresentation(metaPresentation: MetaPresentation): void {
		this.theMetaPres = metaPresentation;
	}

	isTransitionPlaying(): boolean {
		return this.activity !== undefined;
	}

	// --- From slide to slide

	/** Called by the navigator, for which the new slide is the current one already. */
	displaySlide(newSlide: number, oldSlide: number | undefined, skipsTransition = false): void {
		this.skipTransition();
		if (oldSlide !== undefined) this.cleanLeavingSlideStatus(oldSlide);
		const hash = this.theMetaPres!.getSlideHash(newSlide)!;
		this.presenter._slideCompositor!.notifyTransitionStart(hash);
		app.map.fire('transitionstart', { slide: newSlide });
		const isForward = oldSlide === undefined ? this.isStarting : newSlide > oldSlide;
		if (!skipsTransition && isForward && this.playTransition(newSlide, oldSlide)) return;
		this.notifyTransitionEnd(newSlide);
	}

	/** Whether there is one to play. */
	private playTransition(newSlide: number, oldSlide: number | undefined): boolean {
		const { _slideRenderer: renderer } = this.presenter;
		const { transitionHandler } = this.theMetaPres!.getMetaSlideByIndex(newSlide)!;
		if (!renderer || renderer._context.is2dGl() || !transitionHandler.isValid()) return false;
		try {
			const parameters = this.createTransitionParameters(newSlide, oldSlide);
			this.enteringSlideTexture = parameters.next ?? null;
			const transition = transitionHandler.createSlideTransition(parameters);
			if (!transition) return false;
			const duration = transitionHandler.getDuration();
			const seconds = duration.isValue() ? duration.getValue() : 0;
			renderer.pauseRendering();
			this.presenter.stopLoader();
			this.activity = new TransitionActivity(renderer.canvasWindow, transition, seconds, () =>
				this.notifyTransitionEnd(newSlide),
			);
			return true;
		} catch (error) {
			app.console.error(`displaySlide failed: ${(error as Error).message}`);
			return false;
		}
	}

	private notifyTransitionEnd(newSlide: number): void {
		this.activity = undefined;
		if (!this.presenter._checkAlreadyPresenting()) return;
		if (this.bIsRewinding) {
			this.bIsRewinding = false;
			if (this.enteringSlideTexture) {
				this.presenter._slideRenderer!._context.deleteTexture(this.enteringSlideTexture);
			}
			this.enteringSlideTexture = null;
			this.theMetaPres!.getMetaSlideByIndex(newSlide)?.hide();
			this.slideShowNavigator!.rewindToPreviousSlide();
			return;
		}
		this.presenter._slideCompositor!.notifyTransitionEnd(this.theMetaPres!.getSlideHash(newSlide)!);
		this.presentSlide(newSlide);
		this.enteringSlideTexture = null;
		this.isStarting = false;
		app.map.fire('transitionend', { slide: newSlide });
	}

	private presentSlide(index: number): void {
		const info = this.theMetaPres!.getSlideInfoByIndex(index)!;
		try {
			const texture = this.enteringSlideTexture ?? this.getTexture(index);
			this.presenter._slideRenderer!.renderSlide(texture, info);
		} catch (error) {
			app.console.error(`notifyTransitionEnd: ${(error as Error).message}`);
		}
		this.presenter.stopLoader();
	}

	/** To its end, as for who steps on meanwhile. */
	skipTransition(): void {
		this.activity?.end();
	}

	/** Back to the slide before. */
	rewindTransition(): void {
		if (!this.activity || this.bIsRewinding) return;
		this.bIsRewinding = true;
		this.activity.end();
		this.bIsRewinding = false;
	}

	cleanLeavingSlideStatus(oldSlide: number): void {
		const hash = this.theMetaPres?.getSlideHash(oldSlide);
		if (hash) this.presenter._slideCompositor?.pauseVideos(hash);
	}

	/** For who can't see it: said at once, in the place of what was said before. */
	addA11yString(text: string): void {
		const canvas = this.presenter.getCanvas();
		if (!canvas) return;
		const said = document.createElement('div');
		said.textContent = text;
		canvas.replaceChildren(said);
	}

	/** The screen goes. */
	exitSlideShow(): void {
		this.activity?.stop();
		this.activity = undefined;
		this.isStarting = false;
	}

	// --- What a transition is made from

	private createTransitionParameters(newSlide: number, oldSlide: number | undefined): TransitionParameters {
		const { _slideRenderer, _slideCompositor: compositor } = this.presenter;
		const renderer = _slideRenderer!;
		const { _context: context } = renderer;
		const info = TransitionFilterInfo.fromSlideInfo(this.theMetaPres!.getSlideInfoByIndex(newSlide));
		const parameters: TransitionParameters = { context, transitionFilterInfo: info };
		if (oldSlide !== undefined && info.isMorph() && compositor!.drawsFrames()) {
			parameters.drawMorph = (time) => compositor!.drawMorphFrame(context, oldSlide, newSlide, time);
			if (compositor!.prepareMorph(context, oldSlide, newSlide)) {
				parameters.drawEnteringSlide = () => compositor!.drawFrameInto(context, newSlide);
				return parameters;
			}
		}
		if (oldSlide === undefined) parameters.current = renderer.createEmptyTexture();
		else if (renderer.lastRenderedSlideIndex === oldSlide) parameters.current = renderer.getSlideTexture();
		else parameters.current = this.getTexture(oldSlide, info);
		parameters.next = this.getTexture(newSlide, info);
		parameters.refreshSlides = this.refresherOf(parameters, newSlide, oldSlide);
		return parameters;
	}

	/** Videos of master pages go on playing on both slides. */
	private refresherOf(
		{ current, next, transitionFilterInfo }: TransitionParameters,
		newSlide: number,
		oldSlide: number | undefined,
	): (() => void) | undefined {
		const compositor = this.presenter._slideCompositor!;
		const hasMipMaps = this.isMipMapsEnable(transitionFilterInfo);
		const sides = [
			{ texture: current, index: oldSlide, drawn: -1 },
			{ texture: next, index: newSlide, drawn: -1 },
		].filter(({ index, texture }) => index !== undefined && texture && compositor.hasMasterVideos(index));
		if (!sides.length) return undefined;
		return () => {
			for (const side of sides) {
				const frames = compositor.getMasterVideoFrames(side.index!);
				if (frames === side.drawn) continue;
				side.drawn = frames;
				this.presenter._slideRenderer!.refreshSlideTexture(side.texture!, side.index!, hasMipMaps);
			}
		};
	}

	private getTexture(index: number, info?: TransitionFilterInfo): Texture | null {
		const renderer = this.presenter._slideRenderer!;
		const hasMipMaps = info !== undefined && this.isMipMapsEnable(info);
		const drawn = renderer.createSlideTexture(index, hasMipMaps);
		if (drawn) return drawn;
		const image = this.presenter._slideCompositor!.getSlide(index);
		if (image) return renderer.createTexture(image, hasMipMaps);
		app.console.error('SlideShowHandler: cannot get texture');
		return null;
	}

	private isMipMapsEnable({ transitionType, transitionSubtype }: TransitionFilterInfo): boolean {
		return transitionType === MISCSHAPEWIPE && transitionsWithMipMapEnabled.has(transitionSubtype);
	}
}
