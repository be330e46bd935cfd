/**
 * Where a show begins and ends; `map.slideShowPresenter`. It makes the screen, has the server describe the presentation, and
 * follows what others change in it meanwhile. The navigator leads from slide to slide.
 */

import { addTopics, joinTopics } from '../../core/joinTopics';
import type { DocumentView } from '../../map/DocumentView';
import { type PresentationInfo, showSettings } from '../../protocol/slides/show';
import type { SlideCompositor } from '../layers/SlideCompositor';
import type { CanvasLoader2d, CanvasLoaderGl } from '../overlays/CanvasLoader';
import type { PauseTimer2d, PauseTimerGl } from '../overlays/PauseTimer';
import type { StaticTextRenderer } from '../overlays/StaticTextRenderer';
import { SlideShowHandler } from '../playback/SlideShowHandler';
import { SlideShowNavigator } from '../playback/SlideShowNavigator';
import type { MetaPresentation } from '../presentation/MetaPresentation';
import type { SlideMirror, SlideRenderer } from '../renderer/SlideRenderer';
import { bar } from './bar';
import { clicks } from './clicks';
import { description } from './description';
import { ending } from './ending';
import { type FollowEvent, following } from './following';
import { presentingNotice } from './presentingNotice';
import { progress } from './progress';
import { screen } from './screen';
import { starting } from './starting';
import { surroundings } from './surroundings';

const topics = joinTopics(
	starting,
	screen,
	clicks,
	surroundings,
	description,
	ending,
	bar,
	progress,
	following,
	presentingNotice,
);
type Topics = typeof topics;

export interface SlideShowPresenter extends Topics {}

export class SlideShowPresenter {
	static {
		addTopics(SlideShowPresenter, topics);
	}

	readonly _slideShowHandler = new SlideShowHandler(this);
	readonly _slideShowNavigator = new SlideShowNavigator(this._slideShowHandler);

	// --- What is shown (description.ts). The compositor and what is known of the slides outlive a show.
	_presentationInfo: PresentationInfo | null = null;
	_metaPresentation: MetaPresentation | null = null;
	_slideCompositor: SlideCompositor | null = null;
	/** The document has changed since it was described, and the server is asked again. */
	_presentationInfoChanged = false;

	// --- On what (screen.ts). A show is on as long as there is a canvas.
	_presenterContainer: HTMLDialogElement | null = null;
	_slideShowCanvas: HTMLCanvasElement | null = null;
	_slideRenderer?: SlideRenderer;
	/** Ends with the screen of the show: for who listens to something else than its elements. */
	_screenLife?: AbortController;
	_wasFullscreen = false;
	/** Resolves once the browser has left the whole screen, after a show. */
	_screenLeft?: Promise<void>;
	_focusedBefore: HTMLElement | null = null;
	_lastKey?: KeyboardEvent;
	/** Says that the show loads, until the first slide is there. */
	_canvasLoader: CanvasLoaderGl | CanvasLoader2d | null = null;
	/** Those who show each frame of the show elsewhere, too. */
	readonly slideMirrors = new Set<SlideMirror>();

	// --- How it begins and ends (starting.ts, ending.ts)
	_startSlide = 0;
	/** The screen stands, and the server hasn't described the presentation yet. */
	_startingPresentation = false;
	/** A show waits until the pages of notes are left. */
	_notesLeft?: AbortController;
	/** The text behind the last slide, where the next step ends the show. */
	_endText: StaticTextRenderer | null = null;
	/** Runs behind the last slide of a show that begins again by itself. */
	_pauseTimer: PauseTimerGl | PauseTimer2d | null = null;

	// --- Shows that one view presents to all (following.ts, presentingNotice.ts)
	_isLeader = false;
	/** This view presented to all, until another one began to do so. */
	_hasLostLead = false;
	_isFollower = false;
	_isFollowing = false;
	/** The show that is on began as that of another view, and when it did. */
	_beganFollowing = false;
	_beganAt = 0;
	/** The other view that presents to all. */
	_presenterViewId: number | null = null;
	/** People have closed the notice of who presents. It comes back when another view presents. */
	_presentingSnackbarDismissed = false;
	_presentingSnackbarLabel: string | null = null;
	_presentingSnackbarTimer: number | null = null;

	// --- What lies over the slides (bar.ts, progress.ts)
	_slideNavContainer: HTMLElement | null = null;
	_slideControlsTimer?: number;
	_prevButton: HTMLElement | null = null;
	_nextButton: HTMLElement | null = null;
	_followBtn: HTMLElement | null = null;
	_navigateSkipTransition = false;
	_progressBarContainer: HTMLElement | null = null;

	// --- What changes around it (surroundings.ts)
	_wasInDarkMode = false;
	/** The show plays in the place of the editor, and never had the whole screen. */
	_isInWindow = false;
	/** The show tells what is new in this version, and the page does nothing else. */
	_isWelcomePresentation = false;
	/** The window of the show, where a desktop app gives it one of its own. */
	_slideShowWindowProxy: Window | null = null;
	_windowCloseInterval?: number;
	_androidSlideShowReported = false;

	constructor(readonly _map: DocumentView) {
		this._slideShowNavigator.setPresenter(this);
		this._slideShowHandler.setNavigator(this._slideShowNavigator);
		const { signal } = _map;
		_map.on('presentationinfo', this.onSlideShowInfo, this, signal);
		_map.on('newfullscreen', this._onStart, this, signal);
		_map.on('newpresentinwindow', this._onStartInWindow, this, signal);
		_map.on('updateparts', this.onUpdateParts, this, signal);
		_map.stateChangeHandler.follow(showSettings, () => this.onUpdateParts(), signal);
		_map.on('statusindicator', this._onStatusIndicator, this, signal);
		_map.on('slideshowback', this._onAndroidBack, this, signal);
		_map.on('presentercanvasclick', this._handlePresenterCanvasClick, this, signal);
		_map.on('handleslideshowprogressbar', this.handleSlideShowProgressBar, this, signal);
		_map.on('transitionstart transitionend', this.updateControls, this, signal);
		_map.on(
			'newfollowmepresentation slideshowfollowon displayslide effect skipalleffect dispatcheffect rewindeffect followvideo endpresentation',
			(event) => this.handleFollowMeEvents(event as FollowEvent),
			undefined,
			signal,
		);
		_map.on('addview', this.schedulePresentingSnackbarUpdate, this, signal);
		_map.on('updateviewslist', this._onViewsListed, this, signal);
		_map.on('viewreplaced', this._onViewReplaced, this, signal);
		document.addEventListener('fullscreenchange', () => this._onFullScreenChange(), { signal });
	}

	_checkAlreadyPresenting(): boolean {
		return this._slideShowCanvas !== null;
	}

	getCanvas(): HTMLCanvasElement | null {
		return this._slideShowCanvas;
	}

	getNavigator(): SlideShowNavigator {
		return this._slideShowNavigator;
	}
}
