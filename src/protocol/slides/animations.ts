/** ← What happens on a slide of a show, as its description has it: a tree of effects in the manner of SMIL. */

export interface AnimationNodeInfo {
	/** "Par" and "Seq" time their children side by side or one after the other; others change an object. */
	nodeName: string;
	nodeType?:
		| 'TimingRoot'
		| 'MainSequence'
		| 'InteractiveSequence'
		| 'OnClick'
		| 'WithPrevious'
		| 'AfterPrevious';
	/** Others name it in their timings. */
	id?: string;
	/** "2s", "OnNext", "7.OnClick" for a click on that object, or "a.EndEvent+1s" for the end of another node. */
	begin?: string;
	/** "0.5", "250ms", "indefinite" */
	dur?: string;
	end?: string;
	fill?: string;
	restart?: string;
	repeatCount?: string;
	accelerate?: string;
	decelerate?: string;
	autoreverse?: string;
	children?: AnimationNodeInfo[];
	/** The name that people know, said to who can't see it. */
	presetLabel?: string;

	/** The id of an object, and for one of its paragraphs "_" and its number. */
	targetElement?: string;
	title?: string;
	subItem?: string;
	objectName?: string;

	attributeName?: string;
	transformType?: string;
	from?: string;
	to?: string;
	by?: string;
	/** Between semicolons, as are the times, which run from 0 to 1. */
	values?: string;
	keyTimes?: string;
	/** Of "$", the value that it would have without. */
	formula?: string;
	calcMode?: string;
	accumulate?: string;
	additive?: string;
	colorInterpolation?: string;
	colorInterpolationDirection?: string;
	/** Of an SVG, in parts of the slide, from where the object stands. */
	path?: string;

	/** As those of slides. */
	transitionType?: string;
	transitionSubType?: string;
	transitionDirection?: string;
	transitionMode?: string;

	/** To a video. */
	command?: string;
	/** Seconds. */
	mediaTime?: number;
}

/** Where a click on the slide does something else than lead on, in twips. Those that lie on top come last. */
export interface SlideInteraction {
	/** Of the object. Effects may wait for clicks on it. */
	id: string;
	x: number;
	y: number;
	width: number;
	height: number;
	/** An address, or "#" and the hash of a slide. */
	link?: string;
	/** It is that of some letters in the object, which are in the place that is named. */
	ofLetters?: boolean;
}
