/** What a show asks of the server: which slides there are, and the pictures that each is made of. */

import { sentAs } from '../delivery';
import { jsonForm, number, tokenForm, word } from '../forms';
import type { AnimationNodeInfo, SlideInteraction } from './animations';

/** → Asks what there is to show; ← and it comes. */
export const getPresentationInfo = sentAs('request', 'getpresentationinfo');
export const presentationInfo = jsonForm<PresentationInfo>('presentationinfo:');

/** → To the native app around the page, on its way to the server: gives the editor's window the whole screen, or takes it. */
export const fullscreenPresentation = (isFull: boolean) => `${FULLSCREEN} ${isFull}`;
const FULLSCREEN = sentAs('request', 'FULLSCREENPRESENTATION');

/** Whether shows begin again after their last slide, and after how many seconds: its state says it, and it changes it. */
export const showSettings = '.vyx:SlideShowSettings';
/** To a native app: the show and the speaker's window change places. */
export const exchangeMonitors = 'EXCHANGEMONITORS';

/** Lengths are twips. */
export interface PresentationInfo {
	docWidth: number;
	docHeight: number;
	/** Begins again after its last slide, and after a pause of so many seconds. */
	isEndless?: boolean;
	loopAndRepeatDuration?: number;
	/** All of them, also those that a show passes over. */
	slides: SlideInfo[];
}

export interface SlideInfo {
	/** The slide's id, which stays the same whatever is done on it. */
	hash: string;
	part: string;
	/** Its place in `slides`. */
	index: number;
	indexInSlideShow: number;
	hidden?: boolean;
	/** The hash of the slide that comes next in a show. */
	next?: string;
	/** Nothing stands on it but what its master page has. */
	empty: boolean;
	masterPage: string;
	masterPageObjectsVisibility: boolean;
	/** None is white paper. */
	background?: SlideBackground;
	slideWidth: number;
	slideHeight: number;
	videos?: MediaInfo[];
	masterVideos?: MediaInfo[];
	gifs?: MediaInfo[];
	notes?: string;
	notesHtml?: string;
	/** Milliseconds until the next slide comes by itself. */
	nextSlideDuration?: number;
	/** What stands on it, as headings, paragraphs and lists: said to who can't see it. */
	a11y?: string;
	transitionLabel?: string;
	transitionType?: string;
	/** How the slide comes. Unknown names are no transition. */
	transitionSubType?: string;
	transitionDirection?: 'reverse' | 'forward';
	/** "#RRGGBB" */
	transitionFadeColor?: string;
	/** Seconds. */
	transitionDuration?: number;
	animations?: AnimationNodeInfo;
	interactions?: SlideInteraction[];
}

export interface SlideBackground {
	/** The slide's own, and not that of its master page. */
	isCustom: boolean;
	/** 3, 4, 6 or 8 hexadecimal digits: red, green, blue and perhaps alpha. */
	fillColor?: string;
}

/** A video or a picture that moves. */
export interface MediaInfo {
	/** Of the object that holds it. */
	id: number | string;
	url: string;
	x: number;
	y: number;
	width: number;
	height: number;
	loop?: boolean;
	mute?: boolean;
	/** 1 is from left to right, 2 from top to bottom, 3 both. */
	mirror?: number;
}

/** → Asks for the pictures of a slide, without those that the client has from others. */
export const getSlide = sentAs(
	'request',
	tokenForm('getslide', {
		hash: word,
		part: word,
		width: number,
		height: number,
		renderBackground: number,
		renderMasterPage: number,
		devicePixelRatio: number,
		compressedLayers: number,
	}),
);

/** ← One of them, from back to front; most are followed by a PNG that covers the whole slide. */
export const slideLayer = jsonForm<SlideLayerInfo>('slidelayer:');

/** ← No more come for that slide. */
export const slideRenderingComplete = jsonForm<{ success: boolean; slideHash?: string }>(
	'sliderenderingcomplete:',
);

export interface SlideLayerInfo {
	slideHash: string;
	group: 'Background' | 'MasterPage' | 'TextFields' | 'DrawPage';
	type: 'bitmap' | 'placeholder' | 'animated';
	/** Its place in its group. */
	index: number;
	content: LayerPicture | FieldPlaceholder | LayerOfField | LayerOfTarget;
	isField?: boolean;
	/** What moves right before the picture. */
	videoId?: number | string;
	gifId?: number | string;
	/** The picture has nothing but the first frame of that GIF: whoever plays it leaves it out. */
	hasOnlyGif?: boolean;
}

export interface LayerPicture {
	type: string;
	/** Equal pictures have equal ones, on whatever slide. */
	checksum: string;
}

/** Where a master page has a text that each slide has its own of. */
export interface FieldPlaceholder {
	hash: string;
	type: string;
}

export interface LayerOfField {
	/** That of its placeholder. */
	hash: string;
	content: LayerPicture;
}

/** An object that an effect moves. */
export interface LayerOfTarget {
	type: string;
	hash: string;
	bounds: { x: number; y: number; width: number; height: number };
	/** "#RRGGBB" of what the picture has, for effects that change them. */
	colors?: TargetColors;
	content: LayerPicture;
}

export interface TargetColors {
	fillColor?: string;
	lineColor?: string;
	/** Of its first letters. */
	fontColor?: string;
}
